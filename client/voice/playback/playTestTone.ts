import { ignoreFailure } from '#core/async.ts';
import { useSettings } from '#core/settings/settings.ts';
import { getGraphOutput, setGraphOutputDevice } from './outputDevice.ts';

const SILENCE = 0.0001;

/**
 * Plays a short tone on the output device that the user has chosen. It can be heard even if sound effects
 * are turned all the way down.
 */
export async function playTestTone(): Promise<void> {
  const context = new AudioContext();
  await setGraphOutputDevice(context);
  const tone = context.createOscillator();
  const volume = context.createGain();
  tone.frequency.value = 520;
  const startTime = context.currentTime;
  volume.gain.setValueAtTime(SILENCE, startTime);
  const peak = Math.max(0.02, 0.25 * useSettings.getState().soundVolume);
  volume.gain.exponentialRampToValueAtTime(peak, startTime + 0.04);
  volume.gain.exponentialRampToValueAtTime(SILENCE, startTime + 0.45);
  tone.connect(volume).connect(getGraphOutput(context));
  tone.onended = () => void ignoreFailure(context.close(), 'it is closed already');
  tone.start(startTime);
  tone.stop(startTime + 0.5);
}
