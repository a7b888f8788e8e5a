/*
 * Connects the read receipts of the current conversation to its messages. `ReceiptTracker` keeps
 * the receipts up to date and `MessageReceipt` shows those of one message. They meet only in the
 * shared receipts store, where both use the conversation's id as the key.
 */
import { type RefObject, useMemo } from 'react';
import type { Message } from '#core/messages/conversation.ts';
import { useConversation } from '../conversationContext.ts';
import type { People } from '../people.ts';
import { ReadReceipt } from './ReadReceipt.tsx';
import { getReceiptKeeper, useReadReceipts, useReceiptsIn } from './useReadReceipts.ts';

type ReceiptTrackerProps = {
  readonly list: RefObject<HTMLElement | null>;
  readonly messages: readonly Message[];
  readonly readerId: string;
  readonly isForced: boolean;
};

/** Tracks the read receipts of the current conversation. Renders nothing. */
export function ReceiptTracker(props: ReceiptTrackerProps) {
  const conversation = useConversation();
  // A new keeper starts with an empty `recorded` set and restarts tracking, so it must not be
  // created in every render.
  const keeper = useMemo(() => getReceiptKeeper(conversation), [conversation]);
  useReadReceipts({ ...props, chatKey: conversation.id, keeper });
  return null;
}

type MessageReceiptProps = {
  readonly messageId: number;
  readonly people: People;
};

export function MessageReceipt({ messageId, people }: MessageReceiptProps) {
  const receipts = useReceiptsIn(useConversation().id);
  const readers = useMemo(() => receipts.filter(one => one.messageId === messageId), [receipts, messageId]);
  return <ReadReceipt readers={readers} people={people} />;
}
