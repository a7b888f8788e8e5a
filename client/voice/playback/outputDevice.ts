import { ignoreFailure } from '#core/async.ts';
import { useSettings } from '#core/settings/settings.ts';
import { toOutputDevice } from '#core/sounds/play.ts';

/** Some browsers can choose where a graph is heard, and the type library does not know it. */
type OutputContext = AudioContext & {
  readonly sinkId?: string;
  readonly setSinkId?: (deviceId: string) => Promise<void>;
};

type Outlet = { readonly node: AudioNode; readonly speaker: HTMLAudioElement };

/** Firefox chooses a device for elements alone, so there an element plays what the graph gives. */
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
  void toOutputDevice(speaker);
  void ignoreFailure(speaker.play(), 'a browser may refuse sound until its page has been touched');
  return outlet;
}

/** Where a graph's sound has to go, so that it is heard on the device of the user's choice. */
export function graphOutput(context: OutputContext): AudioNode {
  if (context.setSinkId || !('setSinkId' in HTMLMediaElement.prototype)) return context.destination;
  return (outlets.get(context) ?? openOutlet(context)).node;
}

/** Sends a graph's sound to the device of the user's choice, where the browser can. */
export async function graphToOutputDevice(context: OutputContext): Promise<void> {
  const { outputDeviceId } = useSettings.getState();
  const outlet = outlets.get(context);
  if (outlet) await toOutputDevice(outlet.speaker);
  if (!context.setSinkId || context.sinkId === outputDeviceId) return;
  await ignoreFailure(context.setSinkId(outputDeviceId), 'better heard elsewhere than not at all');
}

/** The same for a graph that goes on while the user may choose another device. Gives the function that ends it. */
export function keepToOutputDevice(context: OutputContext): () => void {
  const send = () => void graphToOutputDevice(context);
  send();
  return useSettings.subscribe(send);
}
