import type { ReplyReference } from '#contract/chat/messages.ts';
import { reuseEqualItems } from '../records/equalRecords.ts';

/** The rules for lists of messages: the same for channels and for direct conversations. */

export type MessageWithId = Partial<ReplyReference> & {
  readonly id: number;
  readonly content?: string;
  readonly replyCount?: number;
};

/** The loaded messages of each channel or conversation, ascending by id, and whether the oldest one is among them. */
export type Histories<Message> = {
  readonly lists: Readonly<Record<string, readonly Message[]>>;
  readonly complete: Readonly<Record<string, boolean>>;
};

/** What the server answers when asked for a part of a history: all messages with ids from `from` to `to`. */
export type Page<Message> = {
  readonly messages: readonly Message[];
  /** 0 when there is nothing older. */
  readonly from: number;
  readonly to: number;
};

/** What became of a message: other values for some of its fields, or null when it was deleted. */
export type Change<Message> = { readonly id: number; readonly values: Partial<Message> | null };

/** A list that is not on screen may grow to this length … */
const INACTIVE_LIMIT = 200;
/** … and then keeps this many. */
const KEPT = 150;
/** What a list keeps when another one comes on screen. */
const LEFT_BEHIND_KEPT = 50;

/** A page replaces what was loaded of its range: what it does not tell of has been deleted. */
export function mergePage<Message extends MessageWithId>(
  list: readonly Message[],
  { messages, from, to }: Page<Message>,
): readonly Message[] {
  const outside = list.filter(({ id }) => id < from || id > to);
  return reuseEqualItems(
    list,
    [...outside, ...messages].sort((one, other) => one.id - other.id),
  );
}

/** Of a long list, the part that somebody who reads along at its end may still see. */
export const keepNewest = <Message>(list: readonly Message[]): readonly Message[] =>
  list.length > KEPT ? list.slice(-KEPT) : list;

/**
 * Adds a message that has just arrived. A history page may have brought it already: then it takes its own place again.
 * A list that nobody looks at is cut when it grows too long.
 */
export function appendMessage<Message extends MessageWithId>(
  list: readonly Message[],
  message: Message,
  isActive: boolean,
): { readonly list: readonly Message[]; readonly wasCut: boolean } {
  const before = list.findLastIndex(({ id }) => id <= message.id);
  if (list[before]?.id === message.id) {
    return { list: reuseEqualItems(list, list.with(before, message)), wasCut: false };
  }
  const longer = list.toSpliced(before + 1, 0, message);
  const wasCut = !isActive && longer.length > INACTIVE_LIMIT;
  return { list: wasCut ? keepNewest(longer) : longer, wasCut };
}

/** Answers quote the message they answer, so a changed text or a deleted message changes them too. */
function changeQuotes<Message extends MessageWithId>(
  list: readonly Message[],
  { id, values }: Change<Message>,
): readonly Message[] {
  if (values && values.content === undefined) return list;
  if (!list.some(({ replyToId }) => replyToId === id)) return list;
  const quote = values ? { replyToContent: values.content } : { replyToAuthor: null, replyToContent: null };
  return list.map(message => (message.replyToId === id ? { ...message, ...quote } : message));
}

/** Gives the same list when neither the message nor an answer to it is there. */
export function changeMessage<Message extends MessageWithId>(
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

/**
 * Counts the answers to each message. They come later than what they answer, so all of them are loaded as well. Adding
 * them up as they come would count those twice that a page has told of before.
 */
export function addReplyCounts<Message extends MessageWithId>(list: readonly Message[]): readonly Message[] {
  const counts = new Map<number, number>();
  for (const { replyToId } of list) {
    if (replyToId) counts.set(replyToId, (counts.get(replyToId) ?? 0) + 1);
  }
  const isRight = ({ id, replyCount = 0 }: Message) => replyCount === (counts.get(id) ?? 0);
  if (list.every(isRight)) return list;
  return list.map(message =>
    isRight(message) ? message : { ...message, replyCount: counts.get(message.id) ?? 0 },
  );
}

/** The same for lists by chat, of which hardly any holds the message. */
export function changeInAllLists<Message extends MessageWithId>(
  lists: Histories<Message>['lists'],
  change: Change<Message>,
): Histories<Message>['lists'] {
  const changed = Object.entries(lists).flatMap(([chatId, list]) => {
    const next = changeMessage(list, change);
    return next === list ? [] : [[chatId, next] as const];
  });
  return changed.length === 0 ? lists : { ...lists, ...Object.fromEntries(changed) };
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
