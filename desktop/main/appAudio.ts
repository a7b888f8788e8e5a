import type { SpotifyActivity } from '#contract/people/presence.ts';
import type { AppAudioStart } from '../bridge/messages.ts';

type HandleSamples = (samples: Float32Array, sampleRate: number, channels: number) => void;

/**
 * The native module that captures the sound of programs, and finds out which song Spotify is playing.
 * It only exists for Windows.
 */
export type AppAudioAddon = {
  /** Returns 0 if the window was closed. */
  pidForWindow(handle: number): number;
  start(processId: number, isWholeScreen: boolean, handle: HandleSamples): boolean;
  stop(): void;
  getSpotifyActivity?(answer: (error: unknown, track: SpotifyActivity | null | undefined) => void): void;
};

const SILENCE: AppAudioStart = { started: false };

/** Returns the window handle, which is the second part of a source id such as `window:1234:0`, or 0 if there is none. */
function windowHandle(sourceId: string): number {
  const handle = Number(sourceId.split(':')[1]);
  return Number.isSafeInteger(handle) ? handle : 0;
}

/** Captures the sound of the screen or window that is being shared. */
export function appAudio(
  addon: () => AppAudioAddon | null,
  ownProcessId: number,
  handleSamples: HandleSamples,
) {
  return {
    start(sourceId: string | undefined): AppAudioStart {
      const native = addon();
      if (!native || sourceId === undefined) return SILENCE;
      const isWholeScreen = sourceId.startsWith('screen:');
      const handle = windowHandle(sourceId);
      const processId = isWholeScreen ? ownProcessId : handle && native.pidForWindow(handle);
      if (processId === 0) return SILENCE;
      return {
        started: native.start(processId, isWholeScreen, handleSamples),
        sampleRate: 48_000,
        channels: 2,
      };
    },
    stop(): void {
      try {
        addon()?.stop();
      } catch (error) {
        console.error('Could not stop capturing sound', error);
      }
    },
    /** Returns the song that Spotify is playing. */
    track: () =>
      new Promise<SpotifyActivity | null>(resolve => {
        const native = addon();
        if (!native?.getSpotifyActivity) return resolve(null);
        native.getSpotifyActivity((error, track) => resolve(error ? null : (track ?? null)));
      }),
  };
}
