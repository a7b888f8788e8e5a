/*
 * Lists friends who are online, with what each of them is doing and buttons to join their voice
 * room, visit their den or write to them. The parent passes the friends it has already filtered,
 * the live rooms and a map of current moods, and this card matches them by user id for each row.
 * Music, games and status come from the presence store inside the row. Until both the presence and
 * the friends list are known, a placeholder stands in, so that an unfinished load doesn't look
 * like having nobody online.
 */
import { LampFloor, LogIn, MessageCircle } from 'lucide-react';
import type { FriendNow } from '#contract/people/profiles.ts';
import type { PublicUser } from '#contract/people/session.ts';
import { canVisitDens, useDenVisit } from '#core/navigation/denVisit.ts';
import { openDmWith } from '#core/navigation/goTo.ts';
import { friends as friendList } from '#core/people/friends.ts';
import { nowLineText } from '#core/people/nowText.ts';
import { useIsPresenceKnown, usePresence, usePresenceStatus } from '#core/people/presence.ts';
import type { LiveRoom } from '#core/servers/liveRooms.ts';
import { AvatarWithPresence } from '#parts/AvatarWithPresence.tsx';
import { InMyRoomTag } from '#parts/InMyRoomTag.tsx';
import { MoodEmoji } from '#parts/profile/MoodEmoji.tsx';
import { ProfileHover } from '#parts/profile/ProfileHover.tsx';
import { Button } from '#ui/controls/Button.tsx';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { Equaliser } from '#ui/marks/LiveSigns.tsx';
import { EmptyHint } from '#ui/notices/EmptyHint.tsx';
import { useVoice } from '#voice/stores/voice.ts';
import { addFriend } from '../friends/friendsPage.ts';
import { RowsPlaceholder } from '../HomeLoadError.tsx';
import { enterVoice } from './enterVoice.ts';
import { HubCard } from './HubCard.tsx';
import styles from './rows.module.css';

/**
 * The heading still counts everyone: with 12 friends online it says 12, and the first 9 get a row.
 */
const MAX_SHOWN = 9;

type FriendsOnlineProps = {
  friends: readonly PublicUser[];
  rooms: readonly LiveRoom[];
  /**
   * The keys are user ids. A friend without an entry falls back to other texts in the row.
   */
  now: ReadonlyMap<string, FriendNow>;
};

export function FriendsOnline({ friends, rooms, now }: FriendsOnlineProps) {
  // The full list, including friends who are offline. The empty hint needs it to tell "none are
  // online" from "no friends yet", as `friends` is empty in both cases.
  const all = friendList.store(({ data }) => data);
  const isKnown = useIsPresenceKnown() && all !== undefined;
  return (
    <HubCard title="Friends online" count={isKnown ? friends.length : undefined} width={5}>
      {!isKnown && <RowsPlaceholder rows={3} />}
      {isKnown && friends.length === 0 && (
        <EmptyHint
          emoji="🫶"
          text={
            all?.length ? 'None of your friends are online right now.' : 'Quorvel is better with friends.'
          }
        >
          <Button onClick={addFriend}>Add a friend</Button>
        </EmptyHint>
      )}
      <ul>
        {friends.slice(0, MAX_SHOWN).map(friend => (
          <OnlineFriendItem
            key={friend.id}
            friend={friend}
            room={rooms.find(({ userIds }) => userIds.includes(friend.id))}
            now={now.get(friend.id)}
          />
        ))}
      </ul>
    </HubCard>
  );
}

type OnlineFriendItemProps = {
  friend: PublicUser;
  /**
   * The first live room that includes this friend, or undefined if they are in none.
   */
  room: LiveRoom | undefined;
  now: FriendNow | undefined;
};

function OnlineFriendItem({ friend, room, now }: OnlineFriendItemProps) {
  const { id, displayName } = friend;
  const status = usePresenceStatus(friend);
  const game = usePresence(({ activities }) => activities[id]);
  const track = usePresence(({ spotifyActivities }) => spotifyActivities[id]);
  // Hides the join button if the user is already in the same channel. It has no effect without a
  // room, since the button needs one as well.
  const isWithUser = useVoice(({ channelId }) => channelId === room?.channel.id);

  // The first match wins: music, then a game, then a voice room, then the status. A friend who
  // plays a game in a voice room gets 🎮, but the join button still appears, because it depends on
  // the room alone.
  const badge = () => {
    if (track) return '🎧';
    if (game) return '🎮';
    if (room) return '🔊';
    if (status === 'idle') return '💤';
    return status === 'dnd' ? '⛔' : '✨';
  };
  // Checks music, game and room in the same order as `badge`, so that the text and the emoji
  // describe the same activity. Change both together.
  const doing = () => {
    if (track) {
      // Leaves out a missing title or artist, so that no separator dangles beside a single name.
      return (
        <>
          <Equaliser /> {[track.title, track.artist].filter(Boolean).join(' · ')}
        </>
      );
    }
    if (game) return `🎮 Playing ${game}`;
    if (room) return `🔊 In ${room.channel.name}`;
    // Uses `||`, so an empty text is skipped just like a missing one, and the line ends at
    // "Online" at the latest.
    return (now && nowLineText(now.nowType, now.nowText)) || friend.customStatus || 'Online';
  };
  return (
    <li className={styles.row}>
      <ProfileHover person={friend} aria-label={`View ${displayName}'s profile`} className={styles.face}>
        <AvatarWithPresence person={friend} status={status} size={40} />
        <span className={styles.badge} aria-hidden="true">
          {badge()}
        </span>
      </ProfileHover>
      <span className="grow">
        <span className={styles.name}>
          <b className="truncate">{displayName}</b>
          <MoodEmoji mood={now?.mood ?? null} size={13} />
          <InMyRoomTag userId={id} icon="🏡" />
        </span>
        <small className="truncate">{doing()}</small>
      </span>
      {room && !isWithUser && (
        <IconButton
          label={`Join ${displayName} in ${room.channel.name}`}
          data-tip={`Join ${room.channel.name}`}
          onClick={() => enterVoice(room)}
        >
          <LogIn />
        </IconButton>
      )}
      {canVisitDens() && (
        <IconButton
          label={`Visit ${displayName}'s den`}
          data-testid="hub-visit-den"
          onClick={() => useDenVisit.getState().visit(id, displayName)}
        >
          <LampFloor />
        </IconButton>
      )}
      <IconButton label={`Message ${displayName}`} data-tip="Message" onClick={() => openDmWith(id)}>
        <MessageCircle />
      </IconButton>
    </li>
  );
}
