type Numbered = { readonly id: number };
type Loaded = readonly Numbered[];

/** A conversation opens with its newest messages. The others get their rows when one scrolls up. */
const ROWS_AT_OPENING = 20;
/** Above the first unread message there is something to scroll up to. */
const ROWS_ABOVE_MARK = 10;
/** So many new rows fit into a frame. A flood of messages comes in portions. */
const ROWS_A_FRAME = 10;
/** Who reads along at the end needs no more rows than this … */
const MOST_ROWS = 200;
/** … and then keeps this many. What was above comes back when it is scrolled to. */
const ROWS_KEPT = 150;
const ROWS_BACK = 50;

/** Which of the loaded messages have rows: those with ids from `first` to `last`. */
export type Part = { readonly first: number; readonly last: number };

/** What a conversation opens with. The first unread message, if there is one, is among it. */
export function newest(loaded: Loaded, markId: number | null = null): Part {
  const mark = markId === null ? loaded.length : loaded.findIndex(({ id }) => id >= markId);
  const index = Math.min(loaded.length - ROWS_AT_OPENING, mark - ROWS_ABOVE_MARK);
  return { first: (index > 0 && loaded[index]?.id) || 0, last: loaded.at(-1)?.id ?? 0 };
}

/** Gives the loaded list itself when all of it is shown. */
export function shownOf<Message extends Numbered>(
  loaded: readonly Message[],
  { first, last }: Part,
): readonly Message[] {
  const from = loaded.findIndex(({ id }) => id >= first);
  const to = loaded.findLastIndex(({ id }) => id <= last) + 1;
  return from === 0 && to === loaded.length ? loaded : loaded.slice(Math.max(0, from), to);
}

/** Lets up to `most` new messages in. While the end is read, rows far above go. */
export function withNewer(loaded: Loaded, part: Part, isAtEnd: boolean, most = ROWS_A_FRAME): Part {
  const shown = shownOf(loaded, part);
  const known = loaded.findLastIndex(({ id }) => id <= part.last) + 1;
  const end = Math.min(known + most, loaded.length);
  const isTooLong = isAtEnd && shown.length + end - known > MOST_ROWS;
  return {
    first: (isTooLong && loaded[end - ROWS_KEPT]?.id) || part.first,
    last: loaded[end - 1]?.id ?? part.last,
  };
}

/** Goes back to a message and some before it. Gives null when all of that is shown already. */
export function withOlder(loaded: Loaded, part: Part, messageId = part.first - 1): Part | null {
  const index = loaded.findLastIndex(({ id }) => id <= messageId) - ROWS_BACK + 1;
  const first = index > 0 ? (loaded[index]?.id ?? 0) : 0;
  return first < part.first ? { ...part, first } : null;
}
