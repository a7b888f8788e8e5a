import type { SpotifyActivity } from '#contract/people/presence.ts';
import { within } from '#core/async.ts';
import type { TellPage } from '../../bridge/messages.ts';
import { detectActivity, type ProcessEntry } from './detectActivity.ts';

type Reads = {
  /** Null when the system does not say. */
  readonly processes: () => Promise<readonly ProcessEntry[] | null>;
  readonly track: () => Promise<SpotifyActivity | null>;
};

/** Longer than the system's programs may take together. */
const LIMIT_MS = 25_000;

const trackKey = (track: SpotifyActivity | null) =>
  track && [track.title, track.artist, track.album].join('\n');

/** Looks every few seconds what the user plays and hears, and tells the page of changes. */
export function activityScanner(reads: Reads, tell: TellPage) {
  let isEnabled = true;
  let name: string | null = null;
  let track: string | null = null;
  let periodMs = 8_000;
  let timer: NodeJS.Timeout | undefined;

  /** One look at a time: a system that is slow to answer, as beside a game, is not asked again meanwhile. */
  function looker<Value>(read: () => Promise<Value>, hear: (value: Value) => void, complaint: string) {
    let isLooking = false;
    return async (): Promise<void> => {
      if (isLooking) return;
      isLooking = true;
      try {
        const value = await within(LIMIT_MS, read());
        if (isEnabled) hear(value);
      } catch (error) {
        console.error(complaint, error);
      } finally {
        isLooking = false;
      }
    };
  }

  function hearProcesses(processes: readonly ProcessEntry[] | null): void {
    const found = processes ? detectActivity(processes) : name;
    if (found === name) return;
    name = found;
    tell('activity:changed', name);
  }

  function hearTrack(playing: SpotifyActivity | null): void {
    if (trackKey(playing) === track) return;
    track = trackKey(playing);
    tell('activity:spotify-changed', playing);
  }

  const lookAtProcesses = looker(reads.processes, hearProcesses, 'Game activity scan failed');
  const lookAtTrack = looker(reads.track, hearTrack, 'Spotify activity scan failed');

  function scan(): void {
    if (!isEnabled) return;
    void lookAtProcesses();
    void lookAtTrack();
  }

  function start(): void {
    if (timer) return;
    scan();
    timer = setInterval(scan, periodMs);
  }

  function stop(): void {
    clearInterval(timer);
    timer = undefined;
  }

  return {
    start,
    stop,
    setPeriod(seconds: number): void {
      periodMs = seconds * 1000;
      if (!timer) return;
      stop();
      start();
    },
    enable(enabled: boolean): void {
      isEnabled = enabled;
      if (enabled) {
        scan();
      } else {
        hearProcesses([]);
        hearTrack(null);
      }
    },
    current: () => (isEnabled ? name : null),
    currentTrack: async () => (isEnabled ? reads.track() : null),
  };
}
