/*
 * Sets slowmode, timeouts and bans for a server, and shows its ban list and audit log. Every
 * change goes through `act`, which queues the request and then reloads the bans, the log and the
 * server's channel and member lists. The page keeps no copy of a changed value, so the controls
 * show it once the lists have reloaded. One error line at the bottom serves all sections. The ban
 * list and log also follow hub events, which covers changes made elsewhere.
 */
import { useMemo, useState } from 'react';
import type { ServerMember } from '#contract/places/servers.ts';
import { type ActionTarget, ALWAYS_RUN, useAction } from '#core/actions/useAction.ts';
import { createQueue } from '#core/async.ts';
import { subscribeHubEvents } from '#core/hub/subscribeHubEvents.ts';
import { useLoaded } from '#core/loading/useLoaded.ts';
import { compareNames } from '#core/people/person.ts';
import { api } from '#core/requests/api.ts';
import { isRefused } from '#core/requests/failure.ts';
import { reloadLists, useServerList } from '#core/servers/serverLists.ts';
import { useAuth } from '#core/session/auth.ts';
import { Button } from '#ui/controls/Button.tsx';
import { Select } from '#ui/controls/lists/Select.tsx';
import { Loaded } from '#ui/notices/Loaded.tsx';
import { Outcome } from '#ui/notices/Outcome.tsx';
import { LongList } from '#ui/rows/LongList.tsx';
import { InPlace } from '../InPlace.tsx';
import { getModerationText, SLOWMODE_OPTIONS, serverErrorText, TIMEOUT_OPTIONS } from './moderation.ts';
import { PeopleList } from './PeopleList.tsx';
import styles from './people.module.css';

/**
 * The choices hold amounts as strings, and the `onChange` handlers turn them back with `Number`.
 * For example, 5 minutes of slowmode is 300, becomes '300' here and is sent as 300.
 */
const toChoices = (options: readonly (readonly [text: string, amount: number])[]) =>
  options.map(([text, amount]) => ({ value: `${amount}`, text }));

/**
 * Built once, outside the component, because the options never depend on a server or member.
 */
const SLOWMODE_CHOICES = toChoices(SLOWMODE_OPTIONS);
const TIMEOUT_CHOICES = toChoices(TIMEOUT_OPTIONS);

/**
 * Shared by the ban list and the audit log, which load independently of each other.
 */
const LOADING = (
  <p className="hint" role="status">
    Loading…
  </p>
);

export function ModerationPage({ serverId }: { serverId: string }) {
  // Until the lists have loaded, the page shows empty sections instead of waiting.
  const channels = useServerList(serverId, 'channels') ?? [];
  const members = useServerList(serverId, 'members') ?? [];
  const ownId = useAuth(({ user }) => user?.id);
  // Leaves out the user and the owner, so neither gets timeout or ban controls. `filter` already
  // makes a new array, so the in-place `sort` doesn't reorder the shared member list.
  const others = useMemo(
    () => members.filter(({ id, isOwner }) => id !== ownId && !isOwner).sort(compareNames),
    [members, ownId],
  );
  const bans = useBans(serverId);
  const log = useLog(serverId);
  // `serverErrorText` words the failures: a response with status 403 becomes a message about
  // missing permission.
  const { error, run } = useAction(serverErrorText);
  // Sends changes in order, so that the last one counts if the user quickly changes something back.
  const [enqueue] = useState(createQueue);
  // ID of the member whose ban waits for confirmation. There is one for the whole page, so asking
  // about another member withdraws the first question.
  const [banning, setBanning] = useState<string | null>(null);

  // Runs one change and then refreshes the page. The queue comes from a `useState` initializer, so
  // it survives renders; a new queue on each render would not keep changes in order. Callers that
  // name no target use ALWAYS_RUN, while Unban passes one for each user.
  const act = async (request: () => Promise<unknown>, changed: ActionTarget = ALWAYS_RUN) => {
    await run({ errorText: 'Something went wrong.', changed }, () => enqueue(request));
    // The result of `run` isn't checked, so the lists reload after a failed change too, which puts
    // a select back to the server's value. Everything is reloaded because one change can touch
    // several lists: a ban affects the members, the bans and the log.
    await Promise.all([bans.reload(), log.reload(), reloadLists(serverId, 'channels', 'members')]);
  };
  // Closes the question before sending. A failure therefore appears in the error line at the
  // bottom of the page, not in the member's row.
  const ban = ({ id }: ServerMember) => {
    setBanning(null);
    void act(() => api.banMember(serverId, id));
  };
  // 0 minutes is the "Clear timeout" choice, so this also ends a timeout.
  const timeOut = ({ id }: ServerMember, minutes: number) =>
    act(() => api.timeoutMember(serverId, id, minutes));
  // A channel without `slowmodeSeconds` gets the value '0', which selects "Off". Ban entries get
  // an `id` copied from `userId` before they go to `LongList`.
  return (
    <>
      <section>
        <h3 className="heading">Slowmode</h3>
        <p className="hint">Members wait this long between messages in a channel. Moderators are exempt.</p>
        <LongList
          className={styles.people}
          items={channels.filter(({ type }) => type === 'Text')}
          getText={({ name }) => `#${name}`}
          row={({ id, name, slowmodeSeconds }) => (
            <li key={id} className={styles.person}>
              <b className="grow truncate">#{name}</b>
              <Select
                size="small"
                className={styles.choice}
                aria-label={`Slowmode for ${name}`}
                value={`${slowmodeSeconds ?? 0}`}
                choices={SLOWMODE_CHOICES}
                onChange={seconds => act(() => api.setSlowmode(serverId, id, Number(seconds)))}
              />
            </li>
          )}
        />
      </section>
      <section>
        <h3 className="heading">Members</h3>
        <p className="hint">
          A timeout stops someone posting for a while. A ban removes them and blocks them from rejoining.
        </p>
        <PeopleList
          people={others}
          controls={member => (
            <MemberControls
              member={member}
              isAsking={banning === member.id}
              onAsk={isAsking => setBanning(isAsking ? member.id : null)}
              onTimeout={minutes => timeOut(member, minutes)}
              onBan={() => ban(member)}
            />
          )}
        />
      </section>
      <section>
        <h3 className="heading">Banned</h3>
        <Loaded from={bans} loading={LOADING} empty={<p className="hint">Nobody is banned.</p>}>
          {people => (
            <LongList
              className={styles.people}
              items={people.map(ban => ({ ...ban, id: ban.userId }))}
              getText={({ name }) => name}
              row={({ userId, name, reason }) => (
                <li key={userId} className={styles.person}>
                  <span className="grow">
                    <b className="truncate">{name}</b>
                    {reason && <small>{reason}</small>}
                  </span>
                  <Button
                    size="small"
                    aria-label={`Unban ${name}`}
                    onClick={() => act(() => api.unbanMember(serverId, userId), `unban ${userId}`)}
                  >
                    Unban
                  </Button>
                </li>
              )}
            />
          )}
        </Loaded>
      </section>
      <section>
        <h3 className="heading">Audit log</h3>
        <Loaded
          from={log}
          loading={LOADING}
          empty={<p className="hint">Nothing here yet, or you need the View Audit Log permission.</p>}
        >
          {entries => (
            <ul className={styles.log}>
              {entries.map(entry => (
                <li key={entry.id}>
                  <b>{entry.actor}</b> {getModerationText(entry)}
                </li>
              ))}
            </ul>
          )}
        </Loaded>
      </section>
      {error && <Outcome isError text={error} />}
    </>
  );
}

type MemberControlsProps = {
  member: ServerMember;
  /** True while the user is asked whether to ban this member. */
  isAsking: boolean;
  /**
   * True opens the question, false closes it.
   */
  onAsk(isAsking: boolean): void;
  /**
   * Called as soon as a duration is chosen, without a question.
   */
  onTimeout(minutes: number): void;
  /**
   * Called from the confirming button, not from the first Ban button.
   */
  onBan(): void;
};

/**
 * The timeout select has no value because choosing a duration is a command. It doesn't show
 * whether the member is timed out at the moment.
 */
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

/**
 * Reloads on any of the three events. Both hooks below use it, so a single event refreshes the ban
 * list and the log.
 */
const follow = (reload: () => void) =>
  subscribeHubEvents({ ChannelsChanged: reload, RolesChanged: reload, MembersChanged: reload });

const useBans = (serverId: string) =>
  useLoaded(serverId, {
    // Unlike the log, this doesn't handle a refusal, so a user who may not read the bans sees the
    // error text.
    load: () => api.bans(serverId),
    getErrorText: () => 'Could not load the ban list.',
    follow,
  });

/** Log of what moderators did. Empty if the user isn't allowed to read it. */
const useLog = (serverId: string) =>
  useLoaded(serverId, {
    load: () =>
      api.auditLog(serverId).catch(failure => {
        // An empty list makes the page show its `empty` text, which mentions the permission that
        // may be needed.
        if (isRefused(failure)) return [];
        // Other failures must stay failures, or a broken connection would look like an empty log.
        throw failure;
      }),
    getErrorText: () => 'Could not load the audit log.',
    follow,
  });
