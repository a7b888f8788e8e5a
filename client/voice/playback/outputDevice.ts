import { ignoreFailure } from '#core/async.ts';
import { useSettings } from '#core/settings/settings.ts';

/** Some browsers can choose where a graph is heard, and the type library does not know it. */
type OutputContext = AudioContext & {
  readonly sinkId?: string;
  readonly setSinkId?: (deviceId: string) => Promise<void>;
};

/** Sends a graph's sound to the device of the user's choice, where the browser can. */
export async function graphToOutputDevice(context: OutputContext): Promise<void> {
  const { outputDeviceId } = useSettings.getState();
  if (!context.setSinkId || context.sinkId === outputDeviceId) return;
  await ignoreFailure(context.setSinkId(outputDeviceId), 'better heard elsewhere than not at all');
}
