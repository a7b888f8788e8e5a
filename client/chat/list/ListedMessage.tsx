import { memo } from 'react';
import { dayLabel, isSameDay } from '#core/format.ts';
import type { Message } from '#core/messages/conversation.ts';
import { Divider } from '#ui/talk/Divider.tsx';
import { useLook } from '../conversationContext.ts';
import { isGroupedWith } from '../message/grouping.ts';
import { MemoMessageRow } from '../message/MessageRow.tsx';
import type { MessageActions } from '../message/messageActions.ts';
import type { People, Reader } from '../people.ts';

interface ListedMessageProps {
  readonly message: Message;
  /** The message shown above it. */
  readonly previous: Message | undefined;
  /** The first unread message. */
  readonly isUnreadMark: boolean;
  readonly editing: boolean;
  readonly people: People;
  readonly reader: Reader;
  readonly actions: MessageActions;
}

/** A message with the lines that part it from the one above. */
export const ListedMessage = memo(function ListedMessage({
  message,
  previous,
  isUnreadMark,
  ...row
}: ListedMessageProps) {
  const isNewDay = !previous || !isSameDay(previous.createdAt, message.createdAt);
  const look = useLook();
  const Notice = message.systemType && look.noticeFor(message.systemType);
  const shown = Notice ? (
    <Notice message={message} />
  ) : (
    <MemoMessageRow
      message={message}
      grouped={!isUnreadMark && isGroupedWith(previous, message, isNewDay)}
      {...row}
    />
  );
  return (
    <>
      {isNewDay && <Divider>{dayLabel(message.createdAt)}</Divider>}
      {isUnreadMark ? (
        // One row together, so that the line is in view when the list goes to the message.
        <div data-mid={message.id}>
          <Divider unread>NEW</Divider>
          {shown}
        </div>
      ) : (
        shown
      )}
    </>
  );
});
