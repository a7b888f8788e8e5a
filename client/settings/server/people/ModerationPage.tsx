import { useEffect, useMemo, useState } from 'react';
import type { ModerationEntry, ServerBan } from '#contract/places/roles.ts';
import type { ServerMember } from '#contract/places/servers.ts';
import { latestOnly } from '#core/async.ts';
import { hearHub } from '#core/hub/hearHub.ts';
import { api } from '#core/requests/api.ts';
import { reloadLists, useServerList } from '#core/servers/serverLists.ts';
import { useAuth } from '#core/session/auth.ts';
import { Button } from '#ui/controls/Button.tsx';
import { Select } from '#ui/controls/lists/Select.tsx';
import { InPlace } from '../InPlace.tsx';
import { entryText, SLOWMODE_OPTIONS, serverErrorText, TIMEOUT_OPTIONS } from './moderation.ts';
import { PersonRow } from './PersonRow.tsx';
import styles from './people.module.css';

const asChoices = (options: readonly (readonly [text: string, amount: number])[]) =>
  options.map(([text, amount]) => ({ value: `${amount}`, text }));

const SLOWMODE_CHOICES = asChoices(SLOWMODE_OPTIONS);
const TIMEOUT_CHOICES = asChoices(TIMEOUT_OPTIONS);

/** Keeps a server calm, and shows what was done for that. */
export function ModerationPage({ serverId }: { serverId: string }) {
  const channels = useServerList(serverId, 'channels') ?? [];
  const members = useServerList(serverId, 'members') ?? [];
  const ownId = useAuth(({ user }) => user?.id);
  const { bans, log, reload } = useModerationLists(serverId);
  const [error, setError] = useState<string | null>(null);
  const [banning, setBanning] = useState<string | null>(null);

  const act = async (request: Promise<unknown>) => {
    setError(null);
    await request.catch(failure => setError(serverErrorText(failure)));
    await Promise.all([reload(), reloadLists(serverId, 'channels', 'members')]);
  };
  const ban = (userId: string) => {
    setBanning(null);
    void act(api.banMember(serverId, userId));
  };
  return (
    <>
      {error && (
        <p className="hint error" role="alert">
          {error}
        </p>
      )}
      <section>
        <h3 className="heading">Slowmode</h3>
        <p className="hint">Members wait this long between messages in a channel. Moderators are exempt.</p>
        <ul className={styles.people}>
          {channels
            .filter(({ type }) => type === 'Text')
            .map(({ id, name, slowmodeSeconds = 0 }) => (
              <li key={id} className={styles.person}>
                <b className="grow truncate">#{name}</b>
                <Select
                  size="small"
                  className={styles.choice}
                  aria-label={`Slowmode for ${name}`}
                  value={`${slowmodeSeconds}`}
                  choices={SLOWMODE_CHOICES}
                  onChange={seconds => act(api.setSlowmode(serverId, id, Number(seconds)))}
                />
              </li>
            ))}
        </ul>
      </section>
      <section>
        <h3 className="heading">Members</h3>
        <p className="hint">
          A timeout stops someone posting for a while. A ban removes them and blocks them from rejoining.
        </p>
        <ul className={styles.people}>
          {members
            .filter(({ id, isOwner }) => id !== ownId && !isOwner)
            .map(member => (
              <PersonRow key={member.id} person={member}>
                <MemberControls
                  member={member}
                  isAsking={banning === member.id}
                  onAsk={isAsking => setBanning(isAsking ? member.id : null)}
                  onTimeout={minutes => act(api.timeoutMember(serverId, member.id, minutes))}
                  onBan={() => ban(member.id)}
                />
              </PersonRow>
            ))}
        </ul>
      </section>
      <section>
        <h3 className="heading">Banned</h3>
        {bans.length === 0 && <p className="hint">Nobody is banned.</p>}
        <ul className={styles.people}>
          {bans.map(({ userId, name, reason }) => (
            <li key={userId} className={styles.person}>
              <span className="grow">
                <b className="truncate">{name}</b>
                {reason && <small>{reason}</small>}
              </span>
              <Button
                size="small"
                aria-label={`Unban ${name}`}
                onClick={() => act(api.unbanMember(serverId, userId))}
              >
                Unban
              </Button>
            </li>
          ))}
        </ul>
      </section>
      <section>
        <h3 className="heading">Audit log</h3>
        {log?.length === 0 && (
          <p className="hint">Nothing here yet, or you need the View Audit Log permission.</p>
        )}
        {log ? (
          <ul className={styles.log}>
            {log.map(entry => (
              <li key={entry.id}>
                <b>{entry.actor}</b> {entryText(entry)}
              </li>
            ))}
          </ul>
        ) : (
          <p className="hint" role="status">
            Loading…
          </p>
        )}
      </section>
    </>
  );
}

type MemberControlsProps = {
  member: ServerMember;
  /** Whether their ban waits for a second press. */
  isAsking: boolean;
  onAsk(isAsking: boolean): void;
  onTimeout(minutes: number): void;
  onBan(): void;
};

const MemberControls = ({ member, isAsking, onAsk, onTimeout, onBan }: MemberControlsProps) => (
  <InPlace
    className={styles.controls}
    isAsking={isAsking}
    onCancel={() => onAsk(false)}
    question={
      <>
        <Button data-cancel size="small" kind="quiet" onClick={() => onAsk(false)}>
          Cancel
        </Button>
        <Button size="small" kind="danger" onClick={onBan}>
          Ban {member.displayName}
        </Button>
      </>
    }
  >
    <Select
      size="small"
      className={styles.choice}
      aria-label={`Timeout ${member.displayName}`}
      placeholder="Timeout…"
      value={undefined}
      choices={TIMEOUT_CHOICES}
      onChange={minutes => onTimeout(Number(minutes))}
    />
    <Button size="small" aria-label={`Ban ${member.displayName}`} onClick={() => onAsk(true)}>
      Ban
    </Button>
  </InPlace>
);

type Lists = { readonly bans: readonly ServerBan[]; readonly log: readonly ModerationEntry[] | null };

/** Who is banned and what moderators did, also while another one is at it. What cannot be loaded reads as empty. */
function useModerationLists(serverId: string) {
  const [lists, setLists] = useState<Lists>({ bans: [], log: null });
  const reload = useMemo(() => {
    const begin = latestOnly();
    return async () => {
      const isLatest = begin();
      const show = (loaded: Partial<Lists>) => {
        if (isLatest()) setLists(before => ({ ...before, ...loaded }));
      };
      await Promise.all([
        api
          .bans(serverId)
          .catch(() => [])
          .then(bans => show({ bans })),
        api
          .auditLog(serverId)
          .catch(() => [])
          .then(log => show({ log })),
      ]);
    };
  }, [serverId]);
  useEffect(() => {
    void reload();
    return hearHub({ ChannelsChanged: reload, RolesChanged: reload, MembersChanged: reload });
  }, [reload]);
  return { ...lists, reload };
}
