/*
 * Shows whether the app starts with the computer. The switch moves at once, then takes the value
 * that the desktop app answers with.
 */
import type { DesktopBridge } from '#contract/desktop.ts';
import { useLoaded } from '#core/loading/useLoaded.ts';
import { SwitchRow } from '#ui/rows/SettingRow.tsx';

export function StartupRow({ startup }: { startup: NonNullable<DesktopBridge['startup']> }) {
  // Shows as off until the saved choice has loaded.
  const { data: isOn = false, replace } = useLoaded('startup', { load: startup.get });
  const change = async (on: boolean) => {
    replace(on);
    // Shows the previous choice again if saving fails.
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
