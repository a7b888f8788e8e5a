import { Speaker } from 'lucide-react';
import { useEffect, useState } from 'react';
import { useSettings } from '#core/settings/settings.ts';
import { Menu, MenuItem } from '#ui/layers/Menu.tsx';
import { OpenerButton } from '#ui/layers/OpenerButton.tsx';

const canChoose = () =>
  'setSinkId' in HTMLMediaElement.prototype && typeof navigator.mediaDevices?.enumerateDevices === 'function';

/** The speakers and headphones of this device, followed live. */
function useAudioOutputs(): readonly MediaDeviceInfo[] {
  const [outputs, setOutputs] = useState<readonly MediaDeviceInfo[]>([]);
  useEffect(() => {
    if (!canChoose()) return;
    let isOpen = true;
    const list = async () => {
      const devices = await navigator.mediaDevices.enumerateDevices().catch(() => []);
      if (isOpen) setOutputs(devices.filter(({ kind, deviceId }) => kind === 'audiooutput' && deviceId));
    };
    void list();
    navigator.mediaDevices.addEventListener('devicechange', list);
    return () => {
      isOpen = false;
      navigator.mediaDevices.removeEventListener('devicechange', list);
    };
  }, []);
  return outputs;
}

/** Lets the user choose where they hear the others, when there is a choice. */
export function OutputPicker() {
  const outputs = useAudioOutputs();
  const chosenId = useSettings(state => state.outputDeviceId);
  if (outputs.length < 2) return null;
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
