import { keepSame } from '../sameRecords.ts';

/** The rules for lists of messages: the same for channels and for direct conversations. */

type Numbered = { readonly id: number };

/** The loaded messages of each channel or conversation, ascending by id, and whether the oldest one is among them. */
export type Histories<Message> = {
  readonly lists: Readonly<Record<string, readonly Message[]>>;
  readonly complete: Readonly<Record<string, boolean>>;
};

/** The server answers at most this many messages at once. */
export const PAGE_SIZE = 50;
/** A list that is not on screen may grow to this length … */
const INACTIVE_LIMIT = 200;
/** … and then keeps this many. */
const INACTIVE_KEPT = 150;
/** What a list keeps when another one comes on screen. */
const LEFT_BEHIND_KEPT = 50;

/** A page replaces what was loaded of its range of ids. */
export function mergeMessages<Message extends Numbered>(
  list: readonly Message[],
  page: readonly Message[],
): readonly Message[] {
  const lowest = page[0]?.id;
  const highest = page.at(-1)?.id;
  if (lowest === undefined || highest === undefined) return list;
  const outside = list.filter(({ id }) => id < lowest || id > highest);
  return keepSame(
    list,
    [...outside, ...page].sort((one, other) => one.id - other.id),
  );
}

/**
 * Takes the newest page in. When more was missed than a page holds, the messages from before the gap are dropped: in
 * between, a hole would stay that no scrolling fills. `lastBeforeGap` is the newest message that is known to have
 * come without a gap.
 */
export function mergeNewestPage<Message extends Numbered>(
  list: readonly Message[],
  page: readonly Message[],
  lastBeforeGap = list.at(-1)?.id ?? 0,
): { readonly list: readonly Message[]; readonly hasGap: boolean } {
  const hasGap = page.length >= PAGE_SIZE && list.length > 0 && (page[0]?.id ?? 0) > lastBeforeGap;
  const joined = hasGap ? list.filter(({ id }) => id > lastBeforeGap) : list;
  return { list: mergeMessages(joined, page), hasGap };
}

/**
 * Adds a message that has just arrived. A history page may have brought it already: then it takes its own place again.
 * A list that nobody looks at is cut when it grows too long.
 */
export function appendMessage<Message extends Numbered>(
  list: readonly Message[],
  message: Message,
  isActive: boolean,
): { readonly list: readonly Message[]; readonly wasCut: boolean } {
  const before = list.findLastIndex(({ id }) => id <= message.id);
  if (list[before]?.id === message.id) return { list: list.with(before, message), wasCut: false };
  const longer = list.toSpliced(before + 1, 0, message);
  const wasCut = !isActive && longer.length > INACTIVE_LIMIT;
  return { list: wasCut ? longer.slice(-INACTIVE_KEPT) : longer, wasCut };
}

/** Cuts every list but the active one to its newest messages. Gives null when none was too long. */
export function trimInactiveLists<Message>(
  { lists, complete }: Histories<Message>,
  activeId: string | null,
): Histories<Message> | null {
  const tooLong = Object.entries(lists).filter(
    ([id, list]) => id !== activeId && list.length > LEFT_BEHIND_KEPT,
  );
  if (tooLong.length === 0) return null;
  return {
    lists: {
      ...lists,
      ...Object.fromEntries(tooLong.map(([id, list]) => [id, list.slice(-LEFT_BEHIND_KEPT)])),
    },
    complete: { ...complete, ...Object.fromEntries(tooLong.map(([id]) => [id, false])) },
  };
}
