import { useSettings } from '#core/settings/settings.ts';
import { Button } from '#ui/controls/Button.tsx';
import { Segmented } from '#ui/controls/Segmented.tsx';
import { CardButton } from '#ui/rows/Card.tsx';
import { SettingRow, SwitchRow } from '#ui/rows/SettingRow.tsx';
import { LAYOUT_PRESETS } from '../presets.ts';
import styles from './layout.module.css';
import { hasPreset, type Panel, panelOrder } from './layout.ts';

const SIDES = [
  ['left', 'Left'],
  ['right', 'Right'],
] as const;

const PANEL_NAMES: Readonly<Record<Panel, string>> = {
  rail: '',
  channels: 'Channels',
  members: 'Members',
  main: 'Chat',
};

/** Where the window's columns stand. */
export function LayoutPage() {
  const settings = useSettings();
  const { channelsSide, membersSide, showMembers, channelDensity, showSectionLabels, update, reset } =
    settings;
  return (
    <>
      <section>
        <h3 className="h">Live preview</h3>
        <div className={styles.window} aria-hidden="true">
          <i />
          <div className={styles.columns}>
            {panelOrder(settings).map(panel => (
              <span key={panel} data-panel={panel}>
                {PANEL_NAMES[panel]}
              </span>
            ))}
          </div>
        </div>
      </section>
      <section>
        <h3 className="h">Templates</h3>
        <div className={styles.templates}>
          {LAYOUT_PRESETS.map(preset => {
            const isActive = hasPreset(settings, preset);
            return (
              <CardButton key={preset.id} aria-pressed={isActive} onClick={() => update(preset.settings)}>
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
        <SettingRow title="Channels side">
          <Segmented
            label="Channels side"
            value={channelsSide}
            onChange={side => update({ channelsSide: side })}
            choices={SIDES}
          />
        </SettingRow>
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
        <SettingRow title="Channel list">
          <Segmented
            label="Channel list"
            value={channelDensity}
            onChange={density => update({ channelDensity: density })}
            choices={[
              ['comfortable', 'Comfortable'],
              ['compact', 'Compact'],
            ]}
          />
        </SettingRow>
        <SwitchRow
          title="Show section labels"
          on={showSectionLabels}
          onChange={on => update({ showSectionLabels: on })}
        />
      </section>
      <div>
        <Button onClick={reset}>Reset all to defaults</Button>
      </div>
    </>
  );
}
