import { useEffect, useState } from 'react';
import type { DesktopBridge } from '#contract/desktop.ts';
import { ignoreFailure } from '#core/async.ts';
import { SwitchRow } from '#ui/rows/SettingRow.tsx';

/** Whether the desktop application opens with the computer. */
export function StartupRow({ startup }: { startup: NonNullable<DesktopBridge['startup']> }) {
  const [isOn, setIsOn] = useState(false);
  useEffect(() => {
    let isShown = true;
    const load = startup.get().then(stored => isShown && setIsOn(stored));
    void ignoreFailure(load, 'the switch can still be set');
    return () => {
      isShown = false;
    };
  }, [startup]);

  const change = async (on: boolean) => {
    setIsOn(on);
    // What could not be stored does not stay on screen.
    setIsOn(await startup.set(on).catch(() => !on));
  };
  return (
    <SwitchRow
      title="Launch on startup"
      hint="Open Quorvel automatically when your computer starts."
      on={isOn}
      onChange={change}
    />
  );
}
