import { useSettings } from '#core/settings/settings.ts';
import { ActivitySharingControls } from '#parts/activity/ActivitySharingControls.tsx';
import { GameIcon } from '#parts/games/GameIcon.tsx';
import { Switch } from '#ui/controls/Switch.tsx';
import { SettingRow } from '#ui/rows/SettingRow.tsx';
import styles from './settings.module.css';

/** Lets the user choose who can see what they are doing, and hide games and apps from everyone. */
export function ActivityPage() {
  const isShared = useSettings(state => state.shareActivity);
  return (
    <>
      <ActivitySharingControls />
      {isShared && <KnownActivities />}
    </>
  );
}

function KnownActivities() {
  const { hiddenActivities, knownActivities, toggleHiddenActivity } = useSettings();
  // Hidden games and apps stay in the list, even if they haven't been used for a long time.
  const names = [...new Set([...hiddenActivities, ...knownActivities])].sort((a, b) => a.localeCompare(b));
  return (
    <section>
      <p className="hint">
        Pick which games and apps show in your activity. Anything you launch is listed here — switch one off
        to keep it private.
      </p>
      {names.length === 0 && (
        <p className={styles.none}>Nothing detected yet. Launch a game or app and it'll appear here.</p>
      )}
      {names.map(name => {
        const isHidden = hiddenActivities.includes(name);
        return (
          <SettingRow
            key={name}
            title={
              <span className="row">
                <GameIcon game={name} size={28} localOnly={isHidden} />
                <span className="truncate" title={name}>
                  {name}
                </span>
              </span>
            }
          >
            <Switch label={`Share ${name}`} on={!isHidden} onChange={() => toggleHiddenActivity(name)} />
          </SettingRow>
        );
      })}
    </section>
  );
}
