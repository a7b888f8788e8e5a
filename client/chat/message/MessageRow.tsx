import { type MouseEvent, memo } from 'react';
import type { Message } from '#core/messages/conversation.ts';
import { openDialog } from '#core/navigation/screens.ts';
import { useBlockedPeople } from '#core/people/blocks.ts';
import { hasOwnKeyboard } from '#core/platform/hasOwnKeyboard.ts';
import { formatCount, formatMessageTime } from '#core/text/format.ts';
import { getAvatarProps } from '#parts/avatarProps.ts';
import { NameBadge } from '#parts/profile/NameBadge.tsx';
import { ProfileHover } from '#parts/profile/ProfileHover.tsx';
import { isMentioned } from '#rules/text/mentions.ts';
import { coverSpoilers } from '#rules/text/messagePreview.ts';
import { joinClasses } from '#ui/joinClasses.ts';
import { Avatar } from '#ui/people/Avatar.tsx';
import { useConversation, useConversationAppearance, useConversationState } from '../conversationContext.ts';
import { getQuote } from '../forward/forwardSource.ts';
import { getAuthor, type People, type Reader } from '../people.ts';
import { Reactions } from '../reactions/Reactions.tsx';
import { MessageReceipt } from '../receipts/ListReceipts.tsx';
import { Attachment } from './attachment/Attachment.tsx';
import { EditField } from './EditField.tsx';
import { MessageBody } from './MessageBody.tsx';
import styles from './message.module.css';
import { formatClockTime, formatFullTime } from './times.ts';

/** Actions of a message that need the conversation around it. This object never changes, so it never makes a row render. */
export type MessageHandlers = {
  reply(message: Message): void;
  edit(message: Message): void;
  /** Moves the focus to the composer. */
  write(): void;
  jumpTo(messageId: number): void;
  remove(message: Message): unknown;
};

type MessageRowProps = {
  readonly message: Message;
  readonly people: People;
  readonly reader: Reader;
  /** True if the message is shown below the same author's previous one, without repeating the name. */
  readonly grouped: boolean;
  readonly editing: boolean;
  /** True for the reader's newest message, which shows who has seen it. */
  readonly isNewestOwn: boolean;
  /** Start of the current day, as a timestamp. */
  readonly today: number;
  readonly on: MessageHandlers;
};

/** One message. The Tab key skips the author. Keyboard users can open profiles from the list of members. */
function MessageRow(props: MessageRowProps) {
  const { message, people, reader, grouped, editing, isNewestOwn, today, on } = props;
  const { id, authorId, createdAt, replyToId, attachmentUrl } = message;
  const { hasMentions, hasBadges, keepsFileInEdit, actions } = useConversationAppearance();
  const author = getAuthor(message, people);
  const { displayName: name, badgeText, badgeIcon, badgeColor } = author;
  const isMention = hasMentions && authorId !== reader.id && isMentioned(message.content, reader);
  const contentId = `message-${id}`;
  const color = author.roles?.find(role => role.color)?.color;
  const openMemberMenu = (event: MouseEvent) => {
    // Don't open the member menu on phones, where a long press opens the message's action bar.
    if (authorId === reader.id || actions.opensOnRightClick || !hasOwnKeyboard()) return;
    event.preventDefault();
    openDialog('memberMenu', { x: event.clientX, y: event.clientY, person: author });
  };
  return (
    <article
      className={joinClasses('message', !grouped && 'first', isMention && 'mention', styles.row)}
      data-mid={id}
      tabIndex={-1}
      // Screen readers also read out the NEW line above the message, and whom a reply is for. Browsers
      // skip ids that don't exist.
      aria-labelledby={`new-${id} reply-${id} ${contentId}`}
    >
      {replyToId !== null && <QuotedMessage message={message} onJump={() => on.jumpTo(replyToId)} />}
      {grouped ? (
        <time className="gutter" dateTime={createdAt} title={formatFullTime(createdAt)}>
          {formatClockTime(createdAt)}
        </time>
      ) : (
        <ProfileHover
          person={author}
          className={styles.face}
          tabIndex={-1}
          aria-hidden="true"
          onContextMenu={openMemberMenu}
        >
          <Avatar {...getAvatarProps(author)} />
        </ProfileHover>
      )}
      <div className={styles.content} id={contentId}>
        {grouped ? (
          <span className="visually-hidden">{name}</span>
        ) : (
          <div className="who">
            <ProfileHover person={author} tabIndex={-1} onContextMenu={openMemberMenu}>
              <b className="ink truncate" style={{ '--role': color ?? undefined }}>
                {name}
              </b>
            </ProfileHover>
            {hasBadges && <NameBadge text={badgeText} icon={badgeIcon} color={badgeColor} />}
            <time dateTime={createdAt} title={formatFullTime(createdAt)}>
              {formatMessageTime(createdAt, today)}
            </time>
            {message.isPinned && <PinnedMark />}
          </div>
        )}
        {grouped && message.isPinned && <PinnedMark />}
        {editing ? (
          <EditField onLeave={on.write} />
        ) : (
          <MessageBody message={message} people={people} reader={reader} />
        )}
        {(!editing || keepsFileInEdit) && (
          <>
            {attachmentUrl && <Attachment message={message} url={attachmentUrl} />}
            <Reactions message={message} people={people} readerId={reader.id} />
            <ThreadChip message={message} />
          </>
        )}
        {isNewestOwn && <MessageReceipt messageId={id} people={people} />}
      </div>
    </article>
  );
}

export const MemoMessageRow = memo(MessageRow);

const PinnedMark = () => (
  <span className="tag" title="Pinned message">
    📌 Pinned
  </span>
);

function ThreadChip({ message }: { readonly message: Message }) {
  const { id: channelId } = useConversation();
  const { replyCount = 0 } = message;
  if (!replyCount) return null;
  return (
    <button
      type="button"
      className="thread"
      onClick={() => openDialog('thread', { channelId, root: message })}
    >
      🧵 {formatCount(replyCount, 'reply', 'replies')}
    </button>
  );
}

type QuotedMessageProps = Pick<MessageRowProps, 'message'> & {
  onJump(): void;
};

function QuotedMessage({ message, onJump }: QuotedMessageProps) {
  const { id, replyToId, replyToAuthor, replyToContent } = message;
  const isCovered = useIsQuoteOfBlocked(message);
  const isNamed = replyToAuthor !== null && !isCovered;
  // The server only quotes text. Polls and pictures have none, so quote a description of them.
  const quote = useConversationState(
    ({ messages }) => replyToContent || getQuote(messages.find(({ id }) => id === replyToId)),
  );
  return (
    <button type="button" className="reply" title="Jump to replied message" onClick={onJump}>
      <span id={`reply-${id}`} role="img" aria-label={isNamed ? `Reply to ${replyToAuthor}:` : 'Reply:'}>
        ↱
      </span>
      {replyToAuthor === null ? (
        'Original message was deleted'
      ) : isCovered ? (
        'Blocked message'
      ) : (
        <>
          <b className="truncate" aria-hidden="true">
            {replyToAuthor}
          </b>
          <span className="truncate">{coverSpoilers(quote)}</span>
        </>
      )}
    </button>
  );
}

/**
 * A reply contains only the name of the person it quotes. Their id is only known while the original message is loaded.
 * Otherwise, names are compared.
 */
function useIsQuoteOfBlocked({ replyToId, replyToAuthor }: Message): boolean {
  const { hidesBlocked } = useConversationAppearance();
  const blocked = useBlockedPeople();
  const isLookedUp = hidesBlocked && blocked.size > 0;
  const authorId = useConversationState(({ messages }) =>
    isLookedUp ? messages.find(({ id }) => id === replyToId)?.authorId : undefined,
  );
  if (!isLookedUp) return false;
  if (authorId) return blocked.has(authorId);
  return [...blocked.values()].some(({ displayName }) => displayName === replyToAuthor);
}
