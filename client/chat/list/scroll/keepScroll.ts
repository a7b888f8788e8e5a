import { createLatestCheck } from '#core/async.ts';
import { isTextField } from '#core/settings/keybinds.ts';
import { isReducedMotion } from '#core/settings/motion.ts';
import { ROW } from '../walkMessages.ts';

/** Distance from the top, in pixels, at which older messages are loaded. */
const NEAR_TOP = 80;

/** Maximum distance from the end, in pixels, that still counts as the end. */
const NEAR_END = 80;

type Events = {
  /** Called with true when the end comes into view, with false when it leaves it. */
  onFollow(follows: boolean): void;
  onNearTop(): void;
  /** Called when there is little or nothing to scroll. */
  onShort(): void;
};

export type ScrollKeeper = ReturnType<typeof keepScroll>;

export const getMessageId = (row: Element) => Number(row.getAttribute('data-mid'));

/**
 * Keeps the list where the user is reading while messages, older pages and images arrive. `content` is the only child of
 * `list` and holds the rows. Replaces the browser's scroll anchoring, which some browsers lack and which doesn't follow the
 * end. The list's style turns it off.
 */
export function keepScroll(
  list: HTMLElement,
  content: HTMLElement,
  { onFollow, onNearTop, onShort }: Events,
) {
  /** The row that keeps its place, and its distance from the top of the list. Null if the end keeps its place. */
  let anchor: { readonly id: number; readonly top: number } | null = null;
  /** True if the end is in view. New messages then scroll into view. */
  let isAtEnd = true;
  /** The last known `scrollTop`. */
  let lastTop = 0;
  /** The `scrollTop` at which the last scroll ends. Only differs from `lastTop` during a smooth scroll. */
  let target = 0;
  let lastHeight = 0;

  /** Distance to the end from a scroll position. */
  const toEnd = (from = list.scrollTop) => list.scrollHeight - list.clientHeight - from;
  const getTop = (row: Element) => row.getBoundingClientRect().top - list.getBoundingClientRect().top;
  const findRow = (test: (row: Element) => boolean) =>
    [...content.children].find(child => child.hasAttribute('data-mid') && test(child));
  /** The row of a message. If the message was deleted, the next row. */
  const findFrom = (messageId: number) => findRow(row => getMessageId(row) >= messageId);

  function checkEnd(from?: number): void {
    const wasAtEnd = isAtEnd;
    isAtEnd = toEnd(from) < NEAR_END;
    if (isAtEnd !== wasAtEnd) onFollow(isAtEnd);
  }

  function scrollTo(top: number, behavior: 'instant' | 'smooth' = 'instant'): void {
    target = Math.max(0, Math.min(top, toEnd(0)));
    list.scrollTo({ top: target, behavior: isReducedMotion() ? 'instant' : behavior });
    lastTop = list.scrollTop;
    checkEnd(target);
  }

  /** Keeps the first visible row in place, even at the end. */
  function hold(): void {
    const { top } = list.getBoundingClientRect();
    const row = findRow(row => row.getBoundingClientRect().bottom > top);
    anchor = row ? { id: getMessageId(row), top: getTop(row) } : null;
  }

  /** Returns how far to scroll to the end, or until the message that is being edited is at the top. */
  function getWayToEnd(): number {
    const edited = content.querySelector('textarea:focus')?.closest('[data-mid]');
    const above = edited ? getTop(edited) : -1;
    return Math.max(0, above > -1 ? Math.min(above, toEnd()) : toEnd());
  }

  /**
   * True while the user selects text, presses a button, or has opened the actions of a message with a long press. New messages
   * don't move these.
   */
  const isChoosing = () =>
    list.matches(':active') ||
    (matchMedia('(hover: none)').matches && content.querySelector('.action-bar') !== null);

  /** Scrolls back to the anchor after a change. Called before the change is painted. */
  function restore(): void {
    // A hidden list has no height.
    if (list.clientHeight === 0) return;
    if (!anchor && list.clientHeight === lastHeight && isChoosing()) return;
    const row = anchor && findFrom(anchor.id);
    const moved = anchor && row ? getTop(row) - anchor.top : getWayToEnd();
    if (Math.abs(moved) >= 0.5) scrollTo(list.scrollTop + moved);
    else checkEnd();
  }

  function loadOlderNearTop(): void {
    if (list.scrollTop < NEAR_TOP) onNearTop();
  }

  function handleScroll(): void {
    const from = lastTop;
    lastTop = list.scrollTop;
    // Ignore scrolls that were started here. They never move away from their target.
    if (Math.abs(target - lastTop) <= Math.abs(target - from)) return;
    target = lastTop;
    // After scrolling up, the end can only be in view if the list has become shorter. Then it wasn't the user.
    if (lastTop < from && toEnd() < 1) {
      restore();
      return;
    }
    checkEnd();
    if (isAtEnd) anchor = null;
    else hold();
    loadOlderNearTop();
  }

  function handlePush(): void {
    // The user takes over from a smooth scroll.
    target = lastTop;
    // At the very top, there are no more scroll events. Older messages may still be missing there after a failure.
    loadOlderNearTop();
  }

  /** Called after the click at the end of a press. Doesn't interrupt the smooth scroll that it may have started. */
  function endPress(): void {
    if (Math.abs(target - lastTop) < 1) restore();
  }

  function goToEnd(): void {
    startJump();
    anchor = null;
    scrollTo(list.scrollHeight, 'smooth');
  }

  /** Handles Home and End. Browsers stop halfway when restored rows have a different height. */
  function handleKey(event: KeyboardEvent): void {
    const { key, target } = event;
    // Text fields and players handle these keys themselves.
    const isOnRow = target === list || (target instanceof Element && target.matches(ROW));
    if (!isOnRow || (key !== 'Home' && key !== 'End')) return;
    event.preventDefault();
    if (key === 'End') goToEnd();
    else list.scrollTo({ top: 0, behavior: 'instant' });
  }

  /** Call this for each jump. Cancels an earlier one that is still waiting for older messages. */
  const startJump = createLatestCheck();
  const unmount = new AbortController();
  const options = { signal: unmount.signal, passive: true };
  list.addEventListener('scroll', handleScroll, options);
  for (const push of ['wheel', 'touchmove']) list.addEventListener(push, handlePush, options);
  for (const end of ['pointerup', 'click']) window.addEventListener(end, () => setTimeout(endPress), options);
  list.addEventListener('keydown', handleKey, { signal: unmount.signal });

  // Called between layout and paint, so that no frame shows the list in the wrong place.
  const sizes = new ResizeObserver(() => {
    // When a phone's keyboard opens, show the newest message above it.
    const isKeyboardOpening = list.clientHeight < lastHeight && isTextField(document.activeElement);
    if (isAtEnd && isKeyboardOpening) anchor = null;
    restore();
    lastHeight = list.clientHeight;
    if (toEnd(0) < NEAR_TOP) requestAnimationFrame(onShort);
  });
  sizes.observe(list);
  sizes.observe(content);

  return {
    isAtEnd: () => isAtEnd,
    findFrom,
    find: (messageId: number) => findRow(row => getMessageId(row) === messageId),
    hold,
    restore,
    goToEnd,
    startJump,

    /** Call this when a message has arrived. Scrolls to it if the end was in view. */
    handleNewest(): void {
      if (isAtEnd) anchor = null;
    },

    /** Scrolls until the row is `top` pixels below the top of the list, or smoothly to the middle. */
    goTo(row: Element, top?: number): void {
      const wanted = top ?? Math.max(0, (list.clientHeight - row.clientHeight) / 2);
      anchor = { id: getMessageId(row), top: wanted };
      scrollTo(list.scrollTop + getTop(row) - wanted, top === undefined ? 'smooth' : 'instant');
    },

    stop(): void {
      startJump();
      unmount.abort();
      sizes.disconnect();
    },
  };
}
