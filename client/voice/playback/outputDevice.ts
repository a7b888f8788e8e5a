import { ignoreFailure } from '#core/async.ts';
import { useSettings } from '#core/settings/settings.ts';
import { setOutputDevice } from '#core/sounds/play.ts';

/** Some browsers can choose the output device of an audio graph, but the type library doesn't know that. */
type OutputContext = AudioContext & {
  readonly sinkId?: string;
  readonly setSinkId?: (deviceId: string) => Promise<void>;
};

type Outlet = { readonly node: AudioNode; readonly speaker: HTMLAudioElement };

/** In Firefox, only media elements have an output device, so an element plays the graph's sound. */
const outlets = new WeakMap<AudioContext, Outlet>();

function openOutlet(context: AudioContext): Outlet {
  const node = context.createMediaStreamDestination();
  const speaker = new Audio();
  speaker.srcObject = node.stream;
  context.addEventListener('statechange', () => {
    if (context.state === 'closed') speaker.srcObject = null;
  });
  const outlet = { node, speaker };
  outlets.set(context, outlet);
  void setOutputDevice(speaker);
  void ignoreFailure(speaker.play(), 'a browser may refuse sound until its page has been touched');
  return outlet;
}

/** Returns the node that a graph's sound must go to, so that it plays on the output device that the user has chosen. */
export function getGraphOutput(context: OutputContext): AudioNode {
  if (context.setSinkId || !('setSinkId' in HTMLMediaElement.prototype)) return context.destination;
  return (outlets.get(context) ?? openOutlet(context)).node;
}

/** Plays a graph's sound on the output device that the user has chosen, if the browser supports it. */
export async function setGraphOutputDevice(context: OutputContext): Promise<void> {
  const { outputDeviceId } = useSettings.getState();
  const outlet = outlets.get(context);
  if (outlet) await setOutputDevice(outlet.speaker);
  if (!context.setSinkId || context.sinkId === outputDeviceId) return;
  await ignoreFailure(context.setSinkId(outputDeviceId), 'better heard elsewhere than not at all');
}

/** Calls `setGraphOutputDevice` now, and whenever the user chooses another device. Returns a function that stops this. */
export function followOutputDevice(context: OutputContext): () => void {
  const send = () => void setGraphOutputDevice(context);
  send();
  return useSettings.subscribe(send);
}
