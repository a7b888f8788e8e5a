import { memo, type ReactNode, useState } from 'react';
import type { Message } from '#core/messages/conversation.ts';
import { dayLabel, isSameDay } from '#core/text/format.ts';
import { Divider } from '#ui/chat/Divider.tsx';
import { Contained } from '#ui/notices/Contained.tsx';
import { useConversationAppearance } from '../conversationContext.ts';
import { BlockedMessage } from '../message/BlockedMessage.tsx';
import { isGroupedWith } from '../message/grouping.ts';
import { MemoMessageRow, type MessageHandlers } from '../message/MessageRow.tsx';
import type { People, Reader } from '../people.ts';
import styles from './list.module.css';

type ListedMessageProps = {
  readonly message: Message;
  /** The message shown above this one. */
  readonly previous: Message | undefined;
  /** True if the NEW line is shown above this message. */
  readonly hasUnreadLine: boolean;
  readonly editing: boolean;
  /** True for the user's newest message, which shows who has seen it. */
  readonly isNewestOwn: boolean;
  /** Start of the current day, as a timestamp. */
  readonly today: number;
  readonly people: People;
  readonly reader: Reader;
  readonly on: MessageHandlers;
};

/** A message with the date and NEW lines above it. If it can't be displayed, the other messages still are. */
export const ListedMessage = memo(function ListedMessage(props: ListedMessageProps) {
  return (
    <Contained
      record={props.message}
      instead={<QuietRow id={props.message.id}>This message can't be shown.</QuietRow>}
    >
      <MessageWithLines {...props} />
    </Contained>
  );
});

function MessageWithLines({ message, previous, hasUnreadLine, ...row }: ListedMessageProps) {
  const isNewDay = !previous || !isSameDay(previous.createdAt, message.createdAt);
  const appearance = useConversationAppearance();
  // Keeps the wrapper element when the NEW line disappears. Otherwise the row would be recreated, and anything
  // playing in it would stop.
  const [hadLine, setHadLine] = useState(hasUnreadLine);
  if (hasUnreadLine && !hadLine) setHadLine(true);
  const SystemMessage = message.systemType && appearance.getSystemMessage(message.systemType);
  const shown = (
    <BlockedMessage
      authorId={appearance.hidesBlocked ? message.authorId : null}
      instead={line => <QuietRow id={message.id}>{line}</QuietRow>}
    >
      {SystemMessage ? (
        <SystemMessage message={message} />
      ) : (
        <MemoMessageRow
          message={message}
          grouped={!hasUnreadLine && isGroupedWith(previous, message, isNewDay)}
          {...row}
        />
      )}
    </BlockedMessage>
  );
  return (
    <>
      {isNewDay && <Divider>{dayLabel(message.createdAt, row.today)}</Divider>}
      {hadLine ? (
        // The line is part of the row, so that it is in view when the list scrolls to the message.
        <div data-mid={message.id}>
          {hasUnreadLine && (
            <Divider unread id={`new-${message.id}`}>
              NEW
            </Divider>
          )}
          {shown}
        </div>
      ) : (
        shown
      )}
    </>
  );
}

/** Replaces a message that isn't shown, so that jumps to it still work. */
const QuietRow = ({ id, children }: { readonly id: number; readonly children: ReactNode }) => (
  <article className={styles.quiet} data-mid={id} data-quiet="" tabIndex={-1}>
    {children}
  </article>
);
