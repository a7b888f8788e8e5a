/*
 * Shows the switch for hardware acceleration and offers a restart while the saved choice differs
 * from the one the app was launched with. Switching back to the launch value therefore removes the
 * restart notice again.
 */
import type { DesktopBridge } from '#contract/desktop.ts';
import { useLoaded } from '#core/loading/useLoaded.ts';
import { SwitchRow } from '#ui/rows/SettingRow.tsx';
import { restartApp } from '../restartApp.ts';
import { useRestart } from '../useRestart.tsx';
import styles from './performance.module.css';

type Performance = NonNullable<DesktopBridge['performance']>;

/** A change takes effect when the desktop app restarts. */
export function HardwareAccelerationRow({ performance }: { performance: Performance }) {
  // `question` has to be rendered below, since it comes from the same hook that `restart` belongs
  // to.
  const { restart, question } = useRestart(restartApp);
  const { data: choice, replace } = useLoaded('acceleration', { load: performance.get });
  if (!choice) return null;

  const change = async (on: boolean) => {
    // Keeps the value that the desktop app answers with, which needn't be the requested one. If
    // saving fails, the previous choice stays.
    const hardwareAcceleration = await performance
      .setHardwareAcceleration(on)
      .catch(() => choice.hardwareAcceleration);
    // Runs after the answer, so the switch doesn't move before the choice is saved.
    replace({ ...choice, hardwareAcceleration });
  };
  return (
    <>
      <SwitchRow
        title="Hardware acceleration"
        hint="Uses your graphics card for drawing. Turn it off if Quorvel flickers or shows black screens; everything gets slower."
        on={choice.hardwareAcceleration}
        onChange={change}
      />
      {choice.hardwareAcceleration !== choice.hardwareAccelerationAtLaunch && (
        <p className="hint" role="status">
          Takes effect after a restart.{' '}
          <button type="button" className={styles.link} onClick={restart}>
            Restart now
          </button>
        </p>
      )}
      {question}
    </>
  );
}
