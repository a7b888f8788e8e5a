import type { OwnProfileExtras } from '#contract/people/profiles.ts';
import type { User } from '#contract/people/session.ts';
import type { EditedExtras } from '#core/people/profileExtras.ts';

/** Fields of the user's record that "Save changes" saves. Pictures are saved when they are picked. */
type ProfileBasics = Readonly<
  Record<'displayName' | 'customStatus' | 'accentColor' | 'badgeText' | 'badgeIcon' | 'badgeColor', string>
>;

/** Colour shown for a profile without one. */
export const NO_COLOR = '#5b6eff';

/** Returns the values of the form fields. Missing values are empty strings. */
export const getProfileBasics = (user: User): ProfileBasics => ({
  displayName: user.displayName,
  customStatus: user.customStatus ?? '',
  accentColor: user.accentColor ?? '',
  badgeText: user.badgeText ?? '',
  badgeIcon: user.badgeIcon ?? '',
  badgeColor: user.badgeColor ?? '',
});

/** Trims the texts. The server expects null for empty ones. */
export function toSavedExtras(edited: EditedExtras): OwnProfileExtras {
  const orNull = (text: string) => text.trim() || null;
  const { themeSongUrl, themeSongTitle, nowText } = edited;
  return {
    ...edited,
    themeSongUrl: orNull(themeSongUrl),
    themeSongTitle: orNull(themeSongTitle),
    nowText: orNull(nowText),
  };
}

export type ProfileImageKind = 'avatar' | 'banner' | 'nameplate' | 'badge';

/** Aspect ratio, and width of the saved picture in pixels. */
export const PROFILE_IMAGE_CROPS = {
  avatar: { aspect: 1, outWidth: 512, round: true, title: 'Adjust avatar' },
  banner: { aspect: 1024 / 384, outWidth: 1024, round: false, title: 'Adjust banner' },
  nameplate: { aspect: 4, outWidth: 1024, round: false, title: 'Adjust nameplate' },
  badge: { aspect: 1, outWidth: 128, round: false, title: 'Adjust icon' },
} as const satisfies Record<ProfileImageKind, object>;
