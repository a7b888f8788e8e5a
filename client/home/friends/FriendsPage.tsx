/*
 * Builds the friends page from two lists that load separately, friends and requests, together with
 * presence and the chosen filter. Each render splits friends into online and offline, and requests
 * into incoming and outgoing; these parts feed both the counts in the filter and the groups below
 * it. Incoming requests show under every filter, outgoing ones only under Pending. Answers go
 * through `runFriendAction`, which runs one change at a time and leaves its error in a store that
 * this page shows.
 */
import { type ReactNode, useEffect } from 'react';
import type { FriendRequest } from '#contract/people/friends.ts';
import type { PublicUser } from '#contract/people/session.ts';
import { acceptFriend, declineFriend, friends as friendList, friendRequests } from '#core/people/friends.ts';
import { presenceOf, usePresenceSets } from '#core/people/presence.ts';
import { formatCount } from '#core/text/format.ts';
import { AvatarWithPresence } from '#parts/AvatarWithPresence.tsx';
import { Button } from '#ui/controls/Button.tsx';
import { Segmented } from '#ui/controls/Segmented.tsx';
import { EmptyHint } from '#ui/notices/EmptyHint.tsx';
import { Loaded } from '#ui/notices/Loaded.tsx';
import { OutcomeLine } from '#ui/notices/OutcomeLine.tsx';
import { Skeleton } from '#ui/notices/Skeleton.tsx';
import { LongList } from '#ui/rows/LongList.tsx';
import { HomeLoadError } from '../HomeLoadError.tsx';
import { AddFriend } from './AddFriend.tsx';
import { FriendRow } from './FriendRow.tsx';
import { runFriendAction, useFriendActions } from './friendActions.ts';
import styles from './friends.module.css';
import { type FriendFilter, useFriendFilter } from './friendsPage.ts';

export default function FriendsPage() {
  const { data, error: failure } = friendList.store();
  // Undefined means that the list isn't loaded, while an empty array is a loaded list without
  // friends. The default on the next line hides that difference, so the page checks `isKnown`
  // before it says that there are no friends.
  const isKnown = data !== undefined;
  const friends = data ?? [];
  const requests = friendRequests.store();
  const { data: pending = [] } = requests;
  const presence = usePresenceSets();
  const { filter } = useFriendFilter();
  const error = useFriendActions(state => state.error);
  // While `isPageOpen` is set, `runFriendAction` leaves failures to this page instead of showing a
  // toast. Leaving clears the error too, so that the next visit doesn't start with an old one.
  useEffect(() => {
    useFriendActions.setState({ isPageOpen: true });
    return () => useFriendActions.setState({ isPageOpen: false, error: null });
  }, []);

  // Both filters ask the same set, so each friend lands in exactly one of the two groups.
  const online = friends.filter(({ id }) => presence.online.has(id));
  const offline = friends.filter(({ id }) => !presence.online.has(id));
  const incoming = pending.filter(({ direction }) => direction === 'incoming');
  const outgoing = pending.filter(({ direction }) => direction === 'outgoing');
  // The rows get their status from the same presence snapshot that sorted the friends into groups.
  const list = (listed: readonly PublicUser[]) => (
    <LongList
      items={listed}
      getText={({ displayName }) => displayName}
      row={friend => <FriendRow key={friend.id} friend={friend} status={presenceOf(friend.id, presence)} />}
    />
  );
  // Without friends, All shows the empty hint in place of the Online group, whereas Online keeps
  // its group with a note. Under Pending, the note about no requests also needs `incoming` to be
  // empty, since those cards already stand above it. `requests.data && outgoing` keeps requests
  // that aren't loaded apart from an empty list.
  return (
    <>
      <header className={styles.head}>
        <div className="grow">
          <h1 className="heading">Friends</h1>
          <p>{isKnown && `${formatCount(friends.length, 'friend')} · ${online.length} online`}</p>
        </div>
        <Filter
          friends={data && friends.length}
          online={data && online.length}
          pending={requests.data && { incoming: incoming.length, outgoing: outgoing.length }}
        />
      </header>
      <div className={`scroll ${styles.list}`}>
        <AddFriend />
        {error && <OutcomeLine isError text={error} />}
        {incoming.map(({ user }) => (
          <IncomingRequest key={user.id} user={user} />
        ))}
        {!isKnown && (failure ? <HomeLoadError className={styles.trouble} /> : <Skeleton rows={6} />)}
        {filter === 'pending' && isKnown && (
          <Loaded
            from={{ ...requests, data: requests.data && outgoing, reload: friendRequests.reload }}
            loading={<Skeleton rows={2} />}
            empty={incoming.length === 0 && <p className={styles.note}>No pending requests.</p>}
          >
            {sentRequests => <Outgoing requests={sentRequests} />}
          </Loaded>
        )}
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

/**
 * 99 is still shown in full, and 100 becomes "99+".
 */
const formatShortCount = (count: number) => (count > 99 ? '99+' : count);

/** Each number is undefined until it is loaded, which isn't the same as 0. */
type FilterProps = {
  friends: number | undefined;
  online: number | undefined;
  pending: { readonly incoming: number; readonly outgoing: number } | undefined;
};

function Filter({ friends, online, pending }: FilterProps) {
  const { filter } = useFriendFilter();
  // Builds the value, the visible label and a plain text for one choice. For 120 friends the label
  // shows "99+" while the text keeps "All, 120". An unknown count is a dash in the label and is
  // left out of the text.
  const choice = (value: FriendFilter, text: string, count: number | undefined, name = `${count}`) =>
    [
      value,
      <>
        {text} <small>{count === undefined ? '–' : formatShortCount(count)}</small>
      </>,
      count === undefined ? text : `${text}, ${name}`,
    ] as const;
  // `incoming` falls back to 0, so requests that aren't loaded take the plain choice below.
  // `outgoing` stays undefined on purpose, which makes that choice show a dash and not 0.
  const { incoming = 0, outgoing } = pending ?? {};
  // With unloaded requests this text would contain "undefined", but `choice` doesn't use the name
  // when the count is undefined.
  const requests = `${incoming} incoming, ${outgoing} outgoing`;
  // Incoming requests take over the Pending label: with 2 incoming and 5 outgoing it counts 2, and
  // the plain text names both numbers.
  return (
    <Segmented
      label="Filter friends"
      className={styles.filter}
      value={filter}
      onChange={chosen => useFriendFilter.setState({ filter: chosen })}
      choices={[
        choice('all', 'All', friends),
        choice('online', 'Online', online),
        incoming > 0
          ? [
              'pending',
              <>
                Pending <span className="count">{formatShortCount(incoming)}</span>
              </>,
              `Pending, ${requests}`,
            ]
          : choice('pending', 'Pending', outgoing, requests),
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

function AnswerButton({ kind, userId, text, action }: AnswerProps) {
  const running = useFriendActions();
  // Person and function are both compared, so that only the clicked one of Decline and Accept
  // looks busy. This needs the same function in each render, as the imported ones are; an inline
  // arrow function would stop matching when the parent renders again.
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

/**
 * `bdi` isolates the writing direction of the name, so a right-to-left name doesn't disturb the
 * order of the words after it.
 */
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
        <AnswerButton kind="quiet" userId={user.id} text="Decline" action={declineFriend} />
        <AnswerButton kind="primary" userId={user.id} text="Accept" action={acceptFriend} />
      </span>
    </section>
  );
}

/**
 * Cancelling uses `declineFriend` as well: withdrawing one's own request and declining someone
 * else's are the same call with the other person's ID.
 */
const Outgoing = ({ requests }: { readonly requests: readonly FriendRequest[] }) => (
  <Group title={`Outgoing · ${requests.length}`}>
    <ul>
      {requests.map(({ user }) => (
        <li key={user.id} className={styles.friend}>
          <AvatarWithPresence person={user} size={40} />
          <span className="grow">
            <b className="truncate">{user.displayName}</b>
            <small>Outgoing request</small>
          </span>
          <AnswerButton userId={user.id} text="Cancel" action={declineFriend} />
        </li>
      ))}
    </ul>
  </Group>
);
