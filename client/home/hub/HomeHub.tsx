/*
 * Puts the home page together: the hero with its greeting, the counters, the cards and the
 * shortcuts. `Hub` reads the stores and loading hooks once and hands the results down, so the
 * hero, the counters and the cards agree on the same rooms and friends. Values that aren't loaded
 * stay undefined on the way to the parts that can show a placeholder. The lower cards and
 * shortcuts are held back until the rooms and friends above them are there, or until a time limit
 * has passed. `useHeroContext` condenses the same data into the facts that the hero can mention.
 */
import { useMemo } from 'react';
import type { DirectConversation } from '#contract/chat/direct.ts';
import type { Highlights } from '#contract/people/activity.ts';
import type { User } from '#contract/people/session.ts';
import { lazyComponent } from '#core/lazy/lazyComponent.ts';
import { conversations } from '#core/messages/conversations.ts';
import { useSocial } from '#core/messages/social.ts';
import { canVisitDens, visitOwnDen } from '#core/navigation/denVisit.ts';
import { openConversation } from '#core/navigation/goTo.ts';
import { openDialog } from '#core/navigation/screens.ts';
import { friends as friendList, useFriends } from '#core/people/friends.ts';
import { useIsPresenceKnown, usePresence } from '#core/people/presence.ts';
import { type LiveRoom, useLiveRooms } from '#core/servers/liveRooms.ts';
import { useAuth } from '#core/session/auth.ts';
import { getServerTime } from '#core/time/serverTime.ts';
import { useToday } from '#core/time/useClock.ts';
import { useDelayedFlag } from '#core/time/useDelayedFlag.ts';
import { getKnownTheme, ROOM_THEME_LABELS } from '#parts/roomThemes.ts';
import { HomeLoadError } from '../HomeLoadError.tsx';
import type { HeroContext } from '../hero/bubbleLines.ts';
import { HomeHero } from '../hero/HomeHero.tsx';
import { bumpHomeStreak } from '../homeStreak.ts';
import { Counters } from './Counters.tsx';
import { enterVoice } from './enterVoice.ts';
import { FriendsOnline } from './FriendsOnline.tsx';
import styles from './hub.module.css';
import { useDenStats, useFriendsNow, useHighlights, usePeople, useRoomMembers } from './hubData.ts';
import { LiveNow } from './LiveNow.tsx';
import { useMascotAnnouncements } from './useMascotAnnouncements.ts';

/**
 * These parts are only visible after the cards above them have loaded, so their code loads right after the first render.
 */
const LowerCards = lazyComponent(() => import('./LowerCards.tsx'), 'next');
const Shortcuts = lazyComponent(() => import('./Shortcuts.tsx'), 'next');

/**
 * One shared array, so that `rooms` keeps the same identity in each render while the rooms load. A
 * new `[]` each time would look like a change to hooks and memos that compare it.
 */
const NO_ROOMS: readonly LiveRoom[] = [];

/** Maximum time that the lower cards wait for the rooms and friends above them, because these would push the cards down. */
const MAX_WAIT_MS = 2_500;

/** Shows what is happening among friends and in servers, with buttons to join in. */
export function HomeHub() {
  const user = useAuth(state => state.user);
  // The hooks in `Hub` need a user id, so that component is only mounted once there is a user.
  return user && <Hub user={user} />;
}

function Hub({ user }: { user: User }) {
  // Changes at midnight, so that the streak counts the new day, too, if the page stays open.
  const today = useToday();
  // Memoised by user and day, so that the frequent renders of this page don't bump the streak each
  // time.
  const streak = useMemo(() => bumpHomeStreak(user.id, new Date(today)), [user.id, today]);
  const liveRooms = useLiveRooms();
  // For code that needs a list. `Counters` and `LiveNow` get `liveRooms` instead, because they
  // tell "not loaded" from "no rooms".
  const rooms = liveRooms ?? NO_ROOMS;
  useRoomMembers(rooms);
  const friends = useFriends();
  const online = usePresence(state => state.online);
  // Keeps the order of the friends list, and its identity too until the friends or the online set
  // change.
  const onlineFriends = useMemo(() => friends.filter(({ id }) => online.has(id)), [friends, online]);
  const areFriendsLoaded = friendList.store(({ data }) => data !== undefined);
  // An online set can't be matched with friends that are still missing, so the count would be a
  // false 0 until both are loaded.
  const isPresenceKnown = useIsPresenceKnown() && areFriendsLoaded;
  const onlineCount = isPresenceKnown ? onlineFriends.length : undefined;
  const isFilling = !liveRooms || !isPresenceKnown;
  const isFillingSlowly = useDelayedFlag(isFilling, MAX_WAIT_MS);
  // True as soon as everything above is loaded. If that takes longer than 2.5 seconds, the lower
  // cards appear anyway, so one slow request can't hide them for good.
  const showsLowerCards = !isFilling || isFillingSlowly;
  const now = useFriendsNow();
  const news = useHighlights();
  const highlights = news.data;
  const stats = useDenStats(user.id);
  const counts = useSocial(state => state.unread);
  // The first conversation in the store's order that has unread messages. The hero's message
  // button opens this one.
  const unread = conversations.store(({ data }) => data?.find(({ id }) => (counts[id] ?? 0) > 0));
  // The first room in the list that the user isn't in. Sizes aren't compared here, so the choice
  // depends on the order of `rooms`.
  const busiest = rooms.find(({ userIds }) => !userIds.includes(user.id));
  const context = useHeroContext({ onlineFriends: onlineCount, busiest, highlights, unread });
  useMascotAnnouncements();

  return (
    <div className={`scroll ${styles.hub}`} data-testid="home-hub">
      <HomeHero
        user={user}
        streak={streak}
        context={context}
        onOpenCharacter={() => openDialog('settings', { page: 'character' })}
        onOpenRoom={canVisitDens() ? visitOwnDen : undefined}
        onJoinRoom={busiest ? () => enterVoice(busiest) : undefined}
        onOpenDm={unread && (() => openConversation(unread.id))}
      />
      <HomeLoadError className={styles.trouble} />
      <Counters
        onlineFriends={onlineCount}
        rooms={liveRooms}
        stats={canVisitDens() ? stats : undefined}
        ownNow={now.get(user.id)}
      />
      <div className={styles.cards}>
        <LiveNow rooms={liveRooms} />
        <FriendsOnline friends={onlineFriends} rooms={rooms} now={now} />
        {showsLowerCards && <LowerCards news={news} stats={stats} streak={streak} />}
      </div>
      {showsLowerCards && <Shortcuts />}
    </div>
  );
}

const DAY_MS = 86_400_000;

type HeroData = {
  readonly onlineFriends: number | undefined;
  readonly busiest: LiveRoom | undefined;
  readonly highlights: Highlights | undefined;
  readonly unread: DirectConversation | undefined;
};

function useHeroContext({ onlineFriends, busiest, highlights, unread }: HeroData): HeroContext {
  const findPerson = usePeople();
  // Hooks can't be skipped, so this lookup also runs without an unread conversation. Its result is
  // only used below if there is one.
  const count = useSocial(state => state.unread[unread?.id ?? ''] ?? 0);
  return useMemo(() => {
    const getName = (id: string) => findPerson(id)?.displayName ?? 'Someone';
    // The first visitor is named, and the count includes them: three visitors give the first one's
    // name and a count of 3.
    const [visitor] = highlights?.visitors ?? [];
    // Only a redecorated room from the last 24 hours counts: one from 23 hours ago can match, one
    // from 25 hours ago can't. The server's time is used, so a wrong clock on the device doesn't
    // shift the limit.
    const decorator = highlights?.items.find(
      ({ kind, at }) => kind === 'room' && getServerTime() - Date.parse(at) < DAY_MS,
    );
    // The spreads leave a key out entirely if there is nothing to tell, while `onlineFriends` is
    // always present and may be undefined.
    return {
      onlineFriends,
      ...(busiest && {
        room: {
          server: busiest.server.name,
          channel: busiest.channel.name,
          theme: ROOM_THEME_LABELS[getKnownTheme(busiest.channel.roomTheme)],
          count: busiest.userIds.length,
        },
      }),
      ...(unread && { dm: { from: unread.user.displayName, count } }),
      ...(visitor && { visitors: { name: getName(visitor), count: highlights?.visitors.length ?? 1 } }),
      ...(decorator && { highlight: { name: getName(decorator.userId) } }),
    };
  }, [onlineFriends, busiest, highlights, unread, count, findPerson]);
}
