/*
 * Lets the user trade looks for speed, either with a preset or effect by effect. A preset is only
 * a shortcut that writes several settings at once; the page stores no preset name and works out
 * the pressed button from the current settings. The rows below write the same settings, so
 * changing one can move the selection to another preset or to custom. Rows that need the desktop
 * app appear only if its bridge offers the matching part. Startup and hardware acceleration are
 * kept by the desktop app rather than in these settings.
 */
import { getDesktopBridge } from '#core/platform/desktopBridge.ts';
import { useSettings } from '#core/settings/settings.ts';
import { Select } from '#ui/controls/lists/Select.tsx';
import { CardButton } from '#ui/rows/Card.tsx';
import { SettingRow } from '#ui/rows/SettingRow.tsx';
import { PERFORMANCE_PRESETS, performancePresetOf } from '../presets.ts';
import { SettingChoice, SettingSwitch } from '../SettingFields.tsx';
import settingsStyles from '../settings.module.css';
import { HardwareAccelerationRow } from './HardwareAccelerationRow.tsx';
import { MemoryCard } from './MemoryCard.tsx';
import styles from './performance.module.css';
import { StartupRow } from './StartupRow.tsx';

/**
 * Looked up by the ids in `PERFORMANCE_PRESETS`, so a new preset there needs a text here. `custom`
 * has none because it isn't a button, only a note below the buttons.
 */
const PRESET_TEXTS = {
  full: { label: 'Full', description: 'Everything on. For a computer with a graphics card.' },
  balanced: { label: 'Balanced', description: 'The backdrop stays still. Good for laptops.' },
  lite: {
    label: 'Lite',
    description: 'Solid panels, no backdrop, no glows. Lowest graphics and battery use.',
  },
} as const;

/**
 * The select works with strings and the setting is a number, so each row holds both forms. Zero
 * stands for no scanning. A stored number that isn't in this list leaves the select without a
 * value.
 */
const SCANS = [
  { value: '8', seconds: 8, text: 'Every 8 seconds' },
  { value: '30', seconds: 30, text: 'Every 30 seconds' },
  { value: '60', seconds: 60, text: 'Every minute' },
  { value: '0', seconds: 0, text: 'Off' },
] as const;

export function PerformancePage() {
  const settings = useSettings();
  // A preset button passes its effects without the `id`, which isn't a setting. Settings outside
  // the preset, such as animations or room graphics, stay as they are and don't make it custom.
  const { update } = settings;
  // Each part may be missing and is checked on its own. Saving power needs one more check, for
  // `setBackgroundThrottling`, because a bridge can have `performance` without that method.
  const { activity, performance, startup } = getDesktopBridge();
  // Worked out on each render. From Full, turning off only the glow matches no preset and gives
  // `custom`. From Balanced, setting the backdrop to animated gives the same three values as Full,
  // so Full is shown as pressed.
  const preset = performancePresetOf(settings);
  return (
    <>
      <section>
        <h3 className="heading">Visual effects</h3>
        <fieldset className={styles.presets} aria-label="Visual effects preset">
          {PERFORMANCE_PRESETS.map(({ id, ...effects }) => (
            <CardButton
              key={id}
              className={settingsStyles.preset}
              aria-pressed={id === preset}
              onClick={() => update(effects)}
            >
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
        <SettingChoice
          field="fxBackdrop"
          title="Living backdrop"
          hint="The slow colour sky behind the panels. Still keeps the look without moving; Off uses a flat colour. It also rests when Quorvel is out of focus."
          choices={[
            ['animated', 'Animated'],
            ['still', 'Still'],
            ['off', 'Off'],
          ]}
        />
        <SettingSwitch
          field="fxGlass"
          title="Glass panels"
          hint="Lets the backdrop show through the panels. Off makes them solid."
        />
        <SettingSwitch
          field="fxGlow"
          title="Glow effects"
          hint="Coloured glows around the selected place and focused controls."
        />
        <SettingChoice
          field="motion"
          title="Animations"
          hint="Stops looping effects (glows, floating clouds, shimmer) that keep the processor busy. Emoji bursts you send still play."
          choices={[
            ['system', 'Follow my system setting'],
            ['reduce', 'Reduce animations'],
          ]}
        />
        <SettingSwitch
          field="show3dCharacters"
          title="3D characters outside rooms"
          label="Show 3D characters outside rooms"
          hint='The Home and "Hanging out" characters each use your graphics card. Off shows your avatar instead.'
        />
        <SettingChoice
          field="roomQuality"
          title="Room graphics"
          hint="For 3D rooms and lounges. High: smooth edges, sharper picture. Medium: no edge smoothing. Low: lower resolution, no shadows, 24 fps. Applies the next time you enter a room."
          choices={[
            ['high', 'High'],
            ['medium', 'Medium'],
            ['low', 'Low'],
          ]}
        />
        <SettingChoice
          field="gifAutoplay"
          title="GIFs in chat"
          hint="A playing GIF redraws many times a second; a long chat full of them keeps the processor busy."
          choices={[
            ['always', 'Always'],
            ['hover', 'On hover'],
          ]}
        />
        {activity && (
          <SettingRow
            title="Game detection"
            hint="How often Quorvel looks for a running game or Spotify track. Off also hides your activity card."
          >
            <Select
              aria-label="Game detection"
              value={SCANS.find(({ seconds }) => seconds === settings.activityScanSeconds)?.value}
              onChange={chosen => {
                // Goes back from the select's string to the number that is stored: "30" finds the
                // second row, whose `seconds` is 30.
                const scan = SCANS.find(({ value }) => value === chosen);
                // `find` can return undefined, and then the setting stays unchanged. The check is
                // on the row and not on its seconds, because 0 is falsy and "Off" would never be
                // saved.
                if (scan) update({ activityScanSeconds: scan.seconds });
              }}
              choices={SCANS}
            />
          </SettingRow>
        )}
        {performance?.setBackgroundThrottling && (
          <SettingSwitch
            field="backgroundPowerSave"
            title="Save power when minimized"
            hint="Lets Quorvel slow down its timers while the window is hidden. Messages and notifications still arrive right away; it never applies during a call, a voice channel or a room. Turn it off if anything seems late after Quorvel has been minimized for a while."
          />
        )}
        {startup && <StartupRow startup={startup} />}
        {performance && <HardwareAccelerationRow performance={performance} />}
      </section>
      <MemoryCard />
    </>
  );
}
