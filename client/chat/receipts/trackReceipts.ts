import type { MessageBase, ReadReceiptEntry } from '#contract/chat/messages.ts';
import { createBackoff, PATIENT } from '#core/backoff.ts';
import { combineStops } from '#core/listeners.ts';
import {
  isForceNotify,
  isUserActive,
  MIN_VISIBLE_MS,
  subscribeUserActive,
} from '#core/notifications/focus.ts';
import { isBlocked } from '#core/people/blocks.ts';
import { isOnScreen } from './isOnScreen.ts';

const LOAD_MS = 5_000;
const CHECK_MS = 1_000;
/** Tracking restarts with every message. This delay avoids checks and requests while many arrive. */
const START_DELAY_MS = 150;
/** Maximum number of messages in one request. */
const BATCH = 100;

/** Stores the receipts of a conversation. Both functions resolve to null while offline. */
export type ReceiptKeeper = {
  load(messageIds: readonly number[]): Promise<readonly ReadReceiptEntry[] | null>;
  record(messageIds: readonly number[]): Promise<true | null>;
  /** Ids that are already recorded. They are not checked again, however often tracking restarts. */
  readonly recorded: Set<number>;
};

export type TrackedList = {
  readonly keeper: ReceiptKeeper;
  readonly messages: readonly Pick<MessageBase, 'id' | 'authorId'>[];
  readonly readerId: string;
  /** The scrolling element. Each message in it has its id as `data-mid`, or as `data-room-message` in a 3D room. */
  readonly list: HTMLElement;
  /** True if the list is shown beside a call. Its messages count as seen even while the call covers everything else. */
  readonly isForced: boolean;
  onReceipts(entries: readonly ReadReceiptEntry[]): void;
};

const getMessageId = ({ dataset }: HTMLElement) => Number(dataset.mid ?? dataset.roomMessage);

const batches = (ids: readonly number[]): readonly (readonly number[])[] =>
  Array.from({ length: Math.ceil(ids.length / BATCH) }, (_, index) =>
    ids.slice(index * BATCH, (index + 1) * BATCH),
  );

/**
 * Returns a function that calls `run`, except while `run` is still running or during the pause after a failure. The
 * pause gets longer each time.
 */
function runOnceAtATime(what: string, run: () => Promise<void>) {
  const pauses = createBackoff(CHECK_MS, PATIENT);
  let isRunning = false;
  const call = async () => {
    if (isRunning) return;
    isRunning = true;
    try {
      await run();
      pauses.reset();
    } catch (error) {
      console.error(`Unable to ${what} message read receipts`, error);
      await pauses.pause();
    }
    isRunning = false;
  };
  return Object.assign(call, { stop: pauses.stop });
}

/**
 * Records which of other people's messages the reader really sees, and loads who has seen the reader's own. Returns
 * a function that stops it.
 */
export function trackReceipts({ keeper, messages, readerId, list, ...rest }: TrackedList): () => void {
  const { isForced, onReceipts } = rest;
  let isAlive = true;
  const ownIds = messages.filter(({ authorId }) => authorId === readerId).map(({ id }) => id);
  /** Author ids of messages that the reader has not seen yet, by message id. */
  const unseen = new Map(
    messages
      .filter(({ id, authorId }) => authorId !== readerId && !keeper.recorded.has(id))
      .map(({ id, authorId }) => [id, authorId]),
  );
  /** People whom the reader has blocked must not learn that their messages were seen. */
  const canReport = (id: number) => {
    const authorId = unseen.get(id);
    return authorId !== undefined && !isBlocked(authorId);
  };

  const load = runOnceAtATime('load', async () => {
    if (ownIds.length === 0) return;
    const entries: ReadReceiptEntry[] = [];
    for (const ids of batches(ownIds)) {
      const answer = await keeper.load(ids);
      if (!isAlive || !answer) return;
      entries.push(...answer);
    }
    onReceipts(entries);
  });

  let isLooking = isUserActive();
  let returnTimer: ReturnType<typeof setTimeout> | undefined;
  const recordSeen = runOnceAtATime('record', async () => {
    if (unseen.size === 0 || !isLooking || (isForceNotify() && !isForced)) return;
    const seen = [...list.querySelectorAll<HTMLElement>('[data-mid], [data-room-message]')]
      .filter(row => !row.matches('[data-quiet]') && canReport(getMessageId(row)) && isOnScreen(row, list))
      .map(getMessageId);
    for (const ids of batches([...new Set(seen)])) {
      if (!isAlive || (await keeper.record(ids)) === null) return;
      for (const id of ids) {
        unseen.delete(id);
        keeper.recorded.add(id);
      }
    }
  });

  let frame = 0;
  const recordInNextFrame = () => {
    cancelAnimationFrame(frame);
    frame = requestAnimationFrame(recordSeen);
  };
  list.addEventListener('scroll', recordInNextFrame, { passive: true });
  window.addEventListener('resize', recordInNextFrame);
  const timers = [setInterval(load, LOAD_MS), setInterval(recordSeen, CHECK_MS)];
  const startTimer = setTimeout(() => {
    load();
    recordSeen();
  }, START_DELAY_MS);
  return combineStops([
    subscribeUserActive(isHere => {
      clearTimeout(returnTimer);
      isLooking = false;
      if (!isHere) return;
      load();
      returnTimer = setTimeout(() => {
        isLooking = true;
        recordSeen();
      }, MIN_VISIBLE_MS);
    }),
    load.stop,
    recordSeen.stop,
    () => {
      isAlive = false;
      clearTimeout(startTimer);
      clearTimeout(returnTimer);
      cancelAnimationFrame(frame);
      list.removeEventListener('scroll', recordInNextFrame);
      window.removeEventListener('resize', recordInNextFrame);
      for (const timer of timers) clearInterval(timer);
    },
  ]);
}
