/*
 * Checks the detour for browsers whose audio contexts can't choose an output device. The page
 * script removes `setSinkId` from AudioContext, so `getGraphOutput` has to route the graph into a
 * media element, and the test then listens to that element's stream.
 */
import { expect, test } from 'vitest';
import { openRealPage } from '../../../tools/realPage.ts';

declare const getGraphOutput: (context: AudioContext) => AudioNode;
declare const useSettings: { setState(settings: { outputDeviceId: string }): void };

// Acts like Firefox, where only media elements have an output device.
const real = openRealPage(`
  import { useSettings } from '/core/settings/settings.ts';
  import { getGraphOutput } from '/voice/playback/outputDevice.ts';
  delete AudioContext.prototype.setSinkId;
  Object.assign(window, { getGraphOutput, useSettings });
`);

test('plays an audio graph through an element if only elements have an output device', async () => {
  const [device, isHeard] = await real.page.evaluate(async () => {
    const played = new Promise<[string, HTMLMediaElement]>(resolve => {
      // Must be replaced before `getGraphOutput` runs, because that opens the element and sets its
      // device straight away. It captures both the device id and the otherwise hidden element.
      HTMLMediaElement.prototype.setSinkId = async function (id) {
        resolve([id, this]);
      };
    });
    useSettings.setState({ outputDeviceId: 'headset' });
    const context = new AudioContext();
    const tone = context.createOscillator();
    tone.connect(getGraphOutput(context));
    tone.start();
    const [id, element] = await played;
    const ear = context.createAnalyser();
    context.createMediaStreamSource(element.srcObject as MediaStream).connect(ear);
    const samples = new Uint8Array(ear.fftSize);
    do {
      await new Promise(resolve => setTimeout(resolve, 20));
      // In byte samples 128 is silence, so the loop ends once the tone really arrives in the
      // element's stream.
      ear.getByteTimeDomainData(samples);
    } while (samples.every(level => level === 128));
    return [id, !element.paused] as const;
  });
  expect(device).toBe('headset');
  expect(isHeard).toBe(true);
});
