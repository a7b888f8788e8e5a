/*
 * Keeps one settings record in state and applies it as the page's theme after the first render and
 * after each change. Each switch reads its value from that record and reports a choice as a
 * partial record, which is merged into a new one, so the rest of the settings stay as they were.
 */
import { useEffect, useState } from 'react';
import { DEFAULT_SETTINGS, type SettingsRecord } from '../../core/preferences/settingsRecord.ts';
import { applyTheme } from '../../core/preferences/themes.ts';
import { Segmented } from '../controls/Segmented.tsx';

const THEMES = [
  ['dark', 'Dark'],
  ['light', 'Light'],
  ['amoled', 'AMOLED'],
  ['custom', 'Custom'],
] as const;
const EFFECTS = [
  ['animated', 'Full'],
  ['still', 'Still'],
  ['off', 'Lite'],
] as const;
const DENSITIES = [
  ['cozy', 'Cozy'],
  ['compact', 'Compact'],
] as const;
const MOTIONS = [
  ['system', 'Moving'],
  ['reduce', 'Calm'],
] as const;

const GREEN = {
  '--bg-app': '#0d1f1c',
  '--bg-main': '#1b3a34',
  '--bg-sidebar': '#15302b',
  '--bg-input': '#24473f',
};

/** The looks a person can choose, to try every piece under each. `?theme=light` starts with one. */
export function LookSwitches() {
  const [look, setLook] = useState<SettingsRecord>(() => {
    const wanted = new URLSearchParams(location.search).get('theme');
    // Looking the name up in the list narrows it to a known theme: `?theme=light` gives 'light',
    // while `?theme=blue` or no parameter gives 'dark'.
    const theme = THEMES.find(([name]) => name === wanted)?.[0] ?? 'dark';
    return { ...DEFAULT_SETTINGS, theme, customColors: GREEN };
  });
  useEffect(() => applyTheme(look), [look]);
  // Merges into the record of the current render, so a second call in the same event would undo
  // the first. Linked fields therefore go in one call: 'off' also clears `fxGlass` and `fxGlow`,
  // while 'still' sets both.
  const change = (part: Partial<SettingsRecord>) => setLook({ ...look, ...part });
  return (
    <div className="looks">
      <Segmented label="Theme" value={look.theme} choices={THEMES} onChange={theme => change({ theme })} />
      <Segmented
        label="Effects"
        value={look.fxBackdrop}
        choices={EFFECTS}
        onChange={fxBackdrop =>
          change({ fxBackdrop, fxGlass: fxBackdrop !== 'off', fxGlow: fxBackdrop !== 'off' })
        }
      />
      <Segmented
        label="Density"
        value={look.density}
        choices={DENSITIES}
        onChange={density =>
          change({ density, channelDensity: density === 'cozy' ? 'comfortable' : 'compact' })
        }
      />
      <Segmented
        label="Motion"
        value={look.motion}
        choices={MOTIONS}
        onChange={motion => change({ motion })}
      />
    </div>
  );
}
