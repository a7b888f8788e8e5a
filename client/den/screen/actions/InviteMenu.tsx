/*
 * Lists the friends who can be invited to a den, and gives its owner a room link to copy as well.
 * Choosing a friend sends the card through `inviteToDen`; each outcome, good or bad, comes back as
 * a notice.
 */
import type { PublicUser } from '#contract/people/session.ts';
import { copyRoomLink } from '#core/navigation/copyRoomLink.ts';
import { useFriends } from '#core/people/friends.ts';
import { compareNames } from '#core/people/person.ts';
import { getAvatarProps } from '#parts/avatarProps.ts';
import { Menu, MenuItem } from '#ui/layers/Menu.tsx';
import { Avatar } from '#ui/people/Avatar.tsx';
import styles from './actions.module.css';
import { type InvitingDen, inviteToDen } from './inviteToDen.ts';

type InviteMenuProps = {
  readonly at: Element;
  readonly den: InvitingDen;
  readonly isOwner: boolean;
  showNotice(text: string): void;
  onClose(): void;
};

export function InviteMenu({ at, den, isOwner, showNotice, onClose }: InviteMenuProps) {
  // The den's owner is left out, since a visitor may have them as a friend and would invite them
  // to their own room. `filter` makes a new array, so the sorting never touches the shared list.
  const friends = useFriends()
    .filter(({ id }) => id !== den.ownerId)
    .toSorted(compareNames);

  const copyLink = () =>
    copyRoomLink().then(
      () => showNotice('Room link copied. It works for 7 days.'),
      () => showNotice('Could not make a room link.'),
    );
  // Success is told only after both the conversation was opened and the card sent. An empty
  // display name reads as "your friend".
  const invite = ({ id, displayName }: PublicUser) =>
    inviteToDen(id, den).then(
      () => showNotice(`Invite sent to ${displayName || 'your friend'}.`),
      () => showNotice('Could not send the invite.'),
    );
  return (
    <Menu at={at} label="Invite a friend" className={styles.menu} onClose={onClose}>
      {isOwner && <MenuItem onClick={copyLink}>🔗 Copy room link</MenuItem>}
      {isOwner && <hr />}
      {friends.length === 0 && (
        <p className="hint">
          {isOwner ? 'Or share the link with someone new.' : 'Add friends first to invite them.'}
        </p>
      )}
      {friends.map(friend => (
        <MenuItem
          key={friend.id}
          icon={<Avatar {...getAvatarProps(friend)} size={24} />}
          onClick={() => invite(friend)}
        >
          {friend.displayName}
        </MenuItem>
      ))}
    </Menu>
  );
}
