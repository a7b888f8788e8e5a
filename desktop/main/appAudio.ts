import type { SpotifyActivity } from '#contract/people/presence.ts';
import type { AppAudioStart } from '../bridge/messages.ts';

type HearSamples = (samples: Float32Array, sampleRate: number, channels: number) => void;

/** The native module that hears single programs. There is one for Windows only. */
export type AppAudioAddon = {
  /** 0 when the window is gone. */
  pidForWindow(handle: number): number;
  start(processId: number, isWholeScreen: boolean, hear: HearSamples): boolean;
  stop(): void;
  getSpotifyActivity?(answer: (error: unknown, track: SpotifyActivity | null | undefined) => void): void;
};

const SILENCE: AppAudioStart = { started: false };

/** The window's handle, the second field of such an id. 0 when there is none. */
function windowHandle(sourceId: string): number {
  const handle = Number(sourceId.split(':')[1]);
  return Number.isSafeInteger(handle) ? handle : 0;
}

/** The sound of what is being shared. */
export function appAudio(addon: () => AppAudioAddon | null, ownProcessId: number, hear: HearSamples) {
  return {
    start(sourceId: string | undefined): AppAudioStart {
      const native = addon();
      if (!native || sourceId === undefined) return SILENCE;
      const isWholeScreen = sourceId.startsWith('screen:');
      const handle = windowHandle(sourceId);
      const processId = isWholeScreen ? ownProcessId : handle && native.pidForWindow(handle);
      if (processId === 0) return SILENCE;
      return { started: native.start(processId, isWholeScreen, hear), sampleRate: 48_000, channels: 2 };
    },
    stop(): void {
      try {
        addon()?.stop();
      } catch (error) {
        console.error('Could not stop hearing a program', error);
      }
    },
    /** What plays now. */
    track: () =>
      new Promise<SpotifyActivity | null>(resolve => {
        const native = addon();
        if (!native?.getSpotifyActivity) return resolve(null);
        native.getSpotifyActivity((error, track) => resolve(error ? null : (track ?? null)));
      }),
  };
}
