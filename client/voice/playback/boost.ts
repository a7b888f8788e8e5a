import { ignoreFailure } from '#core/async.ts';
import { subscribeWake } from '#core/hub/chatHub.ts';
import { isVolumeFixed } from '#core/sounds/fixedVolume.ts';
import { getGraphOutput, setGraphOutputDevice } from './outputDevice.ts';

/** An element's stream that plays through an audio graph, because the volume of the element itself can't go above 1. */
type Boost = { readonly stream: MediaStream; readonly source: AudioNode; readonly gain: GainNode };

/** Shared by the whole page, because browsers allow only a few audio contexts. Never closed. */
let context: AudioContext | null = null;
const boosts = new WeakMap<HTMLMediaElement, Boost>();
/** Volumes of elements that are waiting for the graph to start. */
const waiting = new Map<HTMLMediaElement, number>();

function createGraph(): AudioContext {
  const graph = new AudioContext();
  graph.addEventListener('statechange', () => {
    if (graph.state !== 'running') return;
    for (const [element, volume] of [...waiting]) setBoostedVolume(element, volume);
  });
  // A phone call suspends the graph. The voices that play through it stay silent until it is resumed.
  subscribeWake(() => {
    if (graph.state !== 'running')
      void ignoreFailure(graph.resume(), 'the next change of a volume asks again');
  });
  return graph;
}

/** Starts the graph. The browser may refuse until the user presses something on the page. */
function startBoost(): void {
  try {
    context ??= createGraph();
    void setGraphOutputDevice(context);
    if (context.state !== 'running')
      ignoreFailure(context.resume(), 'voices play without a boost until then');
  } catch (error) {
    console.warn('[voice] No boost above 100 %', error);
  }
}

function detach(element: HTMLMediaElement) {
  waiting.delete(element);
  const boost = boosts.get(element);
  boosts.delete(element);
  boost?.source.disconnect();
  boost?.gain.disconnect();
}

function attach(element: HTMLMediaElement, stream: MediaStream, graph: AudioContext): Boost {
  const known = boosts.get(element);
  if (known?.stream === stream) return known;
  detach(element);
  const source = graph.createMediaStreamSource(stream);
  const gain = graph.createGain();
  source.connect(gain).connect(getGraphOutput(graph));
  const boost = { stream, source, gain };
  boosts.set(element, boost);
  return boost;
}

/**
 * Plays the element's stream at this volume, 0 to 2. Call it again when the element is muted or gets another stream,
 * and set `muted` again before each call: on devices that ignore an element's volume, this function mutes the elements
 * that play through the graph.
 */
export function setBoostedVolume(element: HTMLMediaElement, volume: number): void {
  const stream = element.srcObject;
  // Silence doesn't need the graph, which may still be suspended.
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
      // The user hears the graph. The element only keeps the stream playing.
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

/** Call this before releasing the element. */
export const stopBoost = detach;
