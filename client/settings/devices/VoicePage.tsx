/*
 * Shows the voice settings: devices, a microphone test, input sensitivity and noise suppression.
 * The device list and the test come from the caller, while the stored values come from
 * `useSettings`. Changes that affect an open microphone are stored first and then restart the
 * test. While a test session exists, `Meter` reads its level in every frame and compares it with
 * the sensitivity threshold.
 */
import { useEffect, useRef } from 'react';
import { useSettings } from '#core/settings/settings.ts';
import { Button } from '#ui/controls/Button.tsx';
import { Select } from '#ui/controls/lists/Select.tsx';
import { Slider } from '#ui/controls/Slider.tsx';
import { SwitchRow } from '#ui/rows/SettingRow.tsx';
import type { MicTestSession } from '#voice/microphone/micTest.ts';
import { playTestTone } from '#voice/playback/playTestTone.ts';
import styles from './devices.module.css';
import type { useMediaDevices } from './useMediaDevices.ts';
import type { useMicTest } from './useMicTest.ts';

/**
 * The right end of the slider. The heading shows the threshold as a share of it, so 0.1 is shown
 * as 25%.
 */
const MAX_THRESHOLD = 0.4;

/** Also shown if the chosen device isn't connected, because the default is used then. */
const SYSTEM_DEFAULT = 'System default';

/**
 * The empty value stands for the system default. Browsers leave a device's label empty until the
 * user has allowed access, so such devices get the `unnamed` text.
 */
const getDeviceChoices = (devices: readonly MediaDeviceInfo[], kind: MediaDeviceKind, unnamed: string) => [
  { value: '', text: SYSTEM_DEFAULT },
  ...devices
    .filter(device => device.kind === kind)
    .map(({ deviceId, label }) => ({ value: deviceId, text: label || unnamed })),
];

/**
 * Both types are derived from the hooks, so they follow when a hook's result changes.
 */
type VoicePageProps = {
  devices: ReturnType<typeof useMediaDevices>['devices'];
  test: ReturnType<typeof useMicTest>;
};

export function VoicePage({ devices, test }: VoicePageProps) {
  const { inputDeviceId, outputDeviceId, micGateThreshold, noiseSuppression, update } = useSettings();
  // The test button follows `test.session`, which is null while the microphone is still opening.
  // Until then it keeps the text 'Test mic', and the meter isn't rendered.
  return (
    <>
      <section className={styles.devices}>
        <Select
          label="Microphone"
          placeholder={SYSTEM_DEFAULT}
          value={inputDeviceId}
          choices={getDeviceChoices(devices, 'audioinput', 'Microphone')}
          onChange={id => {
            // Stored before the restart, because `restart` isn't told which device was chosen. It
            // does nothing if no test was requested.
            update({ inputDeviceId: id });
            test.restart();
          }}
        />
        <Select
          label="Output device"
          placeholder={SYSTEM_DEFAULT}
          value={outputDeviceId}
          choices={getDeviceChoices(devices, 'audiooutput', 'Speakers')}
          onChange={id => {
            update({ outputDeviceId: id });
            test.restart();
          }}
        />
      </section>
      <section>
        <h3 className="heading">Test your devices</h3>
        <div className="row">
          <Button
            kind={test.session ? 'warm' : undefined}
            aria-pressed={test.session !== null}
            onClick={test.session ? test.stop : test.start}
          >
            {test.session ? 'Stop mic test' : 'Test mic'}
          </Button>
          <Button onClick={playTestTone}>Test output</Button>
        </div>
        {test.session && (
          <div className={styles.test}>
            <Meter session={test.session} threshold={micGateThreshold} />
            <SwitchRow
              title="Hear myself (use headphones to avoid echo)"
              label="Hear myself"
              on={test.hearsSelf}
              onChange={test.setHearsSelf}
            />
            <p className="hint">
              Speak — the bar should cross the line when you talk, and stay below it when you're quiet. Only
              sound past the line is transmitted.
            </p>
          </div>
        )}
      </section>
      <section>
        <h3 className="heading">
          Input sensitivity — {Math.round((micGateThreshold / MAX_THRESHOLD) * 100)}%
        </h3>
        <Slider
          label="Input sensitivity"
          min={0}
          max={MAX_THRESHOLD}
          step={0.01}
          value={micGateThreshold}
          onChange={threshold => update({ micGateThreshold: threshold })}
        />
        <p className="hint">
          Drag right so quiet background noise (typing, breathing, chewing) isn't picked up. Far left turns
          the gate off and transmits everything. Use the mic test above to set the line just above your
          background level.
        </p>
      </section>
      <section>
        <SwitchRow
          title="Noise suppression"
          on={noiseSuppression}
          onChange={on => {
            // A running test opens the microphone again, so that the user hears and sees the
            // effect of the new setting.
            update({ noiseSuppression: on });
            test.restart();
          }}
        />
      </section>
    </>
  );
}

/**
 * Shows how loud the microphone is, and the level from which others hear it. Updated without React, because
 * it changes in every frame.
 */
function Meter({ session, threshold }: { session: MicTestSession; threshold: number }) {
  const bar = useRef<HTMLDivElement>(null);
  // A new session or threshold ends the old loop and starts another, since `draw` keeps the values
  // it was created with.
  useEffect(() => {
    let frame = 0;
    const draw = () => {
      const level = session.level();
      if (bar.current) {
        bar.current.style.setProperty('--level', `${Math.round(level * 100)}%`);
        // A level equal to the threshold counts as open. With a threshold of 0, silence at level 0
        // does too, which fits the hint that far left turns the gate off.
        bar.current.toggleAttribute('data-open', level >= threshold);
      }
      // Keeps the id of the newest request, so the cleanup cancels the one still pending. Without
      // that, the loop would go on after the meter is gone.
      frame = requestAnimationFrame(draw);
    };
    draw();
    return () => cancelAnimationFrame(frame);
  }, [session, threshold]);
  // Uses the scale of the level, not that of the slider. A threshold of 0.1 puts the line at 10%,
  // although the heading says 25%.
  const line = `${Math.min(100, Math.round(threshold * 100))}%`;
  // `--level` and `data-open` are missing here on purpose: React leaves alone what it didn't
  // render, so another render doesn't undo what `draw` has set.
  return (
    <div
      ref={bar}
      className={styles.meter}
      style={{ '--line-at': line }}
      role="img"
      aria-label="Microphone level"
    >
      <i />
    </div>
  );
}
