import { ignoreFailure } from '../async.ts';
import { useSettings } from '../settings/settings.ts';

/** Sends an element's sound to the device of the user's choice. When that is refused, it keeps the device it has. */
export async function toOutputDevice(speaker: HTMLMediaElement): Promise<void> {
  const { outputDeviceId } = useSettings.getState();
  // Not every browser can choose. An element that is there already begins without the wait.
  if (!('setSinkId' in speaker) || speaker.sinkId === outputDeviceId) return;
  await ignoreFailure(speaker.setSinkId(outputDeviceId), 'better heard elsewhere than not at all');
}
