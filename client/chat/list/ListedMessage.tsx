import { memo } from 'react';
import type { ChannelMessage } from '#contract/talk/messages.ts';
import { dayLabel, isSameDay } from '#core/format.ts';
import { Divider } from '#ui/talk/Divider.tsx';
import { isGroupedWith } from '../message/grouping.ts';
import { JoinMessage } from '../message/JoinMessage.tsx';
import { MemoMessageRow } from '../message/MessageRow.tsx';
import type { MessageActions } from '../message/messageActions.ts';
import type { People, Reader } from '../people.ts';

interface ListedMessageProps {
  readonly message: ChannelMessage;
  /** The message shown above it. */
  readonly previous: ChannelMessage | undefined;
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
  const shown =
    message.systemType === 'join' ? (
      <JoinMessage message={message} />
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
