import type { ReplyReference } from '#contract/talk/messages.ts';
import { keepSame } from '../sameRecords.ts';

/** The rules for lists of messages: the same for channels and for direct conversations. */

export type Numbered = Partial<ReplyReference> & { readonly id: number; readonly content?: string };

/** The loaded messages of each channel or conversation, ascending by id, and whether the oldest one is among them. */
export type Histories<Message> = {
  readonly lists: Readonly<Record<string, readonly Message[]>>;
  readonly complete: Readonly<Record<string, boolean>>;
};

/** What the server answers when asked for a part of a history. */
export type Page<Message> = {
  readonly messages: readonly Message[];
  /** There is nothing older. */
  readonly reachesStart: boolean;
};

/** What became of a message: other values for some of its fields, or null when it was deleted. */
export type Change<Message> = { readonly id: number; readonly values: Partial<Message> | null };

/** A list that is not on screen may grow to this length … */
const INACTIVE_LIMIT = 200;
/** … and then keeps this many. */
const INACTIVE_KEPT = 150;
/** What a list keeps when another one comes on screen. */
const LEFT_BEHIND_KEPT = 50;

function joined<Message extends Numbered>(
  list: readonly Message[],
  kept: readonly Message[],
  page: readonly Message[],
): readonly Message[] {
  return keepSame(
    list,
    [...kept, ...page].sort((one, other) => one.id - other.id),
  );
}

/** A page replaces what was loaded of its range of ids. */
export function mergeMessages<Message extends Numbered>(
  list: readonly Message[],
  page: readonly Message[],
): readonly Message[] {
  const lowest = page[0]?.id;
  const highest = page.at(-1)?.id;
  if (lowest === undefined || highest === undefined) return list;
  const outside = list.filter(({ id }) => id < lowest || id > highest);
  return joined(list, outside, page);
}

/**
 * Takes the newest page in. `newestWhenAsked` is the newest message that was loaded when the page was asked for: up to
 * there, what the page does not tell of has been deleted. `lastBeforeGap` is the newest one known to have come without a
 * gap. When the page does not reach back to it, the messages before the gap are dropped: in between, a hole would stay
 * that no scrolling fills.
 */
export function mergeNewestPage<Message extends Numbered>(
  list: readonly Message[],
  { messages, reachesStart }: Page<Message>,
  newestWhenAsked: number,
  lastBeforeGap = newestWhenAsked,
): { readonly list: readonly Message[]; readonly hasGap: boolean } {
  const lowest = reachesStart ? 0 : (messages[0]?.id ?? 0);
  const highest = Math.max(messages.at(-1)?.id ?? 0, newestWhenAsked);
  const hasGap = lowest > lastBeforeGap;
  const outside = list.filter(({ id }) => id > highest || (id < lowest && !hasGap));
  return { list: joined(list, outside, messages), hasGap };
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
  if (list[before]?.id === message.id) {
    return { list: keepSame(list, list.with(before, message)), wasCut: false };
  }
  const longer = list.toSpliced(before + 1, 0, message);
  const wasCut = !isActive && longer.length > INACTIVE_LIMIT;
  return { list: wasCut ? longer.slice(-INACTIVE_KEPT) : longer, wasCut };
}

/** Answers quote the message they answer, so a changed text or a deleted message changes them too. */
function changeQuotes<Message extends Numbered>(
  list: readonly Message[],
  { id, values }: Change<Message>,
): readonly Message[] {
  if (values && values.content === undefined) return list;
  if (!list.some(({ replyToId }) => replyToId === id)) return list;
  const quote = values ? { replyToContent: values.content } : { replyToAuthor: null, replyToContent: null };
  return list.map(message => (message.replyToId === id ? { ...message, ...quote } : message));
}

/** Gives the same list when neither the message nor an answer to it is there. */
export function changeMessage<Message extends Numbered>(
  before: readonly Message[],
  change: Change<Message>,
): readonly Message[] {
  const { id, values } = change;
  const list = changeQuotes(before, change);
  const index = list.findIndex(message => message.id === id);
  const message = list[index];
  if (!message) return list;
  return values ? list.with(index, { ...message, ...values }) : list.toSpliced(index, 1);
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
