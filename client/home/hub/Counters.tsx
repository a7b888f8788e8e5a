import type { FriendNow } from '#contract/people/profiles.ts';
import type { DenStats } from '#contract/places/dens.ts';
import { nowLineText } from '#core/people/profileExtras.ts';
import { useServers } from '#core/servers/servers.ts';
import { MoodEmoji } from '#parts/profile/MoodEmoji.tsx';
import { LiveDot } from '#ui/marks/LiveSigns.tsx';
import type { LiveRoom } from '../liveRooms.ts';
import { AnimatedCounter } from './AnimatedCounter.tsx';
import styles from './counters.module.css';

interface CountersProps {
  onlineFriends: number;
  rooms: readonly LiveRoom[];
  stats: DenStats | null;
  /** What the user says of themselves. */
  ownNow: FriendNow | undefined;
}

/** The evening in figures. */
export function Counters({ onlineFriends, rooms, stats, ownNow }: CountersProps) {
  const servers = useServers(state => state.servers.length);
  const people = rooms.reduce((sum, { userIds }) => sum + userIds.length, 0);
  return (
    <div className={styles.counters}>
      <span>
        <LiveDot />
        <AnimatedCounter value={onlineFriends} /> friends online
      </span>
      <span>
        <AnimatedCounter value={people} /> people in {rooms.length === 1 ? '1 room' : `${rooms.length} rooms`}
      </span>
      <span>
        <AnimatedCounter value={servers} /> servers
      </span>
      {stats && (
        <span title="Likes and visits to My Room" data-testid="hub-room-stats">
          ❤️ <b>{stats.likes}</b> · 👣 <b>{stats.visits}</b> in My Room
        </span>
      )}
      {ownNow && (ownNow.mood || ownNow.nowText) && (
        <span data-testid="hub-my-now">
          <MoodEmoji mood={ownNow.mood} size={15} />
          {nowLineText(ownNow.nowType, ownNow.nowText) ?? 'Mood set'}
        </span>
      )}
    </div>
  );
}
