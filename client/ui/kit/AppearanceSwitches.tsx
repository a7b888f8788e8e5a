/*
 * Shows a row of switches and applies the combined result as the theme after each change. The
 * theme choice is kept apart from the other settings, because two of its options are the same
 * "custom" theme with different colours. Both states are merged only when the theme is applied.
 * Changes stay in this component's state and start again from the defaults when it is mounted
 * anew.
 */
import { useEffect, useState } from 'react';
import { DEFAULT_SETTINGS, type SettingsRecord } from '#core/settings/settingsRecord.ts';
import { applyTheme } from '#core/settings/themes.ts';
import { Segmented } from '../controls/Segmented.tsx';

const THEMES = [
  ['dark', 'Dark'],
  ['light', 'Light'],
  ['amoled', 'AMOLED'],
  ['custom', 'Custom dark'],
  ['paper', 'Custom light'],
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
/**
 * Segments use text values, so the font size is turned into a string for `value` and back into a
 * number on change.
 */
const TEXT_SIZES = [
  ['12', 'Small text'],
  ['14', '14'],
  ['20', 'Large text'],
] as const;
const MOTIONS = [
  ['system', 'Moving'],
  ['reduce', 'Calm'],
] as const;

const CUSTOM_COLORS = {
  custom: {
    '--bg-app': '#0d1f1c',
    '--bg-main': '#1b3a34',
    '--bg-sidebar': '#15302b',
    '--bg-input': '#24473f',
  },
  paper: {
    '--bg-app': '#dfe6ee',
    '--bg-rail': '#d3dce7',
    '--bg-sidebar': '#f2f5f9',
    '--bg-main': '#fbfcfe',
    '--bg-input': '#e6ecf3',
    '--text': '#16202c',
    '--border': '#ccd6e2',
  },
};

/**
 * Derived from the list, so a new entry in `THEMES` extends this type as well.
 */
type ThemeName = (typeof THEMES)[number][0];

/**
 * Built-in themes pass an empty `customColors`, which replaces the colours from the settings when
 * the two are spread together.
 */
const getThemeSettings = (name: ThemeName): Partial<SettingsRecord> =>
  name === 'custom' || name === 'paper'
    ? { theme: 'custom', customColors: CUSTOM_COLORS[name] }
    : { theme: name, customColors: {} };

/** Switches between all appearance settings, to check the controls with each. `?theme=light` starts with that theme. */
export function AppearanceSwitches() {
  const [theme, setTheme] = useState<ThemeName>(() => {
    const requested = new URLSearchParams(location.search).get('theme');
    // A missing or unknown name in the address falls back to "dark".
    return THEMES.find(([name]) => name === requested)?.[0] ?? 'dark';
  });
  const [settings, setSettings] = useState(DEFAULT_SETTINGS);
  // The theme part is spread last, so it overrides the `theme` and `customColors` that `settings`
  // still holds from the defaults.
  useEffect(() => applyTheme({ ...settings, ...getThemeSettings(theme) }), [settings, theme]);
  // Takes several fields at once, because some switches set related settings together: "Lite" also
  // turns off `fxGlass` and `fxGlow`.
  const change = (part: Partial<SettingsRecord>) => setSettings({ ...settings, ...part });
  return (
    <div className="looks">
      <Segmented label="Theme" value={theme} choices={THEMES} onChange={setTheme} />
      <Segmented
        label="Effects"
        value={settings.fxBackdrop}
        choices={EFFECTS}
        onChange={fxBackdrop =>
          change({ fxBackdrop, fxGlass: fxBackdrop !== 'off', fxGlow: fxBackdrop !== 'off' })
        }
      />
      <Segmented
        label="Density"
        value={settings.density}
        choices={DENSITIES}
        onChange={density =>
          change({ density, channelDensity: density === 'cozy' ? 'comfortable' : 'compact' })
        }
      />
      <Segmented
        label="Text size"
        value={`${settings.fontSize}`}
        choices={TEXT_SIZES}
        onChange={size => change({ fontSize: Number(size) })}
      />
      <Segmented
        label="Motion"
        value={settings.motion}
        choices={MOTIONS}
        onChange={motion => change({ motion })}
      />
    </div>
  );
}
