/*
 * Shows a regularly refreshed picture of who is online, in voice and in 3D rooms, and how busy the
 * chat is. The tab itself only polls and handles loading, then hands each snapshot to a component
 * that lays it out. Server channels and rooms are listed with their people, while private ones
 * appear as bare counts. Clicking a person passes their id up through the same callback from each
 * list.
 */
import { Box, Flame, Users, Volume2 } from 'lucide-react';
import type { ReactNode } from 'react';
import type { AdminLiveChannel, AdminLiveSnapshot } from '#contract/installation/adminRecords.ts';
import { formatCount } from '#core/text/format.ts';
import { LiveDot } from '#ui/marks/LiveSigns.tsx';
import { AdminEmptyState } from '../../parts/AdminEmptyState.tsx';
import { BarChart } from '../../parts/Charts.tsx';
import { Face, RoomPeople } from '../../parts/Face.tsx';
import { LoadedView } from '../../parts/LoadedView.tsx';
import layout from '../../parts/parts.module.css';
import { Section } from '../../parts/Section.tsx';
import { Stats, StatTile } from '../../parts/StatTile.tsx';
import { TabHead, TabPage } from '../../parts/TabPage.tsx';
import type { AdminCall } from '../../session/adminSession.ts';
import styles from './live.module.css';
import { getLiveSums, useAdminLive } from './useAdminLive.ts';

/**
 * The heading states this interval in words, so change both together. The wait starts when a load
 * has finished, so two loads start slightly more than 5 seconds apart.
 */
const POLL_MS = 5_000;

/**
 * One label for each bar, oldest first: index 0 is '59 min ago', 58 is '1 min ago' and 59 is 'This
 * minute'. The snapshot's minutes must have the same order and length for the labels to fit.
 */
const MINUTE_LABELS = Array.from({ length: 60 }, (_, at) =>
  at === 59 ? 'This minute' : `${59 - at} min ago`,
);

/**
 * The parent decides what opening a user means. This view only reports the id.
 */
type LiveTabProps = { readonly peek: AdminCall; onUser(id: string): void };

/** Shows who is online where, and how many messages are sent, but not their texts. */
export function LiveTab({ peek, onUser }: LiveTabProps) {
  const live = useAdminLive(peek, POLL_MS);
  // The time of the snapshot in the viewer's own locale and time zone. It is undefined before the
  // first load, and the heading then leaves it out.
  const at = live.data && ` · ${new Date(live.data.at).toLocaleTimeString()}`;
  return (
    <TabPage>
      <TabHead
        title={
          <span className={styles.now}>
            <LiveDot />
            Right now
          </span>
        }
        text={`Refreshes every 5 seconds${at ?? ''}. Watching this view does not keep the console unlocked.`}
      />
      <LoadedView from={live}>{snapshot => <Snapshot live={snapshot} onUser={onUser} />}</LoadedView>
    </TabPage>
  );
}

type SnapshotProps = { readonly live: AdminLiveSnapshot; onUser(id: string): void };

/**
 * Keeps no state, so each poll simply redraws it from the new snapshot.
 */
function Snapshot({ live, onUser }: SnapshotProps) {
  // The voice and room lists hold named channels with their people. The private counterparts hold
  // only numbers, which is why they turn up in totals and notes but never as entries.
  const { online, voice, privateVoice, calls, rooms, inMyRooms, minutes } = live;
  // These totals include the private counts. Two channels with 2 and 3 people plus 4 in private
  // voice give 9, though only 5 of them are listed below.
  const { inVoice, inRooms, messages } = getLiveSums(live);
  // The 0 in the busiest-minute maximum matters for an empty list, where Math.max alone would give
  // -Infinity. The online list can be shorter than the online count: with 80 online and 50 listed,
  // the section says '80, showing 50'. The empty text for 3D rooms mentions My Rooms when people
  // are there, so it does not contradict the total above.
  return (
    <>
      <Stats>
        <StatTile
          label="Online"
          value={online.count}
          sub="people with the app open"
          tone={online.count > 0 ? 'ok' : undefined}
        />
        <StatTile label="In voice" value={inVoice} sub={`${voice.length + privateVoice.rooms} channels`} />
        <StatTile
          label="Direct calls"
          value={calls.active}
          sub={`${calls.video} with video · ${calls.ringing} ringing`}
        />
        <StatTile label="In 3D rooms" value={inRooms} sub={`${inMyRooms} in My Rooms`} />
        <StatTile
          label="Messages this hour"
          value={messages}
          sub={`${live.directMessagesLastHour} of them DMs`}
        />
      </Stats>
      <div className="card">
        <BarChart
          tall
          tone="mint"
          title="Messages per minute, last hour"
          labels={MINUTE_LABELS}
          values={minutes}
          axis={['60 min ago', 'Now']}
          total={`${Math.max(0, ...minutes)} at the busiest minute`}
        />
      </div>
      <div className={layout.columns}>
        <div>
          <Section title="Voice channels" sub={`${voice.length} active`}>
            {voice.length === 0 && (
              <AdminEmptyState
                icon={<Volume2 />}
                title="Nobody is in a voice channel"
                hint="Channels light up here as soon as someone joins."
              />
            )}
            <ul className={styles.rooms}>
              {voice.map(channel => (
                <Room key={channel.channelId} icon={<Volume2 />} room={channel} onUser={onUser}>
                  {channel.people.length} here
                  {channel.sharing > 0 && ` · ${channel.sharing} sharing screen`}
                </Room>
              ))}
            </ul>
            {privateVoice.rooms > 0 && (
              <p className={styles.note}>
                Plus {formatCount(privateVoice.people, 'person', 'people')} in My Room voice (
                {formatCount(privateVoice.rooms, 'room')}): private, counted only.
              </p>
            )}
          </Section>
          <Section title="3D rooms" sub={`${rooms.length} open`}>
            {rooms.length === 0 && (
              <AdminEmptyState
                icon={<Box />}
                title="No server rooms open"
                hint={
                  inMyRooms > 0
                    ? `${inMyRooms} in My Rooms (private).`
                    : 'Lounge, game room and campfire visitors show here.'
                }
              />
            )}
            <ul className={styles.rooms}>
              {rooms.map(room => (
                <Room key={room.channelId} icon={<Flame />} room={room} onUser={onUser}>
                  {room.people.length} inside
                </Room>
              ))}
            </ul>
          </Section>
        </div>
        <div>
          <Section
            title="Online now"
            sub={`${online.count}${online.people.length < online.count ? `, showing ${online.people.length}` : ''}`}
          >
            {online.people.length === 0 && <AdminEmptyState icon={<Users />} title="Nobody is online" />}
            <div className={styles.people}>
              {online.people.map(({ id, displayName, userName, avatarUrl }) => (
                <button key={id} type="button" data-tip={`Open @${userName}`} onClick={() => onUser(id)}>
                  <Face name={displayName} url={avatarUrl} />
                  <span className="grow">
                    <b className="truncate">{displayName}</b>
                    <small className="truncate">@{userName}</small>
                  </span>
                </button>
              ))}
            </div>
          </Section>
          <p className="hint">
            Who calls whom and who is in which My Room are never shown: they are private, so the console only
            counts them.
          </p>
        </div>
      </div>
    </>
  );
}

/**
 * Serves both voice channels and 3D rooms.
 */
type RoomProps = {
  readonly icon: ReactNode;
  readonly room: AdminLiveChannel;
  onUser(id: string): void;
  /**
   * The text after the server name. The caller writes it, because the two kinds count different
   * things, such as people sharing their screen.
   */
  readonly children: ReactNode;
};

/**
 * A channel without a server name falls back to the word 'Server'.
 */
const Room = ({ icon, room: { channel, server, people }, onUser, children }: RoomProps) => (
  <li className="lit-card">
    {icon}
    <span className="grow">
      <b className="truncate">{channel}</b>
      <small>
        {server ?? 'Server'} · {children}
      </small>
    </span>
    <RoomPeople people={people} onUser={onUser} />
  </li>
);
