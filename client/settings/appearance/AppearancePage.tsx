/*
 * Shows the appearance settings and stores each change as soon as it is made. The page has no
 * state of its own: the controls take their values from `useSettings` and write back through
 * `update`, or through `setCustomColor` for a single custom color. The pickers for custom colors
 * are rendered only while the custom theme is chosen. `Miniature` previews a theme by setting its
 * palette as inline style on a few empty elements.
 */
import { Check } from 'lucide-react';
import { useSettings } from '#core/settings/settings.ts';
import { DEFAULT_SETTINGS } from '#core/settings/settingsRecord.ts';
import { getPalette, THEME_PALETTES } from '#core/settings/themes.ts';
import { getEntries } from '#rules/keys.ts';
import { Button } from '#ui/controls/Button.tsx';
import { ColorPicker } from '#ui/controls/colors/ColorPicker.tsx';
import { Swatches } from '#ui/controls/colors/Swatches.tsx';
import { Segmented } from '#ui/controls/Segmented.tsx';
import { Slider } from '#ui/controls/Slider.tsx';
import { Card } from '#ui/rows/Card.tsx';
import { CUSTOM_COLOR_VARS } from '../presets.ts';
import settings from '../settings.module.css';
import styles from './appearance.module.css';
import { ACCENT_SWATCHES, CUSTOM_COLOR_LABELS, THEME_LABELS } from './colors.ts';

export function AppearancePage() {
  const { theme, customColors, accent, density, fontSize, update, setCustomColor } = useSettings();
  // Custom colors aren't reset, so they are still there when the user returns to the Custom theme.
  const reset = () => {
    // Inside this function these names hide the current values of the component and stand for the
    // defaults.
    const { theme, accent, density, fontSize } = DEFAULT_SETTINGS;
    // The four fields are listed one by one because `DEFAULT_SETTINGS` also holds settings of
    // other pages, such as the sides of the panels. Passing it whole would reset those too.
    update({ theme, accent, density, fontSize });
  };
  // Every theme's preview gets `customColors`, so the Custom button can show the user's own colors
  // while another theme is active. A custom color that was never set shows the Dark theme's value
  // in its picker. The visible name beside a picker is hidden from screen readers, because the
  // picker already carries it as its label. The hint about resetting names the defaults in words,
  // so it has to be edited by hand when `DEFAULT_SETTINGS` changes.
  return (
    <>
      <section>
        <h3 className="heading">Theme</h3>
        <div className={styles.themes}>
          {getEntries(THEME_LABELS).map(([id, label]) => (
            <button
              key={id}
              type="button"
              className={`card ${styles.theme}`}
              aria-pressed={id === theme}
              onClick={() => update({ theme: id })}
            >
              <Miniature palette={getPalette({ theme: id, customColors })} />
              <span>
                {label}
                {id === theme && <Check className="icon-small" />}
              </span>
            </button>
          ))}
        </div>
      </section>
      {theme === 'custom' && (
        <section>
          <h3 className="heading">Custom colors</h3>
          <div className={styles.colors}>
            {CUSTOM_COLOR_VARS.map(variable => (
              <div key={variable} className="row">
                <ColorPicker
                  label={CUSTOM_COLOR_LABELS[variable]}
                  value={customColors[variable] ?? THEME_PALETTES.dark[variable]}
                  onChange={color => setCustomColor(variable, color)}
                />
                <span aria-hidden="true">{CUSTOM_COLOR_LABELS[variable]}</span>
              </div>
            ))}
          </div>
        </section>
      )}
      <section>
        <h3 className="heading">Accent color</h3>
        <div className={styles.accent}>
          <Swatches
            label="Accent color"
            colors={ACCENT_SWATCHES}
            custom="Custom accent color"
            value={accent}
            onChange={color => update({ accent: color })}
          />
          <code>{accent}</code>
        </div>
      </section>
      <section className={styles.two}>
        <div>
          <h3 className="heading">Message density</h3>
          <Segmented
            label="Message density"
            value={density}
            onChange={chosen => update({ density: chosen })}
            choices={[
              ['cozy', 'Cozy'],
              ['compact', 'Compact'],
            ]}
          />
        </div>
        <div>
          <h3 className="heading">Font size — {fontSize}px</h3>
          <Slider
            label="Font size"
            min={12}
            max={20}
            step={1}
            value={fontSize}
            onChange={size => update({ fontSize: size })}
          />
        </div>
      </section>
      <Card className={settings.line}>
        <div className="grow">
          <h3 className="heading">Reset appearance</h3>
          <p className="hint">Back to the Dark theme, the default accent, Cozy density and 14px text.</p>
        </div>
        <Button onClick={reset}>Reset to default</Button>
      </Card>
    </>
  );
}

/** A small preview of the window in a theme's colours. */
const Miniature = ({ palette }: { palette: Readonly<Record<string, string>> }) => (
  <span className={styles.miniature} style={palette} aria-hidden="true">
    <i />
    <i>
      <u />
      <u />
      <u />
    </i>
    <i>
      <u />
      <u />
      <b />
    </i>
  </span>
);
