import { getDesktopBridge } from '#core/platform/desktopBridge.ts';
import { isNativeAndroid, screenShareSupport } from '#core/platform/platform.ts';
import { screenCaptureConstraints } from './quality.ts';

/** Browser options that are missing in the type library. */
type DisplayOptions = DisplayMediaStreamOptions & { readonly systemAudio?: 'include' | 'exclude' };

/**
 * Lets the user choose a screen, and returns it with one video track and, if its sound is shared, one audio track. Rejects
 * with a `NotAllowedError` if the user cancels.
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
  // The desktop app captures sound separately.
  if (getDesktopBridge().platform) return navigator.mediaDevices.getDisplayMedia({ video });
  // Only share the sound of a browser tab. The sound of the whole system would include the other people's voices.
  const options: DisplayOptions = { video, audio: wantAudio, systemAudio: 'exclude' };
  return navigator.mediaDevices.getDisplayMedia(options);
}

/** Returns whether this Android phone can share its sound with its screen. */
export async function nativeScreenAudioSupported(): Promise<boolean> {
  if (!isNativeAndroid) return false;
  const { ScreenCapture } = await import('./phonePlugins.ts');
  return (await ScreenCapture.audioCaptureSupported()).supported;
}
