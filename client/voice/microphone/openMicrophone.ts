/*
 * Opens and closes the microphone stream and turns a failed opening into text for the user. The
 * caller owns the stream it gets and must hand it to closeMicrophone when done.
 */
import { isIosDevice } from '#core/platform/platform.ts';
import { useSettings } from '#core/settings/settings.ts';

/** Opens the microphone that the user has chosen, or the system's default if that one isn't available. */
export async function openMicrophone(): Promise<MediaStream> {
  const { inputDeviceId, noiseSuppression } = useSettings.getState();
  const audio: MediaTrackConstraints = {
    echoCancellation: true,
    noiseSuppression,
    autoGainControl: true,
    channelCount: { ideal: 1 },
  };
  const open = (device?: MediaTrackConstraints) =>
    navigator.mediaDevices.getUserMedia({ audio: { ...audio, ...device } });
  // An empty device id means no choice was made, so the browser picks the device.
  if (!inputDeviceId) return open();
  // `exact` makes the request fail when the chosen device is absent. Any rejection leads to a
  // second request without a device, and callers only see the error of that one.
  return open({ deviceId: { exact: inputDeviceId } }).catch(() => open());
}

export function closeMicrophone(stream: MediaStream): void {
  for (const track of stream.getTracks()) track.stop();
}

/** Returns why there is no microphone, and what the user can do about it. */
export function micErrorText(error: unknown): string {
  // A thrown value that is not an Error has no usable name and gets the default text.
  switch (error instanceof Error ? error.name : '') {
    case 'NotFoundError':
    case 'OverconstrainedError':
      return 'No microphone was found. Plug one in or pick another input device in Settings > Voice.';
    case 'NotReadableError':
    case 'AbortError':
      return 'Your microphone is in use by another app or was disconnected. Close the other app and try again.';
    default:
      return isIosDevice
        ? 'Quorvel cannot use your microphone. On iPhone open Settings > Apps > Safari > Microphone and choose Allow (for the Home Screen app: Settings > Quorvel), then try again.'
        : 'Quorvel cannot use your microphone. Allow microphone access for Quorvel in your browser or device settings, then try again.';
  }
}
