import { expect, test } from 'vitest';
import { openRealPage } from '../../../tools/realPage.ts';

declare const setBoostedVolume: (element: HTMLAudioElement, volume: number) => void;

// The page was not touched yet: its graph begins asleep, and wakes when it is asked to.
const real = openRealPage(`
  import { setBoostedVolume } from '/voice/playback/boost.ts';
  const { state } = Object.getOwnPropertyDescriptors(BaseAudioContext.prototype);
  let isAwake = false;
  Object.defineProperty(AudioContext.prototype, 'state', {
    get() { return isAwake ? state.get.call(this) : 'suspended'; },
  });
  AudioContext.prototype.resume = async function () {
    setTimeout(() => {
      isAwake = true;
      this.dispatchEvent(new Event('statechange'));
    }, 50);
  };
  Object.assign(window, { setBoostedVolume });
`);

test('a voice above full volume goes through a gain as soon as there can be one, and back when it is quieter', async () => {
  const volumes = await real.page.evaluate(async () => {
    const voice = new Audio();
    voice.srcObject = await navigator.mediaDevices.getUserMedia({ audio: true });
    setBoostedVolume(voice, 1.5);
    const atFirst = voice.volume;
    while (voice.volume > 0) await new Promise(resolve => setTimeout(resolve, 10));
    setBoostedVolume(voice, 0.4);
    const quieter = voice.volume;
    voice.muted = true;
    setBoostedVolume(voice, 1.5);
    return [atFirst, quieter, voice.volume];
  });
  expect(volumes).toEqual([1, 0.4, 1]);
});
