type Numbered = { readonly id: number };
type Loaded = readonly Numbered[];

/** Number of rows when a conversation opens. The others are added when the user scrolls up. */
const ROWS_AT_OPENING = 20;
/** Rows above the first unread message, so that there is something to scroll up to. */
const ROWS_ABOVE_UNREAD = 10;
/** Maximum number of new rows per frame, for when many messages arrive together. */
const ROWS_A_FRAME = 10;
/** Maximum number of rows while the user reads at the end. Beyond that, the oldest rows are dropped. */
const MAX_ROWS = 200;
/** Number of rows that are left after dropping the oldest. The others return when the user scrolls up. */
const ROWS_KEPT = 150;
const ROWS_BACK = 50;

/** The range of loaded messages that have rows, by id. Both ends are included. */
export type RenderedRange = { readonly first: number; readonly last: number };

/** Returns the range of messages that a conversation opens with. It includes the first unread message, if there is one. */
export function getNewestRange(loaded: Loaded, firstUnreadId: number | null = null): RenderedRange {
  const firstUnread =
    firstUnreadId === null ? loaded.length : loaded.findIndex(({ id }) => id >= firstUnreadId);
  const index = Math.min(loaded.length - ROWS_AT_OPENING, firstUnread - ROWS_ABOVE_UNREAD);
  return { first: (index > 0 && loaded[index]?.id) || 0, last: loaded.at(-1)?.id ?? 0 };
}

/** Returns the loaded messages in a range, or the same array if the range covers all of it. */
export function getRendered<Message extends Numbered>(
  loaded: readonly Message[],
  { first, last }: RenderedRange,
): readonly Message[] {
  const from = loaded.findIndex(({ id }) => id >= first);
  const to = loaded.findLastIndex(({ id }) => id <= last) + 1;
  return from === 0 && to === loaded.length ? loaded : loaded.slice(Math.max(0, from), to);
}

/** Adds up to `most` new messages. While the user is at the end, drops rows far above. */
export function addNewer(
  loaded: Loaded,
  part: RenderedRange,
  isAtEnd: boolean,
  most = ROWS_A_FRAME,
): RenderedRange {
  const shown = getRendered(loaded, part);
  const firstNew = loaded.findLastIndex(({ id }) => id <= part.last) + 1;
  const end = Math.min(firstNew + most, loaded.length);
  const isTooLong = isAtEnd && shown.length + end - firstNew > MAX_ROWS;
  return {
    first: (isTooLong && loaded[end - ROWS_KEPT]?.id) || part.first,
    last: loaded[end - 1]?.id ?? part.last,
  };
}

/** Extends the range back to a message and some before it. Returns null if they are already shown. */
export function addOlder(
  loaded: Loaded,
  part: RenderedRange,
  messageId = part.first - 1,
): RenderedRange | null {
  const index = loaded.findLastIndex(({ id }) => id <= messageId) - ROWS_BACK + 1;
  const first = index > 0 ? (loaded[index]?.id ?? 0) : 0;
  return first < part.first ? { ...part, first } : null;
}
