import type { NoteColor, OwnProfileExtras, ProfileExtras } from '#contract/people/profiles.ts';
import type { ChosenStatus, PublicUser } from '#contract/people/session.ts';
import { getMediaUrl } from '../platform/origins.ts';

/** The last loaded extras of each user, shown immediately while newer ones load. */
export const profileExtrasCache = new Map<string, ProfileExtras>();

/** Returns the fields of the profile editor. Missing texts become empty. */
export const pickProfileExtras = (extras: OwnProfileExtras) => ({
  bannerPreset: extras.bannerPreset,
  themeSongUrl: extras.themeSongUrl ?? '',
  themeSongTitle: extras.themeSongTitle ?? '',
  nowType: extras.nowType ?? 'reading',
  nowText: extras.nowText ?? '',
  mood: extras.mood,
});

/** The extras while the user is editing them. */
export type EditedExtras = ReturnType<typeof pickProfileExtras>;

type BannerPreset = { readonly id: string; readonly label: string; readonly stops: string };

export const BANNER_PRESETS: readonly BannerPreset[] = [
  { id: 'ember', label: 'Ember', stops: '#3a1d14 0%, #9c4a23 55%, #e8a35c 100%' },
  { id: 'sunset', label: 'Sunset', stops: '#4a2338 0%, #c0566a 50%, #f1b27a 100%' },
  { id: 'forest', label: 'Forest', stops: '#1d2b20 0%, #3f6141 55%, #a4b77b 100%' },
  { id: 'dusk', label: 'Dusk', stops: '#1e1b33 0%, #4b3d6e 55%, #c08a8a 100%' },
  { id: 'ocean', label: 'Ocean', stops: '#14262f 0%, #2d5e6c 55%, #8fc1bd 100%' },
  { id: 'rose', label: 'Rose', stops: '#3b2026 0%, #a35d6a 55%, #f0c4b8 100%' },
  { id: 'latte', label: 'Latte', stops: '#3b2a20 0%, #8a6446 55%, #e3c9a6 100%' },
  { id: 'aurora', label: 'Aurora', stops: '#142420 0%, #2f6b5c 40%, #6d5c9c 75%, #e0a3b8 100%' },
];

export function bannerPresetCss(id: string | null): string | null {
  const preset = BANNER_PRESETS.find(other => other.id === id);
  return preset ? `linear-gradient(135deg, ${preset.stops})` : null;
}

type Banner = Pick<PublicUser, 'bannerUrl' | 'bannerColor' | 'accentColor'>;

/** Returns the CSS background of a banner: the uploaded picture, the preset, or the person's own colours. */
export function bannerBackground(person: Banner, presetId: string | null): string {
  // Quoted as JSON, so that no address can end the `url()` early.
  if (person.bannerUrl)
    return `url(${JSON.stringify(getMediaUrl(person.bannerUrl))}) center / cover no-repeat`;
  return bannerPresetCss(presetId) || person.bannerColor || person.accentColor || 'var(--accent)';
}

export const NOTE_COLORS: readonly NoteColor[] = ['yellow', 'pink', 'mint', 'sky', 'peach'];

/** The statuses that a user can choose. `value` also selects the presence dot. */
export const STATUS_OPTIONS = [
  { value: 'online', label: 'Online' },
  { value: 'idle', label: 'Idle' },
  { value: 'dnd', label: 'Busy' },
] as const satisfies readonly { value: ChosenStatus; label: string }[];
