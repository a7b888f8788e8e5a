import type { OwnProfileExtras } from '#contract/people/profiles.ts';
import type { User } from '#contract/people/session.ts';
import { type EditedExtras, pickProfileExtras } from '#core/people/profileExtras.ts';
import { api } from '#core/requests/api.ts';
import { savesOver } from '#core/requests/savesOver.ts';

/** What the page saves of the user's own record. Pictures are saved when they are picked. */
export type ProfileBasics = Readonly<
  Record<'displayName' | 'customStatus' | 'accentColor' | 'badgeText' | 'badgeIcon' | 'badgeColor', string>
>;

/** Stands for the colour of a profile that has none. */
export const NO_COLOR = '#5b6eff';

/** As the fields show them: what is missing is empty there. */
export const profileBasics = (user: User): ProfileBasics => ({
  displayName: user.displayName,
  customStatus: user.customStatus ?? '',
  accentColor: user.accentColor ?? '',
  badgeText: user.badgeText ?? '',
  badgeIcon: user.badgeIcon ?? '',
  badgeColor: user.badgeColor ?? '',
});

/** As the server stores them. */
function extrasToSave(edited: EditedExtras): OwnProfileExtras {
  const orNull = (text: string) => text.trim() || null;
  const { themeSongUrl, themeSongTitle, nowText } = edited;
  return {
    ...edited,
    themeSongUrl: orNull(themeSongUrl),
    themeSongTitle: orNull(themeSongTitle),
    nowText: orNull(nowText),
  };
}

export const saveExtras = savesOver(
  async (userId: string) => pickProfileExtras(await api.profileExtras(userId)),
  whole => api.saveProfileExtras(extrasToSave(whole)),
);

export type ProfileImageKind = 'avatar' | 'banner' | 'nameplate' | 'badge';

/** Which part of a picked picture is used, and how large it becomes. */
export const PROFILE_IMAGE_CROPS = {
  avatar: { aspect: 1, outWidth: 512, round: true, title: 'Adjust avatar' },
  banner: { aspect: 1024 / 384, outWidth: 1024, round: false, title: 'Adjust banner' },
  nameplate: { aspect: 4, outWidth: 1024, round: false, title: 'Adjust nameplate' },
  badge: { aspect: 1, outWidth: 128, round: false, title: 'Adjust icon' },
} as const satisfies Record<ProfileImageKind, object>;
