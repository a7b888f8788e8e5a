/*
 * Shows a popover with one row per avatar in the room. Each row joins the avatar from the room
 * view with a name from the people passed in and the speaking state from the voice store. The
 * speakers and the presence of the user's own pet are worked out once per render, then petButtons
 * chooses the actions for each row. Actions go through the session and do nothing while there is
 * none.
 */
import type { People } from '#chat/people.ts';
import type { RoomAvatar } from '#contract/loungeHub.ts';
import { getAvatarProps } from '#parts/avatarProps.ts';
import { Button } from '#ui/controls/Button.tsx';
import { Popover } from '#ui/layers/Popover.tsx';
import { Avatar } from '#ui/people/Avatar.tsx';
import { MutedByYou } from '#voice/stage/MutedByYou.tsx';
import { useVoice } from '#voice/stores/voice.ts';
import { isHeardSpeaking } from '#voice/talk/talkState.ts';
import { useRoomView } from '../roomView.ts';
import { BELOW_HEADER } from './panelPositions.ts';
import styles from './people.module.css';

type PeopleListProps = {
  readonly at: Element;
  readonly userId: string;
  readonly people: People;
  /** True if the user can remove others from the room. */
  readonly isOwnDen: boolean;
  onClose(): void;
};

/**
 * Accepts undefined, so the result of a find can be passed in directly. A missing avatar or
 * appearance counts as having no pet.
 */
const hasPet = (avatar: RoomAvatar | undefined) => Boolean(avatar?.appearance?.pet);

/** Lists the people in the room, with actions for their pets. */
export function PeopleList({ at, userId, people, isOwnDen, onClose }: PeopleListProps) {
  const avatars = useRoomView(view => view.avatars);
  const session = useRoomView(view => view.session);
  const peers = useVoice(state => state.peers);
  const isSpeaking = useVoice(state => state.speaking);
  // IDs of the users to mark as speaking. The set holds user IDs because the rows look people up
  // by avatar.userId. A peer who isn't heard adds an empty array, which flatMap drops.
  const speakers = new Set(
    Object.values(peers).flatMap(peer => (isHeardSpeaking(peer) ? [peer.userId] : [])),
  );
  // The user's own speech comes from a separate flag in the voice store, not from the test used
  // for peers.
  if (isSpeaking) speakers.add(userId);
  const isOwnPetHere = hasPet(avatars.find(avatar => avatar.userId === userId));

  /** Returns the buttons in a person's row. Each consists of an emoji, a label and the action. */
  const petButtons = (avatar: RoomAvatar) => {
    const { userId: theirId } = avatar;
    // This sends the user's own pet, so it is only offered while that pet is in the room.
    const follow = ['🐕', 'Send your pet to follow them', () => session?.petFollow(theirId)] as const;
    const care = [
      ['🐾', 'Pet their pet', () => session?.petAction(theirId, 'pet')],
      ['🍖', 'Feed their pet', () => session?.petAction(theirId, 'feed')],
    ] as const;
    // petTrick takes no user ID, so these appear only in the user's own row. Passing null to
    // petFollow calls the pet back from whoever it was sent to.
    const tricks = [
      ['🐾', 'Sit', () => session?.petTrick('sit')],
      ['🌀', 'Roll over', () => session?.petTrick('roll')],
      ['💫', 'Spin', () => session?.petTrick('spin')],
      ['🏠', 'Pet follows you again', () => session?.petFollow(null)],
    ] as const;
    if (theirId === userId) return isOwnPetHere ? tricks : [];
    // The first part depends on the user's pet, the second on the other person's. With pets on
    // both sides the row has three buttons, with only the user's pet one, with only theirs two,
    // and otherwise none.
    return [...(isOwnPetHere ? [follow] : []), ...(hasPet(avatar) ? care : [])];
  };

  return (
    <Popover
      at={at}
      label="People in this room"
      placement={BELOW_HEADER}
      className={`glass ${styles.people}`}
      onClose={onClose}
    >
      <h2 className="heading">People in this room</h2>
      <ul>
        {avatars.map(avatar => {
          // There may be no entry for this user. The row is still shown, under the name 'Someone'.
          const person = people.get(avatar.userId);
          const name = person?.displayName ?? 'Someone';
          // Compares users, not connections. If the user has a second avatar here, it is also
          // marked as theirs and gets no Remove button.
          const isOwn = avatar.userId === userId;
          return (
            <li key={avatar.connectionId}>
              <Avatar {...getAvatarProps(person)} size={36} speaking={speakers.has(avatar.userId)} />
              <b className="truncate">
                {name}
                {isOwn && ' (you)'}
                <MutedByYou userId={avatar.userId} />
              </b>
              <span>
                {petButtons(avatar).map(([emoji, label, run]) => (
                  <button key={label} type="button" aria-label={label} data-tip={label} onClick={run}>
                    {emoji}
                  </button>
                ))}
                {isOwnDen && !isOwn && (
                  <Button size="small" kind="danger" onClick={() => session?.removeFromRoom(avatar.userId)}>
                    Remove
                  </Button>
                )}
              </span>
            </li>
          );
        })}
      </ul>
    </Popover>
  );
}
