import type { MessageBase, ReadReceiptEntry } from '#contract/chat/messages.ts';
import { together } from '#core/listeners.ts';
import { isForceNotify, isUserHere, onUserHere } from '#core/notifications/focus.ts';
import { isOnScreen } from './isOnScreen.ts';

const LOAD_MS = 5_000;
const LOOK_MS = 1_000;
/** The tracking begins anew with every message: while many arrive, neither the rows nor the server are asked. */
const SETTLED_MS = 150;
/** So many messages can be named in one request. */
const BATCH = 100;

/** Where the receipts of a conversation are stored. Both give null while it cannot be asked. */
export type ReceiptKeeper = {
  load(messageIds: readonly number[]): Promise<readonly ReadReceiptEntry[] | null>;
  record(messageIds: readonly number[]): Promise<true | null>;
  /** What it has recorded: nobody looks for that again, however often the tracking begins anew. */
  readonly recorded: Set<number>;
};

export type TrackedList = {
  readonly keeper: ReceiptKeeper;
  readonly messages: readonly Pick<MessageBase, 'id' | 'authorId'>[];
  readonly readerId: string;
  /** What scrolls. Each message in it carries its id as `data-mid`, in a 3D room as `data-room-message`. */
  readonly list: HTMLElement;
  /** What the list shows is seen even while a call covers everything else: it lies beside that call. */
  readonly isForced: boolean;
  onReceipts(entries: readonly ReadReceiptEntry[]): void;
};

const idOf = ({ dataset }: HTMLElement) => Number(dataset.mid ?? dataset.roomMessage);

const batches = (ids: readonly number[]): readonly (readonly number[])[] =>
  Array.from({ length: Math.ceil(ids.length / BATCH) }, (_, index) =>
    ids.slice(index * BATCH, (index + 1) * BATCH),
  );

/** One run at a time: calls meanwhile are dropped. */
function unlessRunning(run: () => Promise<void>): () => void {
  let isRunning = false;
  return async () => {
    if (isRunning) return;
    isRunning = true;
    await run();
    isRunning = false;
  };
}

/** Tells which of other people's messages the reader really sees, and hears who has seen theirs. Gives the end. */
export function trackReceipts({ keeper, messages, readerId, list, ...rest }: TrackedList): () => void {
  const { isForced, onReceipts } = rest;
  let isAlive = true;
  const ownIds = messages.filter(({ authorId }) => authorId === readerId).map(({ id }) => id);
  const unseen = new Set(
    messages
      .filter(({ id, authorId }) => authorId !== readerId && !keeper.recorded.has(id))
      .map(({ id }) => id),
  );

  const load = unlessRunning(async () => {
    if (ownIds.length === 0) return;
    try {
      const entries: ReadReceiptEntry[] = [];
      for (const ids of batches(ownIds)) {
        const answer = await keeper.load(ids);
        if (!isAlive || !answer) return;
        entries.push(...answer);
      }
      onReceipts(entries);
    } catch (error) {
      console.error('Unable to load message read receipts', error);
    }
  });

  const look = unlessRunning(async () => {
    if (unseen.size === 0 || !isUserHere() || (isForceNotify() && !isForced)) return;
    const seen = [...list.querySelectorAll<HTMLElement>('[data-mid], [data-room-message]')]
      // What is covered was not seen, least of all by somebody who has blocked its author.
      .filter(row => !row.matches('[data-quiet]') && unseen.has(idOf(row)) && isOnScreen(row, list))
      .map(idOf);
    try {
      for (const ids of batches([...new Set(seen)])) {
        if (!isAlive || (await keeper.record(ids)) === null) return;
        for (const id of ids) {
          unseen.delete(id);
          keeper.recorded.add(id);
        }
      }
    } catch (error) {
      console.error('Unable to record message read receipts', error);
    }
  });

  let frame = 0;
  const lookInNextFrame = () => {
    cancelAnimationFrame(frame);
    frame = requestAnimationFrame(look);
  };
  list.addEventListener('scroll', lookInNextFrame, { passive: true });
  window.addEventListener('resize', lookInNextFrame);
  const timers = [setInterval(load, LOAD_MS), setInterval(look, LOOK_MS)];
  const settled = setTimeout(() => {
    load();
    look();
  }, SETTLED_MS);
  return together([
    onUserHere(isHere => {
      if (!isHere) return;
      load();
      look();
    }),
    () => {
      isAlive = false;
      clearTimeout(settled);
      cancelAnimationFrame(frame);
      list.removeEventListener('scroll', lookInNextFrame);
      window.removeEventListener('resize', lookInNextFrame);
      for (const timer of timers) clearInterval(timer);
    },
  ]);
}
