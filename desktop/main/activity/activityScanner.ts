import type { SpotifyActivity } from '#contract/people/presence.ts';
import type { TellPage } from '../../bridge/messages.ts';
import { detectActivity, type ProcessEntry } from './detectActivity.ts';

type Reads = {
  /** Null when the system does not say. */
  readonly processes: () => Promise<readonly ProcessEntry[] | null>;
  readonly track: () => Promise<SpotifyActivity | null>;
};

const trackKey = (track: SpotifyActivity | null) =>
  track && [track.title, track.artist, track.album].join('\n');

/** Looks every few seconds what the user plays and hears, and tells the page of changes. */
export function activityScanner(reads: Reads, tell: TellPage) {
  let isEnabled = true;
  /** Rises with every change of `isEnabled`: what was begun before it no longer counts. */
  let generation = 0;
  let name: string | null = null;
  let track: string | null = null;
  let periodMs = 8_000;
  let timer: NodeJS.Timeout | undefined;

  async function readWhileEnabled<Value>(
    read: () => Promise<Value>,
    hear: (value: Value) => void,
    complaint: string,
  ): Promise<void> {
    const begun = generation;
    try {
      const value = await read();
      if (isEnabled && begun === generation) hear(value);
    } catch (error) {
      console.error(complaint, error);
    }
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

  function scan(): void {
    if (!isEnabled) return;
    void readWhileEnabled(reads.processes, hearProcesses, 'Game activity scan failed');
    void readWhileEnabled(reads.track, hearTrack, 'Spotify activity scan failed');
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
      generation += 1;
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
