/*
 * Lets the user turn activity sharing on or off and choose its audience, which is made up of
 * friends and single servers. Each switch builds a complete new `ActivitySharing` value from the
 * current one and passes it to `save`. Nothing is kept in local state, so the switches show what
 * the store holds. The servers come from a separate store, which may not be loaded yet and has its
 * own hint for that case.
 */
import type { ActivitySharing } from '#contract/people/activity.ts';
import { useActivitySharing } from '#core/people/activity/activitySharing.ts';
import { useServers } from '#core/servers/servers.ts';
import { Switch } from '#ui/controls/Switch.tsx';
import { Failure } from '#ui/notices/Failure.tsx';
import { SettingRow, SwitchRow } from '#ui/rows/SettingRow.tsx';
import styles from './activity.module.css';

export function ActivitySharingControls() {
  const { sharing, ready, busy, error, save, retry } = useActivitySharing();
  const servers = useServers(state => state.servers);
  const isListed = useServers(state => state.loaded);
  const { enabled, friends, serverIds } = sharing;
  // Locks the switches while the store isn't ready or is busy. `change` starts from the `sharing`
  // of the current render, so a second change made too early could overwrite the first.
  const disabled = !ready || busy;
  const change = (changed: Partial<ActivitySharing>) => save({ ...sharing, ...changed });
  const shareIn = (serverId: string, on: boolean) => {
    // Taking the id out first prevents duplicates: with `a` and `b` selected, turning `b` on still
    // gives `a` and `b`, and turning it off gives `a`.
    const others = serverIds.filter(id => id !== serverId);
    return change({ serverIds: on ? [...others, serverId] : others });
  };
  return (
    <div className={styles.sharing}>
      <SwitchRow
        title="Share my activity"
        hint="Share detected games and supported apps, including Spotify, and titles or episodes you mark watched. Activity does not include collection details, ratings or notes. Your presence status stays unchanged. Detection stays local when sharing is off."
        on={enabled}
        disabled={disabled}
        onChange={on => change({ enabled: on })}
      />
      {error && <Failure text={error} onRetry={retry} />}
      {!ready && !error && <p>Loading sharing preferences…</p>}
      <h3 className="heading">Share in</h3>
      <p>
        Your activity is visible to friends you allow or people who share a selected server with you, wherever
        they view your profile.
      </p>
      <SettingRow title="Friends">
        <Switch
          label="Share activity with friends"
          on={friends}
          disabled={disabled}
          onChange={on => change({ friends: on })}
        />
      </SettingRow>
      {servers.map(({ id, name }) => (
        <SettingRow key={id} title={name}>
          <Switch
            label={`Share activity in ${name}`}
            on={serverIds.includes(id)}
            disabled={disabled}
            onChange={on => shareIn(id, on)}
          />
        </SettingRow>
      ))}
      {!isListed && <p>Open your server list to load available servers.</p>}
      {isListed && servers.length === 0 && <p>Join a server to add it to your audience.</p>}
      {!friends && serverIds.length === 0 && <p>No audience selected. Nothing will be shared.</p>}
    </div>
  );
}
