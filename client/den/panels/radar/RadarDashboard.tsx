import { AudioLines, X } from 'lucide-react';
import { type ReactNode, useId, useRef, useState } from 'react';
import { faceOf } from '#parts/face.ts';
import { classes } from '#ui/classes.ts';
import { Button } from '#ui/controls/Button.tsx';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { Overlay } from '#ui/layers/Overlay.tsx';
import { useLayer } from '#ui/layers/useLayer.ts';
import { Count } from '#ui/marks/Count.tsx';
import { Avatar } from '#ui/people/Avatar.tsx';
import { RowItem } from '#ui/rows/RowItem.tsx';
import styles from './dashboard.module.css';
import type { RadarPerson } from './radar.ts';
import type { RadarData } from './useRadarData.ts';

const TABS = {
  Friends: { icon: '👥', heading: 'Friends online' },
  Activity: { icon: '⚡', heading: "What everyone's up to" },
  Messages: { icon: '💬', heading: 'Recent messages' },
  'Live rooms': { icon: '🎙', heading: 'Live voice rooms' },
} as const;
type Tab = keyof typeof TABS;
const TAB_NAMES = Object.keys(TABS) as readonly Tab[];

const MESSAGES_SHOWN = 8;

type RadarDashboardProps = { readonly data: RadarData; onClose(): void };

/** The den owner's friends, messages and live rooms, in a window of their own. */
export default function RadarDashboard({ data, onClose }: RadarDashboardProps) {
  const panel = useRef<HTMLDivElement>(null);
  useLayer(panel, { onClose, focusFirst: 'header button' });
  const titleId = useId();
  const [tab, setTab] = useState<Tab>('Friends');
  const { connected, people, error, retry } = data;
  const unread = Object.values(data.unread).reduce((sum, count) => sum + count, 0);
  return (
    <Overlay>
      <div className="modal">
        <div className={`scrim ${styles.backdrop}`} onClick={onClose} aria-hidden="true" />
        <div
          ref={panel}
          className={`float ${styles.dashboard}`}
          role="dialog"
          aria-modal="true"
          aria-labelledby={titleId}
          tabIndex={-1}
        >
          <header>
            <span className={styles.lights} aria-hidden="true" />
            <span className={styles.caption}>◉ Quorvel · Radar</span>
            <span className={styles.address} aria-hidden="true">
              <i />
              <span className="truncate">quorvel.home/my-room/radar</span>
            </span>
            <IconButton label="Close dashboard" data-tip="Close (Esc)" onClick={onClose}>
              <X />
            </IconButton>
          </header>
          <nav aria-label="Dashboard sections">
            <span className="over">MY ROOM / PERSONAL DESKTOP</span>
            <h2 className="heading" id={titleId}>
              Your social radar
            </h2>
            <Sweep people={people} />
            {TAB_NAMES.map(name => (
              <RowItem
                key={name}
                icon={<i aria-hidden="true">{TABS[name].icon}</i>}
                end={
                  (name === 'Messages' && <Count n={unread} />) ||
                  (name === 'Friends' && <Count n={people.length} calm />)
                }
                aria-pressed={name === tab}
                aria-current={name === tab || undefined}
                onClick={() => setTab(name)}
              >
                {name}
              </RowItem>
            ))}
            <p className="hint">A little window into your world. Only visible to you.</p>
          </nav>
          <div className={styles.main}>
            <p className={styles.sums}>
              <Sum of={people.length} what="friends online" />
              <Sum of={error || data.loading ? '--' : data.rooms.length} what="live rooms" />
              <Sum of={unread} what="unread messages" />
            </p>
            {!connected && (
              <p className={styles.state} role="status">
                Reconnecting... Live presence and activities are temporarily unavailable.
              </p>
            )}
            {error && (
              <p className={styles.state} role="alert">
                {error}{' '}
                <Button size="small" onClick={retry}>
                  Retry
                </Button>
              </p>
            )}
            <section
              className="scroll"
              aria-label={tab}
              // biome-ignore lint/a11y/noNoninteractiveTabindex: the arrow keys scroll it
              tabIndex={0}
            >
              <h3 className="heading">{TABS[tab].heading}</h3>
              <Section tab={tab} data={data} />
            </section>
            <footer>Live updates from Home. No need to leave your room.</footer>
          </div>
        </div>
      </div>
    </Overlay>
  );
}

const Sum = ({ of, what }: { of: number | string; what: string }) => (
  <span>
    <b className="heading">{of}</b> {what}
  </span>
);

/** What the den's screen is named after. */
const Sweep = ({ people }: { people: readonly RadarPerson[] }) => (
  <span className={styles.sweep} aria-hidden="true">
    {people.slice(0, 4).map(person => (
      <Avatar key={person.id} {...faceOf(person)} size={22} />
    ))}
  </span>
);

const Nothing = ({ children }: { children: ReactNode }) => <p className={styles.nothing}>{children}</p>;
const NO_STATUS = 'Waiting for live status...';

function Section({ tab, data }: { tab: Tab; data: RadarData }) {
  switch (tab) {
    case 'Friends':
      return (
        <People
          data={data}
          people={data.people}
          nobody="No friends online right now. Settle in and check back soon."
        />
      );
    case 'Activity':
      return (
        <People
          data={data}
          people={data.people.filter(({ activity }) => activity)}
          nobody="Quiet for now. Games, music and room activity will appear here."
        />
      );
    case 'Messages':
      return <Messages data={data} />;
    case 'Live rooms':
      return <Rooms data={data} />;
  }
}

type PeopleProps = {
  readonly data: Pick<RadarData, 'connected'>;
  readonly people: readonly RadarPerson[];
  readonly nobody: string;
};

const DOTS: Readonly<Partial<Record<RadarPerson['status'], string>>> = {
  Away: styles.away,
  'Do not disturb': styles.dnd,
};

function People({ data, people, nobody }: PeopleProps) {
  if (people.length === 0) return <Nothing>{data.connected ? nobody : NO_STATUS}</Nothing>;
  return (
    <ul>
      {people.map(person => (
        <li key={person.id}>
          <Avatar {...faceOf(person)} size={40} />
          <p>
            <b className="heading truncate">{person.displayName}</b>
            <span className="truncate">{person.activity || person.customStatus || 'Just hanging out'}</span>
          </p>
          <small>
            <i className={classes(styles.dot, DOTS[person.status])} />
            {person.status}
          </small>
        </li>
      ))}
    </ul>
  );
}

function Messages({ data: { conversations, unread } }: { data: RadarData }) {
  if (conversations.length === 0)
    return <Nothing>No conversations yet. Your recent messages will show up here.</Nothing>;
  return (
    <ul>
      {conversations.slice(0, MESSAGES_SHOWN).map(({ id, user, lastMessage, lastAt }) => {
        const count = unread[id] ?? 0;
        return (
          <li key={id}>
            <Avatar {...faceOf(user)} size={40} />
            <p>
              <b className="heading truncate">{user.displayName}</b>
              <span className="truncate">{lastMessage || 'No messages yet'}</span>
            </p>
            {lastAt && (
              <small>
                <time dateTime={lastAt}>{new Date(lastAt).toLocaleString()}</time>
              </small>
            )}
            {count > 0 && (
              <span className="count" role="img" aria-label={`${count} unread messages`}>
                {count}
              </span>
            )}
          </li>
        );
      })}
    </ul>
  );
}

function Rooms({ data: { rooms, loading, error, connected } }: { data: RadarData }) {
  if (loading)
    return (
      <p className={styles.nothing} role="status">
        Loading rooms...
      </p>
    );
  if (rooms.length === 0 && !error)
    return <Nothing>{connected ? 'No voice rooms are active right now.' : NO_STATUS}</Nothing>;
  return (
    <ul>
      {rooms.map(({ channel, server, userIds }) => (
        <li key={channel.id}>
          <i className={styles.room} aria-hidden="true">
            <AudioLines />
          </i>
          <p>
            <b className="heading truncate">{channel.name}</b>
            <span className="truncate">{server.name}</span>
          </p>
          <small>
            <i className={styles.dot} />
            {userIds.length} {userIds.length === 1 ? 'person' : 'people'} hanging out
          </small>
        </li>
      ))}
    </ul>
  );
}
