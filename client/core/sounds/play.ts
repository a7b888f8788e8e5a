import { ignoreFailure } from '../async.ts';
import { useSettings } from '../settings/settings.ts';
import { isVolumeFixed } from './fixedVolume.ts';
import { renderTone } from './renderTone.ts';
import type { ToneNote } from './score.ts';
import { soundFile } from './soundFile.ts';
import { getNextSpeaker, getSpeaker } from './speakers.ts';

export const logSound = (line: string) => console.info(`[sound] ${line}`);

export const getInterfaceVolume = () => Math.min(1, Math.max(0, useSettings.getState().soundVolume));

/**
 * Sets an element's output device to the one that the user has chosen. If the browser refuses, the
 * element keeps its device.
 */
export async function setOutputDevice(speaker: HTMLMediaElement): Promise<void> {
  const { outputDeviceId } = useSettings.getState();
  // Not every browser can choose the device. If it is already the right one, start without waiting.
  if (!('setSinkId' in speaker) || speaker.sinkId === outputDeviceId) return;
  await ignoreFailure(speaker.setSinkId(outputDeviceId), 'playing on another device is better than silence');
}

/** Returns the URL of a clip with this loudness, from 0 to 1. Null if the platform can't create it. */
type Clip = (loudness: number) => Promise<string | null>;

/**
 * Plays a clip from its start, unless it is stopped while the device is being set. If the browser ignores the volume of
 * elements, the clip itself is made quieter.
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
  await setOutputDevice(speaker);
  if (isWanted()) await speaker.play();
}

/** Plays notes at the volume for interface sounds. Never rejects. */
export async function playTone(notes: readonly ToneNote[]): Promise<void> {
  if (!useSettings.getState().sounds) return logSound('skipped: sounds disabled');
  const clip: Clip = loudness => renderTone(notes, loudness);
  await playClip(getNextSpeaker(), clip, getInterfaceVolume()).catch((error: Error) =>
    logSound(`play() FAILED: ${error.name} ${error.message}`),
  );
}

/** Plays a sound file once, such as the user's own ringtone. */
export async function playSoundUrl(url: string): Promise<void> {
  if (!useSettings.getState().sounds) return;
  await ignoreFailure(
    playClip(getSpeaker('clip'), soundFile(url), getInterfaceVolume()),
    'a browser may refuse sound until its page has been touched',
  );
}
