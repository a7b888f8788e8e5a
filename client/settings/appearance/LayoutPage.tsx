/*
 * Shows the layout settings with a small live preview of the window. The preview, the templates
 * and the fields below them work on the same stored settings, so a change in one place shows in
 * the others. `getPanelOrder` turns the settings into columns, and `hasPreset` tells which
 * templates currently match.
 */
import { useSettings } from '#core/settings/settings.ts';
import { Button } from '#ui/controls/Button.tsx';
import { Segmented } from '#ui/controls/Segmented.tsx';
import { CardButton } from '#ui/rows/Card.tsx';
import { SettingRow } from '#ui/rows/SettingRow.tsx';
import { hasPreset, LAYOUT_PRESETS } from '../presets.ts';
import { SettingChoice, SettingSwitch } from '../SettingFields.tsx';
import settingsStyles from '../settings.module.css';
import styles from './layout.module.css';
import { getPanelOrder, type Panel } from './layout.ts';

/**
 * Pairs of stored value and shown text. `as const` keeps the values as the literals 'left' and
 * 'right' instead of any string, which lets `side` be stored as `membersSide` below.
 */
const SIDES = [
  ['left', 'Left'],
  ['right', 'Right'],
] as const;

/**
 * The rail has an empty name, so the preview draws it without text.
 */
const PANEL_NAMES: Readonly<Record<Panel, string>> = {
  rail: '',
  channels: 'Channels',
  members: 'Members',
  main: 'Chat',
};

const RESET_HINT =
  'This also resets your theme, shortcuts, devices, sounds, notifications and performance settings. People and channels you muted or hid, and your sharing settings, stay as they are.';

export function LayoutPage() {
  // Takes the whole settings object, because `getPanelOrder` and `hasPreset` compare several
  // fields of it.
  const settings = useSettings();
  const { membersSide, showMembers, update, reset } = settings;
  // The members panel combines two settings in one control with three choices. Choosing 'hidden'
  // sets only `showMembers` to false and leaves `membersSide` as it was. Choosing 'right' writes
  // both, so a hidden panel appears again on that side.
  return (
    <>
      <section>
        <h3 className="heading">Live preview</h3>
        <div className={styles.window} aria-hidden="true">
          <i />
          <div className={styles.columns}>
            {getPanelOrder(settings).map(panel => (
              <span key={panel} data-panel={panel}>
                {PANEL_NAMES[panel]}
              </span>
            ))}
          </div>
        </div>
      </section>
      <section>
        <h3 className="heading">Templates</h3>
        <div className={styles.templates}>
          {LAYOUT_PRESETS.map(preset => {
            // Worked out from the current settings, not remembered from a click. A template loses
            // its mark when one of its own settings is changed further down.
            const isActive = hasPreset(settings, preset.settings);
            return (
              <CardButton
                key={preset.id}
                className={settingsStyles.preset}
                aria-pressed={isActive}
                onClick={() => update(preset.settings)}
              >
                <b>
                  {preset.name}
                  {isActive && ' ✓'}
                </b>
                <small>{preset.description}</small>
              </CardButton>
            );
          })}
        </div>
      </section>
      <section>
        <SettingChoice field="channelsSide" title="Channels side" choices={SIDES} />
        <SettingRow title="Members panel">
          <Segmented
            label="Members panel"
            value={showMembers ? membersSide : 'hidden'}
            onChange={side =>
              update(side === 'hidden' ? { showMembers: false } : { showMembers: true, membersSide: side })
            }
            choices={[...SIDES, ['hidden', 'Hidden']]}
          />
        </SettingRow>
        <SettingChoice
          field="channelDensity"
          title="Channel list"
          choices={[
            ['comfortable', 'Comfortable'],
            ['compact', 'Compact'],
          ]}
        />
        <SettingSwitch field="showSectionLabels" title="Show section labels" />
      </section>
      <div>
        <Button onClick={reset}>Reset all to defaults</Button>
        <p className="hint">{RESET_HINT}</p>
      </div>
    </>
  );
}
