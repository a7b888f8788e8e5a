import { desktopBridge } from '#core/platform/desktopBridge.ts';
import { isNativeAndroid, screenShareSupport } from '#core/platform/platform.ts';
import { screenCaptureConstraints } from './quality.ts';

/** The browser's own options, as far as the type library lacks them. */
type DisplayOptions = DisplayMediaStreamOptions & { readonly systemAudio?: 'include' | 'exclude' };

/**
 * The screen that the user picks: one video track, and an audio track when sound came with it. Fails with a
 * `NotAllowedError` when the user changes their mind.
 */
export async function captureScreen(
  wantAudio = false,
  onAudioUnavailable?: () => void,
): Promise<MediaStream> {
  const support = screenShareSupport();
  if (!support.ok) throw new Error(support.reason);
  if (support.via === 'native') {
    const [{ ScreenCapture }, { startNativeScreenCapture }] = await Promise.all([
      import('./phonePlugins.ts'),
      import('./phoneScreen.ts'),
    ]);
    return startNativeScreenCapture(ScreenCapture, { wantAudio, onAudioUnavailable });
  }
  const video = screenCaptureConstraints();
  // The desktop application captures sound by another way.
  if (desktopBridge().platform) return navigator.mediaDevices.getDisplayMedia({ video });
  // The sound of the whole system would carry the voices of the call back into it: only a tab's may come along.
  const options: DisplayOptions = { video, audio: wantAudio, systemAudio: 'exclude' };
  return navigator.mediaDevices.getDisplayMedia(options);
}

/** Whether this Android phone can share its sound with its screen. */
export async function nativeScreenAudioSupported(): Promise<boolean> {
  if (!isNativeAndroid) return false;
  const { ScreenCapture } = await import('./phonePlugins.ts');
  return (await ScreenCapture.audioCaptureSupported()).supported;
}
