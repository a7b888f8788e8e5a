import type { ReplyReference } from '#contract/chat/messages.ts';
import { reuseEqualItems } from '../records/equalRecords.ts';

export type MessageWithId = Partial<ReplyReference> & {
  readonly id: number;
  readonly content?: string;
  readonly replyCount?: number;
};

/** The loaded messages of each chat, ascending by id, and whether they include the oldest one. */
export type Histories<Message> = {
  readonly lists: Readonly<Record<string, readonly Message[]>>;
  readonly complete: Readonly<Record<string, boolean>>;
};

/** A part of a history, as the server sends it: all messages with ids from `from` to `to`. */
export type Page<Message> = {
  readonly messages: readonly Message[];
  /** 0 if there are no older messages. */
  readonly from: number;
  readonly to: number;
};

/** A change to a message: new values for some of its fields, or null if it was deleted. */
export type Change<Message> = { readonly id: number; readonly values: Partial<Message> | null };

/** A list that isn't on screen is cut when it grows longer than this. */
const INACTIVE_LIMIT = 200;
const LENGTH_AFTER_CUT = 150;
/** Number of messages that a list keeps when another chat is opened. */
const LENGTH_AFTER_LEAVING = 50;

/** Replaces a part of the list with a page from the server. Messages that are missing in the page have been deleted. */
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

/** Cuts a long list to the part that someone reading at its end may still see. */
export const keepNewest = <Message>(list: readonly Message[]): readonly Message[] =>
  list.length > LENGTH_AFTER_CUT ? list.slice(-LENGTH_AFTER_CUT) : list;

/**
 * Adds a message that has just arrived. If a page already contained it, the new copy replaces the old one. A list that
 * isn't on screen is cut when it grows too long.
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

/** Replies quote the original message, so they change when it is edited or deleted. */
function changeQuotes<Message extends MessageWithId>(
  list: readonly Message[],
  { id, values }: Change<Message>,
): readonly Message[] {
  if (values && values.content === undefined) return list;
  if (!list.some(({ replyToId }) => replyToId === id)) return list;
  const quote = values ? { replyToContent: values.content } : { replyToAuthor: null, replyToContent: null };
  return list.map(message => (message.replyToId === id ? { ...message, ...quote } : message));
}

/** Returns the same list if it contains neither the message nor a reply to it. */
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
 * Sets the number of replies to each message. Replies are newer than their message, so all of them are loaded, too. Adding
 * 1 for each new reply would count it twice if the server's number already includes it.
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

/** Applies a change to the lists of all chats. Most of them don't contain the message, and stay the same objects. */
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

/** Cuts all lists except the active one to their newest messages. Returns null if none was too long. */
export function trimInactiveLists<Message>(
  { lists, complete }: Histories<Message>,
  activeId: string | null,
): Histories<Message> | null {
  const tooLong = Object.entries(lists).filter(
    ([id, list]) => id !== activeId && list.length > LENGTH_AFTER_LEAVING,
  );
  if (tooLong.length === 0) return null;
  return {
    lists: {
      ...lists,
      ...Object.fromEntries(tooLong.map(([id, list]) => [id, list.slice(-LENGTH_AFTER_LEAVING)])),
    },
    complete: { ...complete, ...Object.fromEntries(tooLong.map(([id]) => [id, false])) },
  };
}
