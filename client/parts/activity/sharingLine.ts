import type { SpotifyActivity } from '#contract/people/presence.ts';

type SharingNow = {
  readonly hasFailed: boolean;
  readonly ready: boolean;
  /** Somebody may see what the user does. */
  readonly isOn: boolean;
  /** The user keeps this title to themselves. */
  readonly isHidden: boolean;
  readonly game: string | null;
  readonly spotify: SpotifyActivity | null;
};

function stateOf({ hasFailed, ready, isOn, isHidden, spotify }: SharingNow): string {
  if (hasFailed) return 'Sharing needs attention';
  if (!ready) return 'Loading sharing preferences';
  if (!isOn) return 'Not sharing';
  if (isHidden) return spotify ? 'Sharing Spotify · Game hidden' : 'This title is hidden';
  return 'Sharing activity';
}

/** What becomes of the user's activity, in a line. */
export function sharingLine(now: SharingNow): string {
  const both = now.game !== null && now.spotify !== null && !now.isHidden;
  return `${stateOf(now)}${both ? ' · Spotify' : ''}`;
}
