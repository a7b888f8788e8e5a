import { createLatestCheck } from '../async.ts';
import { useSettings } from '../settings/settings.ts';
import { getInterfaceVolume, logSound, playClip } from './play.ts';
import { renderTone } from './renderTone.ts';
import { RING } from './score.ts';
import { getSpeaker } from './speakers.ts';

const RING_EVERY_MS = 2_600;

/** Rings like a direct call until it is stopped. Returns a function that stops it. */
export function startRingLoop(): () => void {
  const areSoundsOn = () => useSettings.getState().sounds;
  if (!areSoundsOn()) return () => undefined;

  const startRing = createLatestCheck();
  let speaker: HTMLAudioElement | undefined;

  async function ring(): Promise<void> {
    if (!areSoundsOn()) return;
    const isWanted = startRing();
    speaker = getSpeaker('ring');
    const clip = (loudness: number) => renderTone(RING, loudness);
    await playClip(speaker, clip, getInterfaceVolume(), isWanted).catch((error: Error) => {
      // Stopping interrupts a ring that is about to play. That isn't a failure.
      if (isWanted()) logSound(`ring FAILED: ${error}`);
    });
  }

  void ring();
  const timer = setInterval(ring, RING_EVERY_MS);
  return () => {
    startRing();
    clearInterval(timer);
    speaker?.pause();
  };
}
