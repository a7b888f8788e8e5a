/**
 * Decides what keeps its place on screen, the end of the conversation or a row, while messages and images arrive and the
 * user scrolls, clicks or types. `keepScroll` measures the list, calls these functions, and scrolls.
 */

/** A message, and the distance of its row from the top of the list. */
export type HeldRow = { readonly id: number; readonly top: number };

/** Measurements of the list at one moment. Heights are in pixels. */
export type ListMeasurements = {
  /** The last message's id, or 0 if there is none. */
  readonly newestId: number;
  /** Height of the whole content. */
  readonly height: number;
  /** Height of the visible part. It shrinks when a phone's keyboard opens, or an error is shown below. */
  readonly view: number;
  /** Height of the content below the visible part. */
  readonly toEnd: number;
  /** True if a text field has the focus, in the list or elsewhere. */
  readonly isWriting: boolean;
  /** True if a message shows its action bar. */
  readonly hasButtons: boolean;
};

export type ScrollState = {
  /**
   * The part of the list that keeps its place:
   * - at the end of a conversation, the end, so that new messages come into view;
   * - further up, the first row in view, until the user scrolls;
   * - after a jump to a row near the end, that row, until the next message arrives. Then the list goes to the end.
   */
  readonly anchor: 'end' | (HeldRow & { readonly until: 'scroll' | 'message' });
  /**
   * The row under the pressed mouse button, or the one whose action bar was opened by a long press. At the
   * end of a conversation, this row keeps its place instead of the end, until the mouse is released or a
   * button of the bar is chosen.
   */
  readonly pressed: (HeldRow & { readonly until: 'release' | 'choice' }) | null;
  /**
   * The list when it was last scrolled into place. Not updated while a pressed row keeps its place, so that the
   * list catches up afterwards.
   */
  readonly last: ListMeasurements;
};

export const UNOPENED: ScrollState = {
  anchor: 'end',
  pressed: null,
  last: { newestId: 0, height: 0, view: 0, toEnd: 0, isWriting: false, hasButtons: false },
};

/** Maximum distance from the end, in pixels, that still counts as the end. */
const NEAR_END = 80;

/** True if the list scrolls to the end when the next message arrives. */
export const followsEnd = ({ anchor }: ScrollState): boolean => anchor === 'end' || anchor.until !== 'scroll';

/**
 * Returns the part of the list that keeps its place right now: the anchor or, at the end of a conversation, the pressed row
 * if there is one.
 */
export const getEffectiveAnchor = (state: ScrollState): 'end' | HeldRow =>
  (followsEnd(state) && state.pressed) || state.anchor;

/** Returns the state after the content or the height of the list has changed. */
export function afterChange(state: ScrollState, now: ListMeasurements): ScrollState {
  const { last } = state;
  // Releases the row when its action bar has closed, or when turning a phone may have moved it.
  const hasChosen = state.pressed?.until === 'choice' && (!now.hasButtons || now.view !== last.view);
  const pressed = hasChosen ? null : state.pressed;
  // Messages that arrive during a press come into view after it.
  if (followsEnd(state) && pressed) return { ...state, pressed };
  const hasNews = last.newestId > 0 && now.newestId > last.newestId;
  // When the keyboard opens for a reply, show the end above it, not just the first unread message.
  const isReplying = now.isWriting && now.view < last.view;
  const anchor = followsEnd(state) && (hasNews || isReplying) ? 'end' : state.anchor;
  return { anchor, pressed, last: now };
}

/**
 * True if the browser has scrolled, not the user. Browsers do this when the list gets shorter, or when something above
 * does, such as an image that turns out to be small. `by` is how far the list has scrolled down.
 */
export function isBrowserScroll(
  state: ScrollState,
  now: ListMeasurements,
  by: number,
  isTouched: boolean,
): boolean {
  const { pressed, last } = state;
  // Content that shrinks can pull the list to its end, even right after the user has scrolled up.
  if (!followsEnd(state)) return by < 0 && now.height < last.height && now.toEnd < 1;
  const isSame = now.height === last.height && now.view === last.view;
  return !isSame && !isTouched && !pressed;
}

/** Returns the state after the user has scrolled. `first` is the first row now in view. */
export function afterScroll(state: ScrollState, now: ListMeasurements, first: HeldRow | null): ScrollState {
  // Someone who was at the end still is, even if a message has just arrived below.
  const unseen = followsEnd(state) ? Math.max(0, now.height - state.last.height) : 0;
  const isAtEnd = now.toEnd - unseen < NEAR_END;
  return { ...state, anchor: isAtEnd || !first ? 'end' : { ...first, until: 'scroll' } };
}

/**
 * Returns the state in which this row keeps its place. `toEnd` is the height below the visible part once
 * the row is in that place.
 */
export const holdRow = (state: ScrollState, row: HeldRow, toEnd: number): ScrollState => ({
  ...state,
  anchor: { ...row, until: toEnd < NEAR_END ? 'message' : 'scroll' },
});

/** Where a smooth scroll to `target` starts: at most `length` away from it. */
export const smoothScrollStart = (from: number, target: number, length: number): number =>
  Math.min(Math.max(from, target - length), target + length);
