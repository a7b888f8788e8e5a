import type { SpotifyActivity } from '#contract/people/presence.ts';

type SharingState = {
  readonly hasFailed: boolean;
  readonly ready: boolean;
  /** True if anyone else can see what the user does. */
  readonly isOn: boolean;
  /** True if the user has hidden this game from others. */
  readonly isHidden: boolean;
  readonly game: string | null;
  readonly spotify: SpotifyActivity | null;
};

function getStateText({ hasFailed, ready, isOn, isHidden, spotify }: SharingState): string {
  if (hasFailed) return 'Sharing needs attention';
  if (!ready) return 'Loading sharing preferences';
  if (!isOn) return 'Not sharing';
  if (isHidden) return spotify ? 'Sharing Spotify · Game hidden' : 'This title is hidden';
  return 'Sharing activity';
}

export function getSharingText(now: SharingState): string {
  const both = now.game !== null && now.spotify !== null && !now.isHidden;
  return `${getStateText(now)}${both ? ' · Spotify' : ''}`;
}
