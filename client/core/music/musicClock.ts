import type { MusicState, MusicTrack } from '#contract/voice/music.ts';

/**
 * How long a track has played. The server does not say where in a track the bot is, so time counts from the moment
 * this client first saw the track. Times are in ms.
 */
export type PlayClock = {
  /** Tells one track from another. */
  readonly track: string;
  readonly startedAt: number;
  /** Null while playing. */
  readonly pausedAt: number | null;
  readonly pausedMs: number;
};

const keyOf = ({ title, webpageUrl, requestedBy }: MusicTrack) => [title, webpageUrl, requestedBy].join('|');

/** The clock after the bot's new state; null without a track. */
export function updatedClock(
  clock: PlayClock | undefined,
  { current, paused }: Pick<MusicState, 'current' | 'paused'>,
  now: number,
): PlayClock | null {
  if (!current) return null;
  const track = keyOf(current);
  if (clock?.track !== track) return { track, startedAt: now, pausedAt: paused ? now : null, pausedMs: 0 };
  if (paused) return { ...clock, pausedAt: clock.pausedAt ?? now };
  return { ...clock, pausedAt: null, pausedMs: clock.pausedMs + now - (clock.pausedAt ?? now) };
}

/** How far a song has played, in seconds. */
export function getPlayedSeconds({ startedAt, pausedAt, pausedMs }: PlayClock, now: number): number {
  return Math.max(0, ((pausedAt ?? now) - startedAt - pausedMs) / 1_000);
}
