import { createLatestCheck } from '../async.ts';
import { useSettings } from '../settings/settings.ts';
import { getInterfaceVolume, logSound, playClip } from './play.ts';
import { renderTone } from './renderTone.ts';
import { RING } from './score.ts';
import { getSpeaker } from './speakers.ts';

const RING_EVERY_MS = 2_600;

/** Rings for as long as a direct call does, whenever it is `heard`. Gives the function that stops it. */
export function startRingLoop(isHeard = () => true): () => void {
  const areSoundsOn = () => useSettings.getState().sounds;
  if (!areSoundsOn()) return () => undefined;

  const begin = createLatestCheck();
  let speaker: HTMLAudioElement | undefined;

  async function ring(): Promise<void> {
    if (!areSoundsOn() || !isHeard()) return;
    const isWanted = begin();
    speaker = getSpeaker('ring');
    const clip = (loudness: number) => renderTone(RING, loudness);
    await playClip(speaker, clip, getInterfaceVolume(), isWanted).catch((error: Error) => {
      // Stopping interrupts a ring that is about to play.
      if (isWanted()) logSound(`ring FAILED: ${error}`);
    });
  }

  void ring();
  const timer = setInterval(ring, RING_EVERY_MS);
  return () => {
    begin();
    clearInterval(timer);
    speaker?.pause();
  };
}
