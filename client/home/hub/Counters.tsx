/*
 * Renders a line of totals for friends, rooms and servers, followed by the user's own room
 * statistics and mood when there are any. The totals arrive as undefined until they are loaded,
 * and that passes through to the local counter, which shows a dash instead of a misleading 0. Once
 * a number is known, the counter animates to it from the last one shown.
 */
import { useEffect, useRef, useState } from 'react';
import type { FriendNow } from '#contract/people/profiles.ts';
import type { DenStats } from '#contract/places/denStats.ts';
import { nowLineText } from '#core/people/nowText.ts';
import type { LiveRoom } from '#core/servers/liveRooms.ts';
import { useServers } from '#core/servers/servers.ts';
import { isReducedMotion } from '#core/settings/motion.ts';
import { MoodEmoji } from '#parts/profile/MoodEmoji.tsx';
import { LiveDot } from '#ui/marks/LiveSigns.tsx';
import styles from './counters.module.css';

type CountersProps = {
  /** Values are undefined until they are loaded. */
  onlineFriends: number | undefined;
  rooms: readonly LiveRoom[] | undefined;
  stats: DenStats | undefined;
  ownNow: FriendNow | undefined;
};

export function Counters({ onlineFriends, rooms, stats, ownNow }: CountersProps) {
  const servers = useServers(state => (state.loaded ? state.servers.length : undefined));
  // Adds up the people in all rooms, so rooms with 3 and 2 people give 5. Stays undefined while
  // the rooms load.
  const people = rooms?.reduce((sum, { userIds }) => sum + userIds.length, 0);
  return (
    <div className={styles.counters}>
      <span>
        <LiveDot />
        <AnimatedCounter value={onlineFriends} /> {onlineFriends === 1 ? 'friend' : 'friends'} online
      </span>
      <span>
        <AnimatedCounter value={people} /> {people === 1 ? 'person' : 'people'} in{' '}
        {rooms?.length === 1 ? '1 room' : `${rooms?.length ?? ''} rooms`}
      </span>
      <span>
        <AnimatedCounter value={servers} /> {servers === 1 ? 'server' : 'servers'}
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

const COUNT_MS = 700;

/** A number that animates to its new value, or a dash if there is none. */
function AnimatedCounter({ value }: { value: number | undefined }) {
  const [shown, setShown] = useState(0);
  const latest = useRef(0);
  const box = useRef<HTMLElement>(null);
  useEffect(() => {
    // Leaves `latest` as it is, so a value that comes back later counts on from the last number
    // shown.
    if (value === undefined) return;
    const from = latest.current;
    const show = (next: number) => {
      latest.current = next;
      setShown(next);
    };
    if (from === value || isReducedMotion()) return show(value);
    // The first count, which starts at 0, doesn't get the extra pulse.
    if (from !== 0) box.current?.animate([{ scale: 1 }, { scale: 1.25 }, { scale: 1 }], 300);
    const start = performance.now();
    let frame = requestAnimationFrame(function step(now) {
      // A frame's timestamp can lie slightly before `start`, so negative progress is cut to 0.
      const done = Math.min(1, Math.max(0, now - start) / COUNT_MS);
      show(Math.round(from + (value - from) * (1 - (1 - done) ** 3)));
      // Stores each new frame's id, because the cleanup has to cancel the one that is still
      // pending.
      if (done < 1) frame = requestAnimationFrame(step);
    });
    // Runs before the effect starts for another value, so two loops never write to the same
    // counter.
    return () => cancelAnimationFrame(frame);
  }, [value]);
  return (
    <b ref={box} className={styles.number}>
      {value === undefined ? '–' : shown}
    </b>
  );
}
