/*
 * Shows the messages of a room with their authors and times, a button that loads older ones, and
 * read receipts under the user's newest message. The `log` ref from `history` serves both
 * scrolling and `useReadReceipts`, which is given the same element. Receipts are recorded through
 * a keeper that belongs to the session and read back with the same `chatKey`. Deleting takes two
 * presses on different buttons, with the message in question held in `confirmingId`.
 */
import { type ComponentProps, useMemo, useState } from 'react';
import { BlockedMessage } from '#chat/message/BlockedMessage.tsx';
import type { People } from '#chat/people.ts';
import { ReadReceipt } from '#chat/receipts/ReadReceipt.tsx';
import { useReadReceipts, useReceiptsIn } from '#chat/receipts/useReadReceipts.ts';
import type { RoomChatMessage } from '#contract/loungeHub.ts';
import type { useAction } from '#core/actions/useAction.ts';
import { formatMessageTime } from '#core/text/format.ts';
import { useToday } from '#core/time/useClock.ts';
import { getAvatarProps } from '#parts/avatarProps.ts';
import { joinClasses } from '#ui/joinClasses.ts';
import { Avatar } from '#ui/people/Avatar.tsx';
import type { LoungeSession } from '../session/loungeSession.ts';
import styles from './roomChat.module.css';
import { createRoomReceipts } from './roomReceipts.ts';
import type { useRoomHistory } from './useRoomHistory.ts';

type RoomLogProps = {
  /**
   * Not null here, because the panel renders the log only when it has a session.
   */
  readonly session: LoungeSession;
  readonly messages: readonly RoomChatMessage[];
  readonly usersById: People;
  readonly userId: string;
  readonly history: ReturnType<typeof useRoomHistory>;
  readonly run: ReturnType<typeof useAction>['run'];
};

export function RoomLog({ session, messages, usersById, userId, history, run }: RoomLogProps) {
  // Kept for as long as the session is the same, so a render doesn't hand the receipts hook a new
  // keeper.
  const keeper = useMemo(() => createRoomReceipts(session), [session]);
  // Recording and reading must use the same key. The channel ID keeps the receipts of different
  // rooms apart.
  const chatKey = `room ${session.channelId}`;
  // Keeps the same array until `messages` changes, so other renders don't look like new messages
  // to the hook.
  const written = useMemo(() => messages.map(({ id, userId: authorId }) => ({ id, authorId })), [messages]);
  // `isForced` records receipts even while a room covers the app, because this list is part of the room.
  useReadReceipts({
    chatKey,
    list: history.log,
    keeper,
    messages: written,
    readerId: userId,
    isForced: true,
  });
  const receipts = useReceiptsIn(chatKey);
  const today = useToday();
  // Holds a single ID, so asking to delete another message withdraws the first question.
  const [confirmingId, setConfirmingId] = useState<number | null>(null);
  // Messages are ordered oldest first, so the last match is the newest. If the user has written
  // nothing this is undefined, which equals no message ID, and no receipt is shown.
  const newestOwnId = messages.findLast(message => message.userId === userId)?.id;

  async function remove(id: number) {
    // The key contains the message ID, so deleting one message doesn't hold back deleting another,
    // while a second press for the same one does nothing until the first is done.
    const isDeleted = await run({ errorText: 'Could not delete the message.', changed: `delete ${id}` }, () =>
      session.deleteChat(id),
    );
    // If the user confirms message 7 and then presses Delete on message 9 before the server
    // responds, the question for 9 stays open. After a failure the question also stays, so the
    // user can confirm again.
    if (isDeleted) setConfirmingId(now => (now === id ? null : now));
  }

  return (
    <div
      ref={history.log}
      className={styles.lines}
      role="log"
      aria-label="Room messages"
      aria-live="polite"
      // biome-ignore lint/a11y/noNoninteractiveTabindex: lets people scroll by keyboard
      tabIndex={0}
      {...history.handlers}
    >
      {messages.length === 0 ? (
        <p className={styles.empty}>Say hello to the room.</p>
      ) : (
        <Older {...history} />
      )}
      {messages.map(message => {
        const { id, content, sentAt } = message;
        const isOwn = message.userId === userId;
        const isConfirming = id === confirmingId;
        // Undefined when the author isn't among the known people. The name then falls back to
        // "Member".
        const person = usersById.get(message.userId);
        return (
          <BlockedMessage
            key={id}
            authorId={message.userId}
            instead={line => (
              <article data-room-message={id} data-quiet="" className={styles.message}>
                {line}
              </article>
            )}
          >
            <article data-room-message={id} className={styles.message} tabIndex={-1}>
              <Avatar {...getAvatarProps(person)} name={person?.displayName ?? 'Member'} size={26} />
              <div>
                <b>{isOwn ? 'You' : (person?.displayName ?? 'Member')}</b>
                <time dateTime={sentAt} title={new Date(sentAt).toLocaleString()}>
                  {formatMessageTime(sentAt, today)}
                </time>
                {isOwn && (
                  // One button both asks for confirmation and cancels. It keeps the focus, and a
                  // double click deletes nothing.
                  <SmallButton
                    className={isConfirming ? styles.calm : undefined}
                    aria-label={isConfirming ? undefined : 'Delete your room message'}
                    onClick={() => setConfirmingId(isConfirming ? null : id)}
                  >
                    {isConfirming ? 'Cancel' : 'Delete'}
                  </SmallButton>
                )}
                {isConfirming && <SmallButton onClick={() => remove(id)}>Confirm delete</SmallButton>}
                <p className="text">{content}</p>
                {id === newestOwnId && (
                  <ReadReceipt readers={receipts.filter(one => one.messageId === id)} people={usersById} />
                )}
              </div>
            </article>
          </BlockedMessage>
        );
      })}
    </div>
  );
}

/**
 * Sets the type because a plain button defaults to submit and would send a surrounding form.
 */
const SmallButton = ({ className, ...rest }: ComponentProps<'button'>) => (
  <button type="button" {...rest} className={joinClasses(styles.small, className)} />
);

/**
 * Has a text for each history state except `end`, which `Older` handles before it looks one up.
 * The type check fails if a state is added without a text.
 */
const OLDER_TEXTS = {
  ready: 'Load older messages',
  loading: 'Loading…',
  error: 'Retry loading history',
} as const;

/**
 * After an error the button stays enabled, so the same press tries again. It is disabled only
 * while loading, which prevents a second request.
 */
function Older({ state, loadOlder }: Pick<RoomLogProps['history'], 'state' | 'loadOlder'>) {
  if (state === 'end') return <p className={styles.beginning}>Beginning of room history</p>;
  return (
    <button type="button" className={styles.older} disabled={state === 'loading'} onClick={loadOlder}>
      {OLDER_TEXTS[state]}
    </button>
  );
}
