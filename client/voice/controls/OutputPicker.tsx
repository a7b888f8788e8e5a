/*
 * Offers a menu of the audio outputs that the browser reports, and saves the chosen one's id in
 * the settings. The list is loaded through `useLoaded`, which also gets a way to follow device
 * changes. This code only stores the choice and doesn't route any sound itself.
 */
import { Speaker } from 'lucide-react';
import { useLoaded } from '#core/loading/useLoaded.ts';
import { useSettings } from '#core/settings/settings.ts';
import { Menu, MenuItem } from '#ui/layers/Menu.tsx';
import { OpenerButton } from '#ui/layers/OpenerButton.tsx';

const canChoose = () =>
  'setSinkId' in HTMLMediaElement.prototype && typeof navigator.mediaDevices?.enumerateDevices === 'function';

async function listOutputs(): Promise<readonly MediaDeviceInfo[]> {
  const devices = await navigator.mediaDevices.enumerateDevices();
  // Browsers may report devices with an empty id until the user has granted access. Such an entry
  // couldn't be selected by its id, so it is dropped.
  return devices.filter(({ kind, deviceId }) => kind === 'audiooutput' && deviceId);
}

function followDevices(onChange: () => void): () => void {
  navigator.mediaDevices.addEventListener('devicechange', onChange);
  return () => navigator.mediaDevices.removeEventListener('devicechange', onChange);
}

/** Lets the user choose where to hear the others. Hidden if there is only one output device. */
export function OutputPicker() {
  const { data: outputs = [] } = useLoaded(canChoose() ? 'outputs' : null, {
    load: listOutputs,
    follow: followDevices,
  });
  const chosenId = useSettings(state => state.outputDeviceId);
  if (outputs.length < 2) return null;
  // A saved device may be unplugged. The first output is then marked as chosen, but the saved id
  // stays and matches again when the device returns.
  const chosen = outputs.find(({ deviceId }) => deviceId === chosenId) ?? outputs[0];
  return (
    <OpenerButton
      label="Audio output"
      opens="menu"
      panel={(at, close) => (
        <Menu at={at} label="Audio output" onClose={close}>
          {outputs.map((output, index) => (
            <MenuItem
              key={output.deviceId}
              role="menuitemradio"
              aria-checked={output === chosen}
              onClick={() => useSettings.getState().update({ outputDeviceId: output.deviceId })}
            >
              {output.label || `Output ${index + 1}`}
            </MenuItem>
          ))}
        </Menu>
      )}
    >
      <Speaker />
    </OpenerButton>
  );
}
