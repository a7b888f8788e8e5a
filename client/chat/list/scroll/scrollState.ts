/**
 * The first unread message of a channel that has just been opened, where the NEW line belongs. There is none when
 * everything is read, or when the messages loaded do not reach back to a read one. `counts` tells
 * which messages can be unread: not the reader's own, written on another device, for example.
 */
export function unreadMark<Said extends { readonly id: number }>(
  messages: readonly Said[],
  unread: number,
  counts: (message: Said) => boolean,
): number | null {
  const first = unread > 0 && messages.filter(counts).at(-unread);
  return first && first !== messages[0] ? first.id : null;
}

/** The decisions about what a conversation shows when it grows above, below or inside. */

/** A message, and how far the top of its row lies below the top of the list. */
export type HeldRow = { readonly id: number; readonly top: number };

export type ScrollState = {
  /** New messages pull the list to its end. */
  readonly follows: boolean;
  /** Stays where it is while anything else changes its height. When there is none, the end does. */
  readonly row: HeldRow | null;
};

export const AT_END: ScrollState = { follows: true, row: null };

/** This near to the end counts as there. */
const NEAR_END = 80;

/**
 * Where the list was scrolled to. Browsers scroll too, when the text field below shrinks: a list that was at its end then
 * still is, even if a message has come in the same moment. Of that, `unseen` is the height.
 */
export const scrolledTo = (toEnd: number, firstRow: HeldRow | null, unseen = 0): ScrollState =>
  toEnd - Math.max(0, unseen) < NEAR_END ? AT_END : { follows: false, row: firstRow };

/** A row that was gone to. Where it already shows the end, new messages still pull. */
export const wentTo = (row: HeldRow, toEnd: number): ScrollState => ({ follows: toEnd < NEAR_END, row });

/** After a new message at the end. */
export const withNewMessage = (state: ScrollState): ScrollState => (state.follows ? AT_END : state);

/** Where a glide to `target` begins, at most `length` away from it. */
export const glideStart = (from: number, target: number, length: number): number =>
  Math.min(Math.max(from, target - length), target + length);
