import { createLatestCheck, debounce } from '#core/async.ts';
import { isTextField } from '#core/settings/keybinds.ts';
import { isReducedMotion } from '#core/settings/motion.ts';
import { ROW } from '../walkMessages.ts';
import { createRowFinder, getMessageId } from './listRows.ts';
import {
  afterChange,
  afterScroll,
  followsEnd,
  getEffectiveAnchor,
  type HeldRow,
  holdRow,
  isBrowserScroll,
  type ListMeasurements,
  type ScrollState,
  smoothScrollStart,
  UNOPENED,
} from './scrollState.ts';

/** Distance from the top, in pixels, at which older messages are loaded. */
const NEAR_TOP = 80;

/**
 * Maximum length of a smooth scroll, in list heights. Longer ones start closer to their target. Otherwise thousands of
 * messages would rush past.
 */
const MAX_SMOOTH_SCREENS = 2;

/** After a flick or a key press, the list keeps scrolling for about this long. */
const SCROLLS_AFTER_TOUCH_MS = 1_000;

/** A smooth scroll is over when the list hasn't moved for this long. */
const SMOOTH_SCROLL_RESTS_MS = 200;

/**
 * How long a long press keeps its message in place while the user chooses from the action bar. If the phone is put down
 * with the bar open, new messages come into view after this.
 */
const KEEPS_CHOICE_MS = 10_000;

/** Height of a line, for mouse wheels that count in lines. */
const WHEEL_LINE = 20;

type Events = {
  /** Called with true when new messages start to scroll into view automatically, with false when they stop. */
  onFollow(follows: boolean): void;
  onNearTop(): void;
  /** Called when there is little or nothing to scroll. */
  onShort(): void;
};

export type ScrollKeeper = ReturnType<typeof keepScroll>;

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
  const rows = createRowFinder(list, content);
  let state = UNOPENED;
  /** The last known `scrollTop`. If a scroll event finds it unchanged, this file has scrolled, not the user. */
  let lastTop = 0;
  let isSmoothScrolling = false;
  /** Time of the user's last scroll input. */
  let lastInputAt = Number.NEGATIVE_INFINITY;
  /** Called whenever the user or a jump moves the list. Cancels a jump that is still waiting for older messages. */
  const startMove = createLatestCheck();

  const toEnd = (from = list.scrollTop) => list.scrollHeight - list.clientHeight - from;

  const measure = (): ListMeasurements => ({
    newestId: rows.newestId(),
    height: list.scrollHeight,
    view: list.clientHeight,
    toEnd: toEnd(),
    isWriting: isTextField(document.activeElement),
    hasButtons: content.querySelector('.action-bar') !== null,
  });

  function setState(next: ScrollState): void {
    if (followsEnd(next) !== followsEnd(state)) onFollow(followsEnd(next));
    state = next;
  }

  function scrollTo(target: number, behavior: 'instant' | 'smooth' = 'instant'): void {
    isSmoothScrolling = behavior === 'smooth' && !isReducedMotion();
    if (isSmoothScrolling)
      list.scrollTop = smoothScrollStart(list.scrollTop, target, MAX_SMOOTH_SCREENS * list.clientHeight);
    list.scrollTo({ top: target, behavior: isSmoothScrolling ? behavior : 'instant' });
    lastTop = list.scrollTop;
  }

  function endSmoothScroll(): void {
    endSmoothScrollSoon.cancel();
    if (isSmoothScrolling) lastTop = list.scrollTop;
    isSmoothScrolling = false;
  }
  /** Detects the end of a smooth scroll, because some browsers have no event for it. */
  const endSmoothScrollSoon = debounce(endSmoothScroll, SMOOTH_SCROLL_RESTS_MS);

  /**
   * Returns the scroll position of the end, or as near to it as possible without scrolling the message that is
   * being edited out of view.
   */
  function getEndTarget(): number {
    const field = document.activeElement;
    const row = field?.matches('textarea') && content.contains(field) && field.closest('[data-mid]');
    const above = row ? rows.getTop(row) : -1;
    return above > -1 ? Math.min(list.scrollHeight, list.scrollTop + above) : list.scrollHeight;
  }

  /** Returns false if neither the row nor a later one exists. */
  function restoreRow({ id, top: wanted }: HeldRow): boolean {
    const row = rows.findFrom(id);
    if (!row) return false;
    const moved = rows.getTop(row) - wanted;
    if (Math.abs(moved) >= 0.5) scrollTo(list.scrollTop + moved);
    return true;
  }

  /** Scrolls back to the anchor after a change. Called before the change is painted. */
  function restore(): void {
    setState(afterChange(state, measure()));
    const held = getEffectiveAnchor(state);
    if ((held === 'end' || !restoreRow(held)) && toEnd() > 0) scrollTo(getEndTarget());
    // The end can come into view without scrolling, for example when the last messages are deleted. A
    // hidden list doesn't count.
    if (!followsEnd(state) && list.clientHeight > 0 && toEnd() < 1) setState({ ...state, anchor: 'end' });
  }

  function onScroll(): void {
    const by = list.scrollTop - lastTop;
    lastTop = list.scrollTop;
    if (isSmoothScrolling) endSmoothScrollSoon();
    if (isSmoothScrolling || by === 0) return;
    const now = measure();
    const isTouched = performance.now() - lastInputAt < SCROLLS_AFTER_TOUCH_MS;
    if (isBrowserScroll(state, now, by, isTouched)) {
      restore();
      return;
    }
    // The user has scrolled, and the pressed row has moved with the list.
    const { pressed } = state;
    const row = pressed && rows.at(pressed.id);
    setState(afterScroll({ ...state, pressed: row && { ...pressed, ...row } }, now, rows.firstInView()));
    loadOlderNearTop();
  }

  function loadOlderNearTop(): void {
    if (list.scrollTop < NEAR_TOP) onNearTop();
  }

  function release(): void {
    setState({ ...state, pressed: null });
    // Doesn't interrupt a smooth scroll: the press may have opened another message.
    if (!isSmoothScrolling) restore();
  }
  const releaseLater = debounce(release, KEEPS_CHOICE_MS);

  function startPress({ pointerType, target }: PointerEvent): void {
    if (pointerType !== 'mouse') return;
    // Null if the scroll bar was pressed.
    const row = rows.around(target instanceof Element ? target : null);
    setState({ ...state, pressed: row && { ...row, until: 'release' } });
  }

  /** Called after the click at the end of a press. */
  function endPress({ pointerType, type }: PointerEvent): void {
    releaseLater.cancel();
    const isFinger = pointerType !== 'mouse';
    const row = isFinger ? rows.around(content.querySelector('.action-bar')) : null;
    if (row) {
      setState({ ...state, pressed: { ...row, until: 'choice' } });
      releaseLater();
    } else if (state.pressed && isFinger && type === 'pointercancel') {
      // The finger has started to scroll, maybe towards messages that have just arrived. Don't jump past them to the end.
      const now = measure();
      setState(afterScroll({ ...state, pressed: null, last: now }, now, rows.firstInView()));
    } else if (state.pressed) release();
  }

  function handleInput(): void {
    startMove();
    lastInputAt = performance.now();
    endSmoothScroll();
  }

  function follow(): void {
    startMove();
    setState({ ...state, anchor: 'end', pressed: null });
    restore();
  }

  /** Handles Home and End. Browsers scroll there smoothly, and stop halfway when restored rows have a different height. */
  function handleHomeAndEnd(event: KeyboardEvent): void {
    const { key, target, altKey, ctrlKey, metaKey, shiftKey } = event;
    if ((key !== 'Home' && key !== 'End') || altKey || ctrlKey || metaKey || shiftKey) return;
    // Text fields and players handle these keys themselves.
    if (target !== list && !(target instanceof Element && target.matches(ROW))) return;
    event.preventDefault();
    if (key === 'End') follow();
    else list.scrollTo({ top: 0, behavior: 'instant' });
  }

  const unmount = new AbortController();
  const { signal } = unmount;
  const options = { signal, passive: true };
  list.addEventListener('scroll', onScroll, options);
  for (const touch of ['wheel', 'touchmove', 'pointerdown', 'keydown'])
    list.addEventListener(touch, handleInput, options);
  // At the very top, there are no more scroll events. Older messages may still be missing there after a failure.
  for (const push of ['wheel', 'touchmove']) list.addEventListener(push, loadOlderNearTop, options);
  list.addEventListener('keydown', handleHomeAndEnd, { signal });
  list.addEventListener('pointerdown', startPress, options);
  // Browsers send no event at the end of a drag. The next move shows that the button is up.
  for (const end of ['pointerup', 'pointercancel', 'pointermove'] as const)
    window.addEventListener(
      end,
      event => {
        const mayEnd = state.pressed || event.pointerType !== 'mouse';
        if (mayEnd && event.buttons === 0) setTimeout(endPress, 0, event);
      },
      options,
    );

  // Called between layout and paint, so that no frame shows the list in the wrong place.
  const sizes = new ResizeObserver(() => {
    restore();
    if (list.scrollHeight - list.clientHeight < NEAR_TOP)
      requestAnimationFrame(() => signal.aborted || onShort());
  });
  sizes.observe(list);
  sizes.observe(content);

  const middleFor = (row: Element) => Math.max(0, (list.clientHeight - row.clientHeight) / 2);

  /** Scrolls until the row is `at` pixels below the top of the list, or in the middle. */
  function goTo(row: Element, at?: number): void {
    const wanted = at ?? middleFor(row);
    // Clamped to the start of the list. With a negative target, `toEnd` would be too large, and a short list would not
    // count as being at its end.
    const target = Math.max(0, list.scrollTop + rows.getTop(row) - wanted);
    setState(holdRow(state, { id: getMessageId(row), top: wanted }, toEnd(target)));
    scrollTo(target, at === undefined ? 'smooth' : 'instant');
  }

  return {
    isAtEnd: () => followsEnd(state),
    restore,
    goTo,

    /** Jumps to the end and follows new messages. */
    follow,

    goToEnd(): void {
      startMove();
      setState({ ...state, anchor: 'end' });
      scrollTo(list.scrollHeight, 'smooth');
    },

    /** Scrolls the list when the mouse wheel turns over something in front of it. */
    wheel({ ctrlKey, deltaY, deltaMode }: Pick<WheelEvent, 'ctrlKey' | 'deltaY' | 'deltaMode'>): void {
      // With Ctrl, the wheel zooms the page.
      if (ctrlKey) return;
      handleInput();
      const unit = [1, WHEEL_LINE, list.clientHeight][deltaMode] ?? 1;
      list.scrollBy({ top: deltaY * unit, behavior: 'instant' });
    },

    /** Scrolls to a message that the user is about to edit, unless it is already in view. */
    reveal(row: Element): void {
      const above = rows.getTop(row);
      if (above < 0 || above + row.clientHeight > list.clientHeight) goTo(row, middleFor(row));
    },

    /**
     * Keeps the first visible row in place while older messages load above, even at the end. Returns a function that
     * returns false once the user or another jump has moved the list.
     */
    hold(): () => boolean {
      const row = rows.firstInView();
      if (row) setState(holdRow(state, row, toEnd()));
      return startMove();
    },

    /** The row of a message, or the next row if there is none. */
    findFrom: rows.findFrom,
    find: rows.find,

    stop(): void {
      startMove();
      endSmoothScrollSoon.cancel();
      releaseLater.cancel();
      unmount.abort();
      sizes.disconnect();
    },
  };
}
