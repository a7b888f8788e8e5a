/*
 * Draws the list for one tab of the radar. `RadarSection` picks the view and hands on the data;
 * Friends and Activity share one component and differ in their people and empty text. Each view
 * deals with its empty state first and then draws one row per entry. Where live data is missing
 * because the connection is down, the empty text says so and doesn't claim that there is nothing.
 */
import { AudioLines } from 'lucide-react';
import type { ReactNode } from 'react';
import { formatCount } from '#core/text/format.ts';
import { getAvatarProps } from '#parts/avatarProps.ts';
import { joinClasses } from '#ui/joinClasses.ts';
import { Avatar } from '#ui/people/Avatar.tsx';
import styles from './dashboard.module.css';
import type { RadarPerson } from './radar.ts';
import type { RadarData } from './useRadarData.ts';

/**
 * These values are also the button texts and the keys of the dashboard's tab table, so renaming
 * one changes what people see.
 */
export type RadarTab = 'Friends' | 'Activity' | 'Messages' | 'Live rooms';

/**
 * Counts conversations, not single messages: each row shows just the last message of one
 * conversation.
 */
const MAX_MESSAGES = 8;

const Nothing = ({ children }: { children: ReactNode }) => <p className={styles.nothing}>{children}</p>;
/**
 * Used by `People` and `Rooms` in place of their normal empty text while disconnected, when an
 * empty list says nothing about who is there.
 */
const NO_STATUS = 'Waiting for live status...';

export function RadarSection({ tab, data }: { tab: RadarTab; data: RadarData }) {
  // Needs no default, as the cases cover every `RadarTab`.
  switch (tab) {
    case 'Friends':
      return (
        <People
          data={data}
          people={data.people}
          nobody="No friends online right now. Settle in and check back soon."
        />
      );
    // Keeps the friends whose activity is set. If one of three online friends is playing
    // something, this tab has one row and Friends has three.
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
  /**
   * Asks for no more than the connection state, since the people come separately and may be
   * filtered.
   */
  readonly data: Pick<RadarData, 'connected'>;
  readonly people: readonly RadarPerson[];
  readonly nobody: string;
};

/**
 * A status without an entry gets the plain dot, with no extra class.
 */
const DOTS: Readonly<Partial<Record<RadarPerson['status'], string>>> = {
  Away: styles.away,
  'Do not disturb': styles.dnd,
};

function People({ data, people, nobody }: PeopleProps) {
  if (people.length === 0) return <Nothing>{data.connected ? nobody : NO_STATUS}</Nothing>;
  // The line under the name takes the first text that isn't empty: activity, then custom status,
  // then a fixed phrase. `||` is needed for this, as `??` would accept an empty string and leave
  // the line blank.
  return (
    <ul>
      {people.map(person => (
        <li key={person.id}>
          <Avatar {...getAvatarProps(person)} size={40} />
          <p>
            <b className="heading truncate">{person.displayName}</b>
            <span className="truncate">{person.activity || person.customStatus || 'Just hanging out'}</span>
          </p>
          <small>
            <i className={joinClasses(styles.dot, DOTS[person.status])} />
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
  // Takes the first eight in the order in which they arrive. Nothing is sorted here, so the data
  // has to come with the latest conversations first.
  return (
    <ul>
      {conversations.slice(0, MAX_MESSAGES).map(({ id, user, lastMessage, lastAt }) => {
        // A conversation without an entry has nothing unread, and a count of 0 draws no badge.
        const count = unread[id] ?? 0;
        return (
          <li key={id}>
            <Avatar {...getAvatarProps(user)} size={40} />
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
  // Checked before the empty list, which would otherwise be reported as "no rooms" while they are
  // still loading.
  if (loading)
    return (
      <p className={styles.nothing} role="status">
        Loading rooms...
      </p>
    );
  // After an error, an empty list gets no text here, because the dashboard already shows the
  // failure above the section. Rooms that are in the data stay listed even while disconnected.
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
            {formatCount(userIds.length, 'person', 'people')} hanging out
          </small>
        </li>
      ))}
    </ul>
  );
}
