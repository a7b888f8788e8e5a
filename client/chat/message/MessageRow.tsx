import { type ComponentProps, memo } from 'react';
import type { ReplyReference } from '#contract/talk/messages.ts';
import { formatMessageTime } from '#core/format.ts';
import type { Message } from '#core/messages/conversation.ts';
import { mediaUrl } from '#core/origins.ts';
import type { Person } from '#core/people/person.ts';
import { ProfileHover } from '#parts/profile/ProfileHover.tsx';
import { mentions } from '#rules/mentions.ts';
import { classes } from '#ui/classes.ts';
import { Avatar } from '#ui/people/Avatar.tsx';
import { useLook } from '../conversationContext.ts';
import { coverSpoilers } from '../markup/MessageText.tsx';
import type { People, Reader } from '../people.ts';
import { Attachment } from './attachment/Attachment.tsx';
import { EditField } from './EditField.tsx';
import { MessageBody } from './MessageBody.tsx';
import styles from './message.module.css';
import type { MessageActions } from './messageActions.ts';
import { Reactions } from './Reactions.tsx';
import { clockTime, fullTime } from './times.ts';

interface MessageRowProps {
  readonly message: Message;
  readonly people: People;
  readonly reader: Reader;
  /** Goes on below the author's message before it. */
  readonly grouped: boolean;
  readonly editing: boolean;
  /** When today began. */
  readonly today: number;
  readonly actions: MessageActions;
}

/** One message. */
export function MessageRow({ message, people, reader, grouped, editing, today, actions }: MessageRowProps) {
  const { id, authorId, createdAt, replyToId, attachmentUrl } = message;
  const { hasMentions } = useLook();
  const author = people.get(authorId);
  const name = author?.displayName ?? message.authorDisplayName ?? 'Unknown';
  const isMention = hasMentions && authorId !== reader.id && mentions(message.content, reader);
  const contentId = `message-${id}`;
  const color = author?.roles?.find(role => role.color)?.color;
  return (
    <article
      className={classes('msg', !grouped && 'first', isMention && 'mention', styles.row)}
      data-mid={id}
      tabIndex={-1}
      aria-labelledby={contentId}
    >
      {replyToId !== null && <QuotedMessage {...message} onJump={() => actions.jumpTo(replyToId)} />}
      {grouped ? (
        <time className="gut" dateTime={createdAt} title={fullTime(createdAt)}>
          {clockTime(createdAt)}
        </time>
      ) : (
        <Author person={author} className={styles.face} tabIndex={-1}>
          <Avatar
            name={name}
            src={author?.avatarUrl && mediaUrl(author.avatarUrl)}
            color={author?.accentColor ?? message.authorAccentColor}
          />
        </Author>
      )}
      <div className={styles.content} id={contentId}>
        {grouped ? (
          <span className="sr">{name}</span>
        ) : (
          <div className="who">
            <Author person={author}>
              <b className="ink cut" style={{ '--role': color ?? undefined }}>
                {name}
              </b>
            </Author>
            <time dateTime={createdAt} title={fullTime(createdAt)}>
              {formatMessageTime(createdAt, today)}
            </time>
            {message.isPinned && <PinnedMark />}
          </div>
        )}
        {grouped && message.isPinned && <PinnedMark />}
        {editing ? (
          <EditField onClose={() => actions.edit(null)} />
        ) : (
          <>
            <MessageBody message={message} people={people} reader={reader} />
            {attachmentUrl && <Attachment message={message} url={attachmentUrl} />}
            <Reactions message={message} people={people} readerId={reader.id} />
          </>
        )}
      </div>
    </article>
  );
}

/** Renders again only when its message or its place among the others has changed. */
export const MemoMessageRow = memo(MessageRow);

interface AuthorProps extends Omit<ComponentProps<typeof ProfileHover>, 'person'> {
  /** Missing when they have left. */
  person: Person | undefined;
}

/** Leads to who wrote the message, as far as they are known. */
const Author = ({ person, ...rest }: AuthorProps) =>
  person ? (
    <ProfileHover {...rest} person={person} />
  ) : (
    <span className={rest.className}>{rest.children}</span>
  );

const PinnedMark = () => (
  <span className="tag" title="Pinned message">
    📌 Pinned
  </span>
);

interface QuotedMessageProps extends Pick<ReplyReference, 'replyToAuthor' | 'replyToContent'> {
  onJump(): void;
}

const QuotedMessage = ({ replyToAuthor, replyToContent, onJump }: QuotedMessageProps) => (
  <button type="button" className="reply" title="Jump to replied message" onClick={onJump}>
    <span aria-hidden="true">↱</span>
    {replyToAuthor === null ? (
      'Original message was deleted'
    ) : (
      <>
        <b>{replyToAuthor}</b>
        <span className="cut">{coverSpoilers(replyToContent ?? '')}</span>
      </>
    )}
  </button>
);
