import type { DesktopBridge } from '#contract/desktop.ts';
import { useLoaded } from '#core/asking/useLoaded.ts';
import { SwitchRow } from '#ui/rows/SettingRow.tsx';

/** Whether the desktop application opens with the computer. */
export function StartupRow({ startup }: { startup: NonNullable<DesktopBridge['startup']> }) {
  const { data: isOn = false, replace } = useLoaded('startup', { load: startup.get });
  const change = async (on: boolean) => {
    replace(on);
    // What could not be stored does not stay on screen.
    replace(await startup.set(on).catch(() => !on));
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
