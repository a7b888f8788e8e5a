/*
 * Draws one direct conversation in the sidebar, with its last message, unread count, and signs of
 * what the other person is doing. The row combines the conversation it is given with live state
 * from the message, presence and call stores. Each store is read through a narrow selector for
 * this conversation or person, so that changes to others needn't redraw the row.
 */
import { Disc3, Gamepad2, House, Phone } from 'lucide-react';
import type { ReactNode } from 'react';
import type { DirectConversation } from '#contract/chat/direct.ts';
import { useChat } from '#core/messages/chat.ts';
import { useSocial } from '#core/messages/social.ts';
import { openConversation } from '#core/navigation/goTo.ts';
import { emitWindowEvent } from '#core/page/windowEvents.ts';
import { useInMyRoom, usePresence, usePresenceStatus } from '#core/people/presence.ts';
import { compactAgo } from '#core/text/format.ts';
import { AvatarWithPresence } from '#parts/AvatarWithPresence.tsx';
import { nameplateStyle } from '#parts/nameplate.ts';
import { NameBadge } from '#parts/profile/NameBadge.tsx';
import { ProfileHover } from '#parts/profile/ProfileHover.tsx';
import { coverSpoilers } from '#rules/text/messagePreview.ts';
import { joinClasses } from '#ui/joinClasses.ts';
import { Count } from '#ui/marks/Count.tsx';
import { CardMain } from '#ui/rows/Card.tsx';
import { useCall } from '#voice/stores/call.ts';
import styles from './conversationRow.module.css';

/**
 * `isOpen` comes from the list, which knows the open conversation, so the row doesn't look it up
 * itself.
 */
type ConversationRowProps = {
  conversation: DirectConversation;
  isOpen: boolean;
};

/** The avatar opens the person's profile, the rest of the row opens the conversation. */
export function ConversationRow({ conversation, isOpen }: ConversationRowProps) {
  const { id, user, lastMessage, lastAt } = conversation;
  // A conversation without an entry counts as read. Above 0, the second line of the row appears
  // even if the last message has no text, so that the count has a place.
  const unread = useSocial(state => state.unread[id] ?? 0);
  const status = usePresenceStatus(user);
  // Set only while this device is in no call and the call elsewhere belongs to this conversation.
  // The inner `status` is that of the call and hides the person's presence status from the line
  // above.
  const callElsewhere = useCall(({ status, elsewhere }) =>
    status === 'idle' && elsewhere?.conversationId === id ? elsewhere : null,
  );
  return (
    <li
      className={joinClasses(styles.row, isOpen && styles.open, unread > 0 && styles.unread)}
      style={nameplateStyle(user.nameplateUrl)}
    >
      <ProfileHover person={user} aria-label={`View ${user.displayName}'s profile`} className={styles.face}>
        <AvatarWithPresence person={user} status={status} size={40} />
      </ProfileHover>
      <CardMain
        aria-current={isOpen ? 'true' : undefined}
        onClick={() => {
          // `isOpen` still has its value from before the click, so the event below goes out only
          // when the user clicks a row that was already open. The first click on another row just
          // opens it.
          openConversation(id);
          if (isOpen) emitWindowEvent('quorvel:write-on');
        }}
      >
        <span className={styles.line}>
          <b className="truncate">{user.displayName}</b>
          <NameBadge text={user.badgeText} icon={user.badgeIcon} color={user.badgeColor} />
          <ConversationActivity userId={user.id} />
          <time dateTime={lastAt}>{compactAgo(lastAt)}</time>
        </span>
        {callElsewhere && (
          <small className={styles.call}>
            <Phone className="icon-tiny" />{' '}
            {callElsewhere.left ? 'Call still going' : 'In call on another device'}
          </small>
        )}
        {(lastMessage || unread > 0) && (
          <span className={styles.line}>
            <small className="truncate">{coverSpoilers(lastMessage)}</small>
            <Count n={unread} />
          </span>
        )}
      </CardMain>
    </li>
  );
}

/** Icons that show what an online person is doing. */
function ConversationActivity({ userId }: { userId: string }) {
  // This is the user's own connection, not the other person's. Without it the signs are hidden,
  // whatever the presence store still holds.
  const isHere = useChat(state => state.connected);
  const isOnline = usePresence(({ online }) => online.has(userId));
  const inRoom = useInMyRoom(userId);
  const game = usePresence(({ activities }) => activities[userId]);
  // The title and artist may be empty. The tooltip drops empty parts together with their
  // separator, so a track without an artist reads "Listening to Spotify · Title".
  const track = usePresence(({ spotifyActivities }) => spotifyActivities[userId]);
  // Must stay below the hooks, because React needs the same hooks to run in the same order on
  // every render.
  if (!isHere || !isOnline) return null;
  return (
    <>
      {inRoom && <Sign title="In My Room" icon={<House className="icon-tiny" />} />}
      {game && <Sign title={`Playing ${game}`} icon={<Gamepad2 className="icon-tiny" />} />}
      {track && (
        <Sign
          title={['Listening to Spotify', track.title, track.artist].filter(Boolean).join(' · ')}
          icon={<Disc3 className="icon-tiny" />}
        />
      )}
    </>
  );
}

/**
 * The label gives the icon a name for screen readers, and the title shows the same words on hover.
 */
const Sign = ({ title, icon }: { title: string; icon: ReactNode }) => (
  <span className={styles.sign} role="img" title={title} aria-label={title}>
    {icon}
  </span>
);
