/*
 * Checks in a real browser page how voices move between their element and the shared audio graph.
 * The page script replaces the graph's state and `resume`, so that it reads as suspended until 50
 * ms after a resume. Both tests share that page and its graph, and read an element volume of 0 as
 * the sign that the graph has taken over.
 */
import { expect, test } from 'vitest';
import { openRealPage } from '../../../tools/realPage.ts';

declare const setBoostedVolume: (element: HTMLAudioElement, volume: number) => void;
declare const emitWake: () => void;
/** False while the audio graph is suspended. The test can set this, too. */
declare const graph: { isAwake: boolean };

// Acts like a page where nobody has pressed anything yet: its audio graph is suspended, and runs once it is resumed.
const real = openRealPage(`
  import { emitWake } from '/core/hub/chatHub.ts';
  import { setBoostedVolume } from '/voice/playback/boost.ts';
  const { state } = Object.getOwnPropertyDescriptors(BaseAudioContext.prototype);
  const graph = { isAwake: false };
  Object.defineProperty(AudioContext.prototype, 'state', {
    get() { return graph.isAwake ? state.get.call(this) : 'suspended'; },
  });
  AudioContext.prototype.resume = async function () {
    setTimeout(() => {
      graph.isAwake = true;
      this.dispatchEvent(new Event('statechange'));
    }, 50);
  };
  Object.assign(window, { setBoostedVolume, emitWake, graph });
`);

test('plays a voice above full volume through a gain node once the graph runs, but not at lower volumes', async () => {
  const volumes = await real.page.evaluate(async () => {
    const voice = new Audio();
    voice.srcObject = await navigator.mediaDevices.getUserMedia({ audio: true });
    setBoostedVolume(voice, 1.5);
    const atFirst = voice.volume;
    // While the graph is suspended the voice waits at volume 1. The state change then attaches it
    // and sets the element to 0, which ends this loop.
    while (voice.volume > 0) await new Promise(resolve => setTimeout(resolve, 10));
    setBoostedVolume(voice, 0.4);
    const quieter = voice.volume;
    // A muted element needs no gain, so 1.5 is clamped to 1 on the element itself.
    voice.muted = true;
    setBoostedVolume(voice, 1.5);
    return [atFirst, quieter, voice.volume];
  });
  expect(volumes).toEqual([1, 0.4, 1]);
});

test('boosted voices can be heard again after a phone call has silenced them', async () => {
  const isAwake = await real.page.evaluate(async () => {
    const voice = new Audio();
    voice.srcObject = await navigator.mediaDevices.getUserMedia({ audio: true });
    setBoostedVolume(voice, 1.5);
    while (voice.volume > 0) await new Promise(resolve => setTimeout(resolve, 10));
    // Makes the graph read as suspended again, as during a call. The wake signal must then resume
    // it.
    graph.isAwake = false;
    emitWake();
    // Gives up after about 5 seconds, so a graph that stays suspended fails the expectation below.
    for (let check = 0; check < 500 && !graph.isAwake; check += 1)
      await new Promise(resolve => setTimeout(resolve, 10));
    return graph.isAwake;
  });
  expect(isAwake).toBe(true);
});
