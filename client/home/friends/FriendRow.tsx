/*
 * Renders one friend as a list row with their avatar, name, status line and buttons. The status
 * comes from the parent, while the row itself reads from shared state whether the friend is in the
 * user's room, whether a call can start and whether a change to this friend is running. Removal
 * goes through `runFriendAction`, whose store then marks this row as busy and disables removal in
 * the menus of the other rows too.
 */
import { Ellipsis, House, MessageCircle, Phone } from 'lucide-react';
import type { PresenceStatus } from '#contract/people/presence.ts';
import type { PublicUser } from '#contract/people/session.ts';
import { canVisitDens, useDenVisit } from '#core/navigation/denVisit.ts';
import { callPerson, openDmWith } from '#core/navigation/goTo.ts';
import { useDirectCalls } from '#core/people/directCalls.ts';
import { removeFriend } from '#core/people/friends.ts';
import { useInMyRoom } from '#core/people/presence.ts';
import { AvatarWithPresence } from '#parts/AvatarWithPresence.tsx';
import { nameplateStyle } from '#parts/nameplate.ts';
import { NameBadge } from '#parts/profile/NameBadge.tsx';
import { ProfileHover } from '#parts/profile/ProfileHover.tsx';
import { Button } from '#ui/controls/Button.tsx';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { joinClasses } from '#ui/joinClasses.ts';
import { Menu, MenuItem } from '#ui/layers/Menu.tsx';
import { OpenerButton } from '#ui/layers/OpenerButton.tsx';
import { runFriendAction, useFriendActions } from './friendActions.ts';
import styles from './friends.module.css';

type FriendRowProps = {
  friend: PublicUser;
  status: PresenceStatus;
};

export function FriendRow({ friend, status }: FriendRowProps) {
  const { id, displayName, nameplateUrl } = friend;
  const isOffline = status === 'offline';
  const inRoom = useInMyRoom(id);
  // The selector gives a boolean, so a change to another friend doesn't make this row render
  // again.
  const isLeaving = useFriendActions(({ userId }) => userId === id);
  // The hook has to stay on the left of `&&`. With the offline check first, it would be skipped
  // for offline friends, and React needs the same hooks in each render.
  const canCall = useDirectCalls(({ start }) => start !== null) && !isOffline;
  return (
    <li
      aria-busy={isLeaving || undefined}
      className={joinClasses(
        styles.friend,
        isOffline && styles.offline,
        Boolean(nameplateUrl) && styles.plate,
      )}
      style={nameplateStyle(nameplateUrl)}
    >
      <ProfileHover person={friend} aria-label={`View ${displayName}'s profile`}>
        <AvatarWithPresence person={friend} status={status} size={40} />
      </ProfileHover>
      <span className="grow">
        <b className="truncate">{displayName}</b>
        <small className="truncate">{getStatusText(friend, status, inRoom)}</small>
      </span>
      {inRoom && canVisitDens() ? (
        <Button
          size="small"
          kind="warm"
          title="Join their room"
          data-testid="friend-join-room"
          onClick={() => useDenVisit.getState().visit(id, displayName)}
        >
          <House className="icon-small" />
          In My Room
        </Button>
      ) : (
        <NameBadge text={friend.badgeText} icon={friend.badgeIcon} color={friend.badgeColor} />
      )}
      <span className={styles.actions}>
        <IconButton label={`Message ${displayName}`} data-tip="Message" onClick={() => openDmWith(id)}>
          <MessageCircle />
        </IconButton>
        {canCall && (
          <IconButton
            label={`Call ${displayName}`}
            data-tip="Start voice call"
            onClick={() => callPerson(friend, { video: false })}
          >
            <Phone />
          </IconButton>
        )}
        <More friend={friend} />
      </span>
    </li>
  );
}

/**
 * The fallback for friends without a custom status. The `Record` type makes a status without a
 * text here a type error.
 */
const STATUS_TEXTS: Readonly<Record<PresenceStatus, string>> = {
  online: 'Online',
  idle: 'Idle',
  // The coloured dot already shows that they are busy.
  dnd: 'Online',
  offline: 'Offline',
};

/**
 * The room comes first, then the custom status, then the plain one. In the room with the custom
 * status "Reading" this gives "In My Room · Reading". Without a custom status, the filter drops
 * the gap, so no separator is left at the end.
 */
function getStatusText({ customStatus }: PublicUser, status: PresenceStatus, inRoom: boolean): string {
  if (inRoom) return ['In My Room', customStatus].filter(Boolean).join(' · ');
  return customStatus || STATUS_TEXTS[status];
}

function More({ friend: { id, displayName } }: { friend: PublicUser }) {
  // A running change to anyone disables the removal, not just one to this friend, because
  // `runFriendAction` ignores calls until the current one ends and the click would do nothing.
  const isBusy = useFriendActions(state => state.userId !== null);
  const label = `More for ${displayName}`;
  return (
    <OpenerButton
      label={label}
      data-tip="More"
      opens="menu"
      panel={(at, close) => (
        <Menu at={at} label={label} onClose={close}>
          <MenuItem danger disabled={isBusy} onClick={() => runFriendAction(id, 'friend', removeFriend)}>
            Remove friend
          </MenuItem>
        </Menu>
      )}
    >
      <Ellipsis />
    </OpenerButton>
  );
}
