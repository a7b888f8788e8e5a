import { desktopBridge } from '#core/desktopBridge.ts';
import { useSettings } from '#core/settings/settings.ts';
import { Select } from '#ui/controls/lists/Select.tsx';
import { Segmented } from '#ui/controls/Segmented.tsx';
import { CardButton } from '#ui/rows/Card.tsx';
import { SettingRow, SwitchRow } from '#ui/rows/SettingRow.tsx';
import { PERFORMANCE_PRESETS, performancePresetOf } from '../presets.ts';
import { HardwareAccelerationRow } from './HardwareAccelerationRow.tsx';
import { MemoryCard } from './MemoryCard.tsx';
import styles from './performance.module.css';
import { StartupRow } from './StartupRow.tsx';

const PRESET_TEXTS = {
  full: { label: 'Full', description: 'Everything on. For a computer with a graphics card.' },
  balanced: { label: 'Balanced', description: 'The backdrop stays still. Good for laptops.' },
  lite: {
    label: 'Lite',
    description: 'Solid panels, no backdrop, no glows. Lowest graphics and battery use.',
  },
} as const;

const SCANS = [
  { value: '8', seconds: 8, text: 'Every 8 seconds' },
  { value: '30', seconds: 30, text: 'Every 30 seconds' },
  { value: '60', seconds: 60, text: 'Every minute' },
  { value: '0', seconds: 0, text: 'Off' },
] as const;

/** Looks against speed. What needs the desktop application shows only there. */
export function PerformancePage() {
  const settings = useSettings();
  const { update } = settings;
  const { activity, performance, startup } = desktopBridge();
  const preset = performancePresetOf(settings);
  return (
    <>
      <section>
        <h3 className="h">Visual effects</h3>
        <fieldset className={styles.presets} aria-label="Visual effects preset">
          {PERFORMANCE_PRESETS.map(({ id, ...effects }) => (
            <CardButton key={id} aria-pressed={id === preset} onClick={() => update(effects)}>
              <b>{PRESET_TEXTS[id].label}</b>
              <small>{PRESET_TEXTS[id].description}</small>
            </CardButton>
          ))}
        </fieldset>
        {preset === 'custom' && (
          <p className="hint" role="status">
            Custom: you changed individual effects below.
          </p>
        )}
      </section>
      <section>
        <SettingRow
          title="Living backdrop"
          hint="The slow colour sky behind the panels. Still keeps the look without moving; Off uses a flat colour. It also rests when Quorvel is out of focus."
        >
          <Segmented
            label="Living backdrop"
            value={settings.fxBackdrop}
            onChange={fxBackdrop => update({ fxBackdrop })}
            choices={[
              ['animated', 'Animated'],
              ['still', 'Still'],
              ['off', 'Off'],
            ]}
          />
        </SettingRow>
        <SwitchRow
          title="Glass panels"
          hint="Lets the backdrop show through the panels. Off makes them solid."
          on={settings.fxGlass}
          onChange={fxGlass => update({ fxGlass })}
        />
        <SwitchRow
          title="Glow effects"
          hint="Coloured glows around the selected place and focused controls."
          on={settings.fxGlow}
          onChange={fxGlow => update({ fxGlow })}
        />
        <SettingRow
          title="Animations"
          hint="Stops looping effects (glows, floating clouds, shimmer) that keep the processor busy. Emoji bursts you send still play."
        >
          <Segmented
            label="Animations"
            value={settings.motion}
            onChange={motion => update({ motion })}
            choices={[
              ['system', 'Follow my system setting'],
              ['reduce', 'Reduce animations'],
            ]}
          />
        </SettingRow>
        <SwitchRow
          title="3D characters outside rooms"
          label="Show 3D characters outside rooms"
          hint='The Home and "Hanging out" characters each use your graphics card. Off shows your avatar instead.'
          on={settings.show3dCharacters}
          onChange={show3dCharacters => update({ show3dCharacters })}
        />
        <SettingRow
          title="Room graphics"
          hint="For 3D rooms and lounges. High: smooth edges, sharper picture. Medium: no edge smoothing. Low: lower resolution, no shadows, 24 fps. Applies the next time you enter a room."
        >
          <Segmented
            label="Room graphics"
            value={settings.roomQuality}
            onChange={roomQuality => update({ roomQuality })}
            choices={[
              ['high', 'High'],
              ['medium', 'Medium'],
              ['low', 'Low'],
            ]}
          />
        </SettingRow>
        <SettingRow
          title="GIFs in chat"
          hint="A playing GIF redraws many times a second; a long chat full of them keeps the processor busy."
        >
          <Segmented
            label="GIFs in chat"
            value={settings.gifAutoplay}
            onChange={gifAutoplay => update({ gifAutoplay })}
            choices={[
              ['always', 'Always'],
              ['hover', 'On hover'],
            ]}
          />
        </SettingRow>
        {activity && (
          <SettingRow
            title="Game detection"
            hint="How often Quorvel looks for a running game or Spotify track. Off also hides your activity card."
          >
            <Select
              aria-label="Game detection"
              value={SCANS.find(({ seconds }) => seconds === settings.activityScanSeconds)?.value}
              onChange={chosen => {
                const scan = SCANS.find(({ value }) => value === chosen);
                if (scan) update({ activityScanSeconds: scan.seconds });
              }}
              choices={SCANS}
            />
          </SettingRow>
        )}
        {performance?.setBackgroundThrottling && (
          <SwitchRow
            title="Save power when minimized"
            hint="Lets Quorvel slow down its timers while the window is hidden. Messages and notifications still arrive right away; it never applies during a call, a voice channel or a room. Turn it off if anything seems late after Quorvel has been minimized for a while."
            on={settings.backgroundPowerSave}
            onChange={backgroundPowerSave => update({ backgroundPowerSave })}
          />
        )}
        {startup && <StartupRow startup={startup} />}
        {performance && <HardwareAccelerationRow performance={performance} />}
      </section>
      <MemoryCard />
    </>
  );
}
