import type { SpotifyActivity } from '#contract/people/presence.ts';
import { withTimeout } from '#core/async.ts';
import type { SendToPage } from '../../bridge/messages.ts';
import { detectActivity, type ProcessEntry } from './detectActivity.ts';

type Reads = {
  /** Null if the system doesn't list its processes. */
  readonly processes: () => Promise<readonly ProcessEntry[] | null>;
  readonly track: () => Promise<SpotifyActivity | null>;
};

/** Longer than one scan can take. It runs at most two system programs, which are stopped after 10 seconds each. */
const LIMIT_MS = 25_000;

const trackKey = (track: SpotifyActivity | null) =>
  track && [track.title, track.artist, track.album].join('\n');

/** Checks every few seconds which game and which song are playing, and notifies the page of changes. */
export function activityScanner(reads: Reads, send: SendToPage) {
  let isEnabled = true;
  let name: string | null = null;
  let track: string | null = null;
  let periodMs = 8_000;
  let timer: NodeJS.Timeout | undefined;

  /** Runs one scan at a time, because a computer that is busy with a game can be slow to answer. */
  function createScan<Value>(read: () => Promise<Value>, handle: (value: Value) => void, complaint: string) {
    let isScanning = false;
    return async (): Promise<void> => {
      if (isScanning) return;
      isScanning = true;
      try {
        const value = await withTimeout(LIMIT_MS, read());
        if (isEnabled) handle(value);
      } catch (error) {
        console.error(complaint, error);
      } finally {
        isScanning = false;
      }
    };
  }

  function updateGame(processes: readonly ProcessEntry[] | null): void {
    const found = processes ? detectActivity(processes) : name;
    if (found === name) return;
    name = found;
    send('activity:changed', name);
  }

  function updateTrack(playing: SpotifyActivity | null): void {
    if (trackKey(playing) === track) return;
    track = trackKey(playing);
    send('activity:spotify-changed', playing);
  }

  const scanProcesses = createScan(reads.processes, updateGame, 'Game activity scan failed');
  const scanTrack = createScan(reads.track, updateTrack, 'Spotify activity scan failed');

  function scan(): void {
    if (!isEnabled) return;
    void scanProcesses();
    void scanTrack();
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
        updateGame([]);
        updateTrack(null);
      }
    },
    current: () => (isEnabled ? name : null),
    currentTrack: async () => (isEnabled ? reads.track() : null),
  };
}
