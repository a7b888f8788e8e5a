import type { MusicState, MusicTrack } from '#contract/voice/music.ts';

/**
 * Measures how long a track has played. The server doesn't send the position, so time counts from the moment this client
 * first saw the track. Times are in ms.
 */
export type PlayClock = {
  readonly track: string;
  readonly startedAt: number;
  /** Null while playing. */
  readonly pausedAt: number | null;
  readonly pausedMs: number;
};

const getKey = ({ title, webpageUrl, requestedBy }: MusicTrack) => [title, webpageUrl, requestedBy].join('|');

/** Returns the clock, updated to a new state of the bot. Null without a track. */
export function getUpdatedClock(
  clock: PlayClock | undefined,
  { current, paused }: Pick<MusicState, 'current' | 'paused'>,
  now: number,
): PlayClock | null {
  if (!current) return null;
  const track = getKey(current);
  if (clock?.track !== track) return { track, startedAt: now, pausedAt: paused ? now : null, pausedMs: 0 };
  if (paused) return { ...clock, pausedAt: clock.pausedAt ?? now };
  return { ...clock, pausedAt: null, pausedMs: clock.pausedMs + now - (clock.pausedAt ?? now) };
}

export function getPlayedSeconds({ startedAt, pausedAt, pausedMs }: PlayClock, now: number): number {
  return Math.max(0, ((pausedAt ?? now) - startedAt - pausedMs) / 1_000);
}
