import { type RefObject, useEffect, useEffectEvent } from 'react';
import { create } from 'zustand';
import type { ReadReceiptEntry } from '#contract/chat/messages.ts';
import type { Conversation } from '#core/messages/conversation.ts';
import { reuseIfEqual } from '#core/records/equalRecords.ts';
import { api } from '#core/requests/api.ts';
import { type ReceiptKeeper, type TrackedList, trackReceipts } from './trackReceipts.ts';

const NO_RECEIPTS: readonly ReadReceiptEntry[] = [];

/** Receipts by list. `chatKey` identifies the list. */
const useReceipts = create<Readonly<Record<string, readonly ReadReceiptEntry[]>>>()(() => ({}));

/** Loads and records the receipts of a conversation. Does neither while offline. */
export const getReceiptKeeper = ({ kind, id, state }: Conversation): ReceiptKeeper => ({
  load: async ids => (state().connected ? api.getReceipts(kind, id, ids) : null),
  async record(ids) {
    if (!state().connected) return null;
    await api.recordReceipts(kind, id, ids);
    return true;
  },
  recorded: new Set(),
});

type ReadReceiptsProps = Omit<TrackedList, 'list' | 'onReceipts'> & {
  /** Identifies the list. Its receipts are never shown in another one. */
  readonly chatKey: string;
  readonly list: RefObject<HTMLElement | null>;
};

/** Tracks the receipts of a list of messages while it is on screen. `keeper` must stay the same object. */
export function useReadReceipts({ chatKey, list, ...tracked }: ReadReceiptsProps): void {
  const { keeper, messages, readerId, isForced } = tracked;
  // Restart only if ids or authors change, because changes to texts and reactions don't affect receipts.
  const whose = messages.map(({ id, authorId }) => `${id} ${authorId}`).join();
  const track = useEffectEvent((element: HTMLElement) =>
    trackReceipts({
      ...tracked,
      list: element,
      onReceipts: entries =>
        useReceipts.setState(receipts => ({
          [chatKey]: reuseIfEqual(receipts[chatKey] ?? NO_RECEIPTS, entries),
        })),
    }),
  );
  // biome-ignore lint/correctness/useExhaustiveDependencies: tracking restarts when any of these changes
  useEffect(
    () => (list.current ? track(list.current) : undefined),
    [list, chatKey, keeper, readerId, isForced, whose],
  );
}

export const useReceiptsIn = (chatKey: string): readonly ReadReceiptEntry[] =>
  useReceipts(receipts => receipts[chatKey] ?? NO_RECEIPTS);
