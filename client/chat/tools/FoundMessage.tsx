/*
 * Shows one message in a list outside its conversation, such as search results or a thread.
 * `FoundMessage` wraps the content twice: the outer layer has a replacement text for a message
 * that can't be shown, and the inner one puts a line in place of a blocked author's message.
 * `FoundContent` then draws the author, the time, the text or a given body, the attachment and the
 * buttons. `isReadHere` decides between rendered markup and plain text with covered spoilers.
 */
import { type ReactNode, useId } from 'react';
import type { Message } from '#core/messages/conversation.ts';
import { openDialog } from '#core/navigation/screens.ts';
import { getMediaUrl } from '#core/platform/origins.ts';
import { shortDateTime } from '#core/text/format.ts';
import { coverSpoilers } from '#rules/text/messagePreview.ts';
import { Button } from '#ui/controls/Button.tsx';
import { Contained } from '#ui/notices/Contained.tsx';
import { Avatar } from '#ui/people/Avatar.tsx';
import { RichText } from '../markup/MessageText.tsx';
import { BlockedMessage } from '../message/BlockedMessage.tsx';
import { getAuthorName, type People } from '../people.ts';
import styles from './tools.module.css';

type FoundMessageProps = {
  readonly message: Message;
  /** The channel's name, if it isn't clear from the context. */
  readonly channelName?: string;
  readonly people: People;
  /** Shown instead of the message's plain text. */
  readonly body?: ReactNode;
  /** True for lists where messages are read, not only found. Shows markup, and lets the user open spoilers and photos. */
  readonly isReadHere?: boolean;
  /** False where messages from blocked people are shown too. */
  readonly hidesBlocked?: boolean;
  /** Shown after the author's name. */
  readonly mark?: ReactNode;
  /**
   * Without this and without children, the whole group of buttons is left out.
   */
  onJump?(): void;
  readonly children?: ReactNode;
};

/** A message outside its conversation, usually as plain text. */
export const FoundMessage = ({ hidesBlocked = true, ...props }: FoundMessageProps) => (
  <Contained record={props.message} instead={<p className="dim">This message can't be shown.</p>}>
    <BlockedMessage
      authorId={hidesBlocked ? props.message.authorId : null}
      instead={line => (
        <article className={styles.found} data-mid={props.message.id} data-quiet="">
          {line}
        </article>
      )}
    >
      <FoundContent {...props} />
    </BlockedMessage>
  </Contained>
);

/**
 * Gets everything but `hidesBlocked`, which the wrapper has already turned into the author id for
 * the check, or into null to skip it.
 */
function FoundContent(props: Omit<FoundMessageProps, 'hidesBlocked'>) {
  const { message, channelName, people, body, isReadHere, mark, onJump, children } = props;
  const { id, authorId, authorAccentColor, createdAt, poll, attachmentUrl, attachmentType } = message;
  // Names the group of buttons after the line with author and time, so that a screen reader can
  // tell the Jump buttons of several messages apart.
  const whoId = useId();
  // Undefined for someone who isn't in `people`, for example after leaving. The avatar then has no
  // picture and takes the accent color that came with the message.
  const author = people.get(authorId);
  const name = getAuthorName(message, people);
  // Uses `||` because an empty content must also give way to the poll's question. If both are
  // empty, no paragraph is drawn. The paragraph is keyed by the time of the last edit, so an edit
  // mounts it anew and drops state inside it, such as opened spoilers.
  const text = message.content || (poll?.question ?? '');
  // The first role that has a color wins, in the order of the author's roles. Roles without one
  // are passed over.
  const color = author?.roles?.find(role => role.color)?.color;
  const fileName = message.attachmentName || 'Attachment';
  return (
    <article className={styles.found} data-mid={id} tabIndex={-1}>
      <Avatar
        name={name}
        src={author?.avatarUrl && getMediaUrl(author.avatarUrl)}
        color={author?.accentColor ?? authorAccentColor}
        size={32}
      />
      <div>
        <div className={styles.who} id={whoId}>
          <b className="ink truncate" style={{ '--role': color ?? undefined }}>
            {name}
          </b>
          {mark}
          {channelName && <small className="truncate">#{channelName}</small>}
          <time dateTime={createdAt}>{shortDateTime(createdAt)}</time>
        </div>
        {body}
        {!body && text && (
          <p key={message.editedAt} className="text">
            {isReadHere ? <RichText content={text} /> : coverSpoilers(text)}
          </p>
        )}
        {!body && attachmentUrl && (
          <p className="dim">
            📎{' '}
            {isReadHere && attachmentType?.startsWith('image/') ? (
              <button
                type="button"
                className={styles.photo}
                onClick={() => openDialog('photoViewer', { url: getMediaUrl(attachmentUrl), name: fileName })}
              >
                {fileName}
              </button>
            ) : (
              fileName
            )}
          </p>
        )}
        {(onJump || children) && (
          // biome-ignore lint/a11y/useSemanticElements: a group of buttons, not a form
          <div className={styles.acts} role="group" aria-labelledby={whoId}>
            {onJump && (
              <Button kind="quiet" size="small" className={styles.go} onClick={onJump}>
                Jump
              </Button>
            )}
            {children}
          </div>
        )}
      </div>
    </article>
  );
}
