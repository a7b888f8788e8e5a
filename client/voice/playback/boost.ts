import { ignoreFailure } from '#core/async.ts';
import { subscribeWake } from '#core/hub/chatHub.ts';
import { isVolumeFixed } from '#core/sounds/fixedVolume.ts';
import { graphOutput, graphToOutputDevice } from './outputDevice.ts';

/** An element's own volume ends at 1. Louder voices are heard through a gain of their own. */
type Stage = { readonly stream: MediaStream; readonly source: AudioNode; readonly gain: GainNode };

/** One for the page: browsers allow only a few. It is never closed. */
let context: AudioContext | null = null;
const stages = new WeakMap<HTMLMediaElement, Stage>();
/** The volumes of elements that wait for the graph to run. */
const waiting = new Map<HTMLMediaElement, number>();

function newContext(): AudioContext {
  const graph = new AudioContext();
  graph.addEventListener('statechange', () => {
    if (graph.state !== 'running') return;
    for (const [element, volume] of [...waiting]) setBoostedVolume(element, volume);
  });
  // A phone call puts it to sleep, and the voices that play through it are silent until it is asked to go on.
  subscribeWake(() => {
    if (graph.state !== 'running')
      void ignoreFailure(graph.resume(), 'the next change of a volume asks again');
  });
  return graph;
}

/** Call it when the user touches something: otherwise the browser may keep the boost silent. */
function startBoost(): void {
  try {
    context ??= newContext();
    boostToOutputDevice();
    if (context.state !== 'running')
      ignoreFailure(context.resume(), 'voices play without a boost until then');
  } catch (error) {
    console.warn('[voice] No boost above 100 %', error);
  }
}

function detach(element: HTMLMediaElement) {
  waiting.delete(element);
  const stage = stages.get(element);
  stages.delete(element);
  stage?.source.disconnect();
  stage?.gain.disconnect();
}

function attach(element: HTMLMediaElement, stream: MediaStream, graph: AudioContext): Stage {
  const known = stages.get(element);
  if (known?.stream === stream) return known;
  detach(element);
  const source = graph.createMediaStreamSource(stream);
  const gain = graph.createGain();
  source.connect(gain).connect(graphOutput(graph));
  const stage = { stream, source, gain };
  stages.set(element, stage);
  return stage;
}

/**
 * Plays the element's stream at this volume, 0 to 2. Call it again when the element was muted or has another stream, and
 * say anew before each call whether it is muted: where elements have no volume, this mutes those that play through a gain.
 */
export function setBoostedVolume(element: HTMLMediaElement, volume: number): void {
  const stream = element.srcObject;
  // Silence needs no graph, which may still be asleep.
  if (volume === 0 && isVolumeFixed()) element.muted = true;
  const needsGain = volume > 1 || (volume < 1 && isVolumeFixed());
  if (!needsGain || element.muted || !(stream instanceof MediaStream)) {
    detach(element);
    element.volume = Math.min(1, Math.max(0, volume));
    return;
  }
  startBoost();
  try {
    if (context?.state === 'running') {
      attach(element, stream, context).gain.gain.value = volume;
      waiting.delete(element);
      // The element keeps the stream flowing, and is not heard.
      element.volume = 0;
      if (isVolumeFixed()) element.muted = true;
      return;
    }
  } catch (error) {
    console.warn('[voice] Could not boost a voice', error);
  }
  detach(element);
  waiting.set(element, volume);
  element.volume = 1;
}

/** Call it before the element is released. */
export const endBoost = detach;

/** Sends boosted voices to the device of the user's choice, where the browser can. */
function boostToOutputDevice(): void {
  if (context) void graphToOutputDevice(context);
}
