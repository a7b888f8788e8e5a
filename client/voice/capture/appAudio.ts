import { getDesktopBridge } from '#core/platform/desktopBridge.ts';
import { canGenerateAudio, generateTrack, type PushedTrack } from './generatedAudio.ts';

/** Audio that is shared with a screen, from any source. */
export type AppAudioTrack = Pick<PushedTrack, 'track' | 'stop'>;

/** Amplifies the captured sound, because apps are captured more quietly than they play. */
const GAIN = 1.6;

export const amplify = (samples: Float32Array) =>
  Float32Array.from(samples, sample => Math.max(-1, Math.min(1, sample * GAIN)));

/** Captures the sound of the window or screen that the desktop app shares. Returns null if that isn't possible. */
export async function startAppAudioTrack(): Promise<AppAudioTrack | null> {
  const { appAudio } = getDesktopBridge();
  if (!appAudio || !canGenerateAudio()) return null;
  const hasStarted = await appAudio.start().then(
    ({ started }) => started,
    () => false,
  );
  if (!hasStarted) return null;
  const { track, push, stop } = generateTrack();
  appAudio.onData((samples, sampleRate, channels) =>
    push({ samples: amplify(samples), sampleRate, channels }),
  );
  return {
    track,
    stop() {
      appAudio.clear();
      appAudio.stop();
      stop();
    },
  };
}
