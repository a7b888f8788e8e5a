import { type ReactNode, useEffect } from 'react';
import type { FriendRequest } from '#contract/people/friends.ts';
import type { PublicUser } from '#contract/people/session.ts';
import { counted } from '#core/format.ts';
import { acceptFriend, declineFriend, friendRequests, friends as kept } from '#core/people/friends.ts';
import { presenceOf, usePresenceSets } from '#core/people/presence.ts';
import { AvatarWithPresence } from '#parts/AvatarWithPresence.tsx';
import { Button } from '#ui/controls/Button.tsx';
import { Segmented } from '#ui/controls/Segmented.tsx';
import { EmptyHint } from '#ui/notices/EmptyHint.tsx';
import { OutcomeLine } from '#ui/notices/OutcomeLine.tsx';
import { Skeleton } from '#ui/notices/Skeleton.tsx';
import { LongList } from '#ui/rows/LongList.tsx';
import { HomeTrouble } from '../HomeTrouble.tsx';
import { AddFriend } from './AddFriend.tsx';
import { FriendRow } from './FriendRow.tsx';
import { runFriendAction, useFriendActions } from './friendActions.ts';
import styles from './friends.module.css';
import { type FriendFilter, useFriendFilter } from './friendsPage.ts';

/** All friends, the people who want to become one, and a way to ask somebody. */
export default function FriendsPage() {
  const { data, error: failure } = kept.store();
  const isKnown = data !== undefined;
  const friends = data ?? [];
  const { data: pending = [] } = friendRequests.store();
  const presence = usePresenceSets();
  const { filter } = useFriendFilter();
  const error = useFriendActions(state => state.error);
  useEffect(() => () => useFriendActions.setState({ error: null }), []);

  const online = friends.filter(({ id }) => presence.online.has(id));
  const offline = friends.filter(({ id }) => !presence.online.has(id));
  const incoming = pending.filter(({ direction }) => direction === 'incoming');
  const outgoing = pending.filter(({ direction }) => direction === 'outgoing');
  const list = (listed: readonly PublicUser[]) => (
    <LongList
      items={listed}
      textOf={({ displayName }) => displayName}
      row={friend => <FriendRow key={friend.id} friend={friend} status={presenceOf(friend.id, presence)} />}
    />
  );
  return (
    <>
      <header className={styles.head}>
        <div className="grow">
          <h1 className="heading">Friends</h1>
          <p>{isKnown && `${counted(friends.length, 'friend')} · ${online.length} online`}</p>
        </div>
        <Filter
          friends={friends.length}
          online={online.length}
          incoming={incoming.length}
          outgoing={outgoing.length}
        />
      </header>
      <div className={`scroll ${styles.list}`}>
        <AddFriend />
        {error && <OutcomeLine isError text={error} />}
        {incoming.map(({ user }) => (
          <IncomingRequest key={user.id} user={user} />
        ))}
        {!isKnown && (failure ? <HomeTrouble className={styles.trouble} /> : <Skeleton rows={6} />)}
        {filter === 'pending' && isKnown && <Outgoing requests={outgoing} hasOthers={incoming.length > 0} />}
        {filter === 'all' && isKnown && friends.length === 0 && (
          <div className={styles.none}>
            <EmptyHint emoji="🫶" text="No friends yet. Add someone by their username above." />
          </div>
        )}
        {filter !== 'pending' && isKnown && (filter === 'online' || friends.length > 0) && (
          <Group title={`Online · ${online.length}`}>
            {online.length === 0 && <p className={styles.note}>No friends online right now.</p>}
            {list(online)}
          </Group>
        )}
        {filter === 'all' && offline.length > 0 && (
          <Group title={`Offline · ${offline.length}`}>{list(offline)}</Group>
        )}
      </div>
    </>
  );
}

const Group = ({ title, children }: { title: string; children: ReactNode }) => (
  <section>
    <h2 className="section-label">{title}</h2>
    {children}
  </section>
);

const short = (count: number) => (count > 99 ? '99+' : count);

type FilterProps = {
  friends: number;
  online: number;
  incoming: number;
  outgoing: number;
};

function Filter({ friends, online, incoming, outgoing }: FilterProps) {
  const { filter } = useFriendFilter();
  const choice = (value: FriendFilter, text: string, count: ReactNode, name: string) =>
    [
      value,
      <>
        {text} {count}
      </>,
      `${text}, ${name}`,
    ] as const;
  return (
    <Segmented
      label="Friends shown"
      className={styles.filter}
      value={filter}
      onChange={chosen => useFriendFilter.setState({ filter: chosen, isChosen: true })}
      choices={[
        choice('all', 'All', <small>{short(friends)}</small>, `${friends}`),
        choice('online', 'Online', <small>{short(online)}</small>, `${online}`),
        choice(
          'pending',
          'Pending',
          incoming > 0 ? <span className="count">{short(incoming)}</span> : <small>{short(outgoing)}</small>,
          `${incoming} incoming, ${outgoing} outgoing`,
        ),
      ]}
    />
  );
}

type AnswerProps = {
  readonly kind?: 'primary' | 'quiet';
  readonly userId: string;
  readonly text: string;
  action(userId: string): Promise<void>;
};

/** A button that answers a friend request. */
function Answer({ kind, userId, text, action }: AnswerProps) {
  const running = useFriendActions();
  const isRunning = running.userId === userId && running.action === action;
  return (
    <Button
      kind={kind}
      disabled={running.userId !== null && !isRunning}
      busy={isRunning && text}
      onClick={() => runFriendAction(userId, 'request', action)}
    >
      {text}
    </Button>
  );
}

function IncomingRequest({ user }: { user: PublicUser }) {
  return (
    <section className={`lit-card ${styles.request}`}>
      <AvatarWithPresence person={user} size={40} />
      <span className="grow">
        <b className="truncate">
          <bdi>{user.displayName}</bdi> wants to be friends
        </b>
        <small>Incoming request</small>
      </span>
      <span className={styles.answers}>
        <Answer kind="quiet" userId={user.id} text="Decline" action={declineFriend} />
        <Answer kind="primary" userId={user.id} text="Accept" action={acceptFriend} />
      </span>
    </section>
  );
}

type OutgoingProps = {
  requests: readonly FriendRequest[];
  hasOthers: boolean;
};

/** Whom the user has asked. */
function Outgoing({ requests, hasOthers }: OutgoingProps) {
  if (requests.length === 0) return hasOthers ? null : <p className={styles.note}>No pending requests.</p>;
  return (
    <Group title={`Outgoing · ${requests.length}`}>
      <ul>
        {requests.map(({ user }) => (
          <li key={user.id} className={styles.friend}>
            <AvatarWithPresence person={user} size={40} />
            <span className="grow">
              <b className="truncate">{user.displayName}</b>
              <small>Outgoing request</small>
            </span>
            <Answer userId={user.id} text="Cancel" action={declineFriend} />
          </li>
        ))}
      </ul>
    </Group>
  );
}
