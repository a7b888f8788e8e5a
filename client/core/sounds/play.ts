import { ignoreFailure } from '../async.ts';
import { useSettings } from '../settings/settings.ts';
import { isVolumeFixed } from './fixedVolume.ts';
import { renderTone } from './renderTone.ts';
import type { ToneNote } from './score.ts';
import { soundFile } from './soundFile.ts';
import { getNextSpeaker, getSpeaker } from './speakers.ts';

export const logSound = (line: string) => console.info(`[sound] ${line}`);

export const getInterfaceVolume = () => Math.min(1, Math.max(0, useSettings.getState().soundVolume));

/** Sends an element's sound to the device of the user's choice. When that is refused, it keeps the device it has. */
export async function toOutputDevice(speaker: HTMLMediaElement): Promise<void> {
  const { outputDeviceId } = useSettings.getState();
  // Not every browser can choose. An element that is there already begins without the wait.
  if (!('setSinkId' in speaker) || speaker.sinkId === outputDeviceId) return;
  await ignoreFailure(speaker.setSinkId(outputDeviceId), 'better heard elsewhere than not at all');
}

/** The address of a clip this loud, from 0 to 1; null when the platform cannot make it. */
type Clip = (loudness: number) => Promise<string | null>;

/**
 * Plays a clip from its beginning, unless it is stopped while its device is being chosen. Where elements have no volume,
 * the clip itself has to have the right one.
 */
export async function playClip(
  speaker: HTMLAudioElement,
  clip: Clip,
  volume: number,
  isWanted = () => true,
): Promise<void> {
  if (volume <= 0) return;
  const url = await clip(isVolumeFixed() ? volume : 1);
  if (url === null) return logSound('skipped: renderWav returned null');
  if (!isWanted()) return;
  speaker.src = url;
  speaker.volume = volume;
  speaker.currentTime = 0;
  await toOutputDevice(speaker);
  if (isWanted()) await speaker.play();
}

/** Plays notes at the volume of the interface. Never fails: the caller goes on without the sound. */
export async function playTone(notes: readonly ToneNote[]): Promise<void> {
  if (!useSettings.getState().sounds) return logSound('skipped: sounds disabled');
  const clip: Clip = loudness => renderTone(notes, loudness);
  await playClip(getNextSpeaker(), clip, getInterfaceVolume()).catch((error: Error) =>
    logSound(`play() FAILED: ${error.name} ${error.message}`),
  );
}

/** Plays a sound file once: the user's own ringtone. */
export async function playSoundUrl(url: string): Promise<void> {
  if (!useSettings.getState().sounds) return;
  await ignoreFailure(
    playClip(getSpeaker('clip'), soundFile(url), getInterfaceVolume()),
    'a browser may refuse sound until its page has been touched',
  );
}
