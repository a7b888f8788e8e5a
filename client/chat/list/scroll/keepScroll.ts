import { takesText } from '#core/settings/keybinds.ts';
import { isReducedMotion } from '#core/settings/motion.ts';
import { watchShifts } from '#ui/layoutShifts.ts';
import { ROW } from '../walkMessages.ts';
import {
  AT_END,
  glideStart,
  type HeldRow,
  type ScrollState,
  scrolledTo,
  wentTo,
  withNewMessage,
} from './scrollState.ts';

/** Nearer than this to the top, the next older page is wanted. */
const NEAR_TOP = 80;

/** A longer way is cut short at its beginning: thousands of messages would only rush past. */
const SCREENS_GLIDED = 2;

/** A flick of the finger or a key goes on scrolling for about this long. */
const SCROLLS_AFTER_TOUCH_MS = 1_000;

/** A glide that has not moved for this long is over. */
const GLIDE_RESTS_MS = 200;

/** For so long one chooses among a message's buttons. A phone that is put down shows what comes, however it was left. */
const CHOOSES_WITHIN_MS = 10_000;

/** Where a wheel counts lines, one of them is about this high. */
const LINE = 20;

type Events = {
  /** Whether new messages pull the list to its end. */
  onFollow(follows: boolean): void;
  onNearTop(): void;
  /** There is nothing to scroll to, or hardly. */
  onShort(): void;
};

export type ScrollKeeper = ReturnType<typeof keepScroll>;

const idOf = (row: Element | null | undefined) => Number(row?.getAttribute('data-mid') ?? 0);

/** The first child that satisfies a test which, once true, stays true for all that follow. */
function firstChild(parent: Element, test: (child: Element) => boolean): Element | null {
  const { children } = parent;
  let from = 0;
  let to = children.length;
  while (from < to) {
    const middle = (from + to) >> 1;
    const child = children[middle];
    if (child && test(child)) to = middle;
    else from = middle + 1;
  }
  return children[from] ?? null;
}

/**
 * Keeps a conversation where it is while messages, pages and pictures arrive. `content` is the one child of `list`
 * and holds the rows, which carry their message's id in `data-mid`. Browsers do so too, but not all of them,
 * and not at the end: the list's style switches that off.
 */
export function keepScroll(
  list: HTMLElement,
  content: HTMLElement,
  { onFollow, onNearTop, onShort }: Events,
) {
  let state: ScrollState = AT_END;
  let newestId = 0;
  /** Where this file has scrolled to last: scroll events do not tell who caused them. */
  let ownTop = 0;
  /** How high the content was when the list was last put where it belongs. */
  let seenHeight = 0;
  /** And how much of it was in view: the list shrinks when an error is shown below. */
  let seenView = 0;
  /** Where the list was when anybody had scrolled it last. */
  let lastTop = 0;
  let isGliding = false;
  let glideTimer: ReturnType<typeof setTimeout> | undefined;
  /**
   * The row on which the mouse is pressed, on a button or to select a text, or whose buttons a finger has brought up. It stays
   * where it is, whatever comes.
   */
  let pressed: HeldRow | null = null;
  /** Until the finger has chosen one of them. */
  let isChoosing = false;
  let choiceTimer: ReturnType<typeof setTimeout> | undefined;
  /** When the user last did something that scrolls. */
  let touchedAt = Number.NEGATIVE_INFINITY;
  /** The newest way to go. Each takes the place of the one before. */
  let way = {};

  /** Polls have controls that count for everybody. */
  const shifts = watchShifts(list, () => [...content.querySelectorAll('[data-poll] button')]);

  const toEnd = (top = list.scrollTop) => list.scrollHeight - list.clientHeight - top;
  const topOf = (row: Element) => row.getBoundingClientRect().top - list.getBoundingClientRect().top;

  function take(next: ScrollState): void {
    if (next.follows !== state.follows) onFollow(next.follows);
    state = next;
  }

  const middleFor = (row: Element) => Math.max(0, (list.clientHeight - row.clientHeight) / 2);

  function scrollTo(top: number, behavior: 'instant' | 'smooth' = 'instant'): void {
    isGliding = behavior === 'smooth' && !isReducedMotion();
    if (isGliding) list.scrollTop = glideStart(list.scrollTop, top, SCREENS_GLIDED * list.clientHeight);
    list.scrollTo({ top, behavior: isGliding ? behavior : 'instant' });
    ownTop = list.scrollTop;
    lastTop = ownTop;
  }

  function rowFrom(child: Element | null): Element | null {
    let row = child;
    while (row && !idOf(row)) row = row.nextElementSibling;
    return row;
  }

  const held = (row: Element | null): HeldRow | null => row && { id: idOf(row), top: topOf(row) };

  function firstRowInView(): HeldRow | null {
    const top = list.getBoundingClientRect().top;
    return held(rowFrom(firstChild(content, child => child.getBoundingClientRect().bottom > top)));
  }

  /** The row of a message; when that has been deleted, the next one. */
  const rowOf = (messageId: number) =>
    rowFrom(firstChild(content, child => idOf(rowFrom(child)) >= messageId));

  /** New messages push nothing out of view that somebody is editing. */
  function endOrWriting(): number {
    const field = document.activeElement;
    const row = field?.matches('textarea') && content.contains(field) && field.closest('[data-mid]');
    const top = row ? topOf(row) : -1;
    return top > -1 ? Math.min(list.scrollHeight, list.scrollTop + top) : list.scrollHeight;
  }

  /** Gives whether there is such a row. */
  function putBack({ id, top }: HeldRow): boolean {
    const row = rowOf(id);
    if (!row) return false;
    const moved = topOf(row) - top;
    if (Math.abs(moved) >= 0.5) scrollTo(list.scrollTop + moved);
    return true;
  }

  function restore(): void {
    // A phone that is turned has no room any more where they stood.
    const isOver = list.clientHeight !== seenView || !content.querySelector('.action-bar');
    if (isChoosing && isOver) pressed = null;
    if (pressed && state.follows && newestId > 0) {
      putBack(pressed);
      return;
    }
    const newest = idOf(content.lastElementChild);
    // The first unread message stood at the top, and the end was in view, too: whoever answers sees it above the keyboard.
    const isAnswering = list.clientHeight < seenView && takesText(document.activeElement);
    if ((newest > newestId && newestId > 0) || isAnswering) take(withNewMessage(state));
    if (state.row && putBack(state.row)) {
      // The end may come into view by itself, as when what stood below is deleted. A hidden list shows none.
      if (!state.follows && list.clientHeight > 0 && toEnd() < 1) take(AT_END);
    } else if (state.follows && toEnd() > 0) {
      scrollTo(endOrWriting());
    }
    seenHeight = list.scrollHeight;
    seenView = list.clientHeight;
    shifts.measure(newestId === 0);
    newestId = newest;
  }

  /** Whether the user has scrolled. Browsers do, too, when a picture above or the list itself shrinks. */
  const isOwnWish = () =>
    pressed !== null ||
    (list.scrollHeight === seenHeight && list.clientHeight === seenView) ||
    performance.now() - touchedAt < SCROLLS_AFTER_TOUCH_MS;

  function onScroll(): void {
    const isUp = list.scrollTop < lastTop;
    lastTop = list.scrollTop;
    if (isGliding) {
      // Older browsers do not tell when a scroll ends.
      clearTimeout(glideTimer);
      glideTimer = setTimeout(endGlide, GLIDE_RESTS_MS);
      return;
    }
    if (list.scrollTop === ownTop) return;
    // Pictures above that turn out to be small push the list up to its end, also right after the user has scrolled up.
    const isPushed = state.follows ? !isOwnWish() : isUp && list.scrollHeight < seenHeight && toEnd() < 1;
    if (isPushed) {
      restore();
      return;
    }
    ownTop = Number.NaN;
    pressed &&= held(rowOf(pressed.id));
    const unseen = state.follows ? list.scrollHeight - seenHeight : 0;
    take(scrolledTo(toEnd(), firstRowInView(), unseen));
    wantOlder();
  }

  function wantOlder(): void {
    if (list.scrollTop < NEAR_TOP) onNearTop();
  }

  function endGlide(): void {
    clearTimeout(glideTimer);
    if (!isGliding) return;
    isGliding = false;
    ownTop = list.scrollTop;
  }

  function release(): void {
    pressed = null;
    // That may lead to another message.
    if (!isGliding) restore();
  }

  /** After the click, which comes with the end of a press. */
  function endPress({ type, pointerType }: PointerEvent): void {
    clearTimeout(choiceTimer);
    const isFinger = pointerType !== 'mouse';
    const row = isFinger && content.querySelector('.action-bar')?.closest('[data-mid]');
    isChoosing = Boolean(row);
    if (row) {
      pressed = held(rowOf(idOf(row)));
      choiceTimer = setTimeout(release, CHOOSES_WITHIN_MS);
    } else if (pressed && isFinger && type === 'pointercancel') {
      // It begins to scroll, maybe to what has come meanwhile, and is not pulled past that.
      pressed = null;
      seenHeight = list.scrollHeight;
      take(scrolledTo(toEnd(), firstRowInView()));
    } else if (pressed) release();
  }

  const unmount = new AbortController();
  const options = { signal: unmount.signal, passive: true };
  list.addEventListener('scroll', onScroll, options);
  // The jump to where a long glide begins has an end of its own.
  list.addEventListener('scrollend', () => list.scrollTop !== ownTop && endGlide(), options);
  const takeOver = () => {
    way = {};
    touchedAt = performance.now();
    endGlide();
  };
  for (const touch of ['wheel', 'touchmove', 'pointerdown', 'keydown']) {
    list.addEventListener(touch, takeOver, options);
  }
  list.addEventListener(
    'pointerdown',
    ({ pointerType, target }) => {
      if (pointerType !== 'mouse') return;
      // Not on the scroll bar.
      const row = target instanceof Element && target.closest('[data-mid]');
      // The first unread message stands in a row with the line above it.
      pressed = held(row ? rowOf(idOf(row)) : null);
    },
    options,
  );
  // Browsers tell nothing of the end of a drag, but of the next move.
  for (const end of ['pointerup', 'pointercancel', 'pointermove'] as const)
    window.addEventListener(
      end,
      event => {
        const mayEnd = pressed || event.pointerType !== 'mouse';
        if (mayEnd && event.buttons === 0) setTimeout(endPress, 0, event);
      },
      options,
    );
  // At the very top nothing scrolls any more. Older messages may still be missing there, after a failure.
  for (const push of ['wheel', 'touchmove']) list.addEventListener(push, wantOlder, options);

  function follow(): void {
    way = {};
    pressed = null;
    take(AT_END);
    restore();
  }

  /** Browsers glide there, and stop halfway when rows come back with other heights. */
  function goToEdge(event: KeyboardEvent): void {
    const { key, target, altKey, ctrlKey, metaKey, shiftKey } = event;
    if ((key !== 'Home' && key !== 'End') || altKey || ctrlKey || metaKey || shiftKey) return;
    // Fields and players have an end of their own.
    if (target !== list && !(target instanceof Element && target.matches(ROW))) return;
    event.preventDefault();
    if (key === 'End') follow();
    else list.scrollTo({ top: 0, behavior: 'instant' });
  }
  list.addEventListener('keydown', goToEdge, { signal: unmount.signal });

  // Called between layout and paint, so that no frame shows the list at a wrong height.
  let fillFrame = 0;
  const sizes = new ResizeObserver(() => {
    restore();
    if (list.scrollHeight - list.clientHeight >= NEAR_TOP) return;
    cancelAnimationFrame(fillFrame);
    fillFrame = requestAnimationFrame(onShort);
  });
  sizes.observe(list);
  sizes.observe(content);

  /** Shows a message below `top`, or in the middle. */
  function goTo(row: Element, top?: number): void {
    const wanted = top ?? middleFor(row);
    // No list goes further up than to its beginning: a short one still shows its end then.
    const target = Math.max(0, list.scrollTop + topOf(row) - wanted);
    take(wentTo({ id: idOf(row), top: wanted }, toEnd(target)));
    scrollTo(target, top === undefined ? 'smooth' : 'instant');
  }

  return {
    isAtEnd: () => state.follows,
    restore,
    goTo,

    /** Goes to the end at once, and follows what comes there. */
    follow,

    goToEnd(): void {
      way = {};
      take(AT_END);
      scrollTo(list.scrollHeight, 'smooth');
    },

    /** Scrolls as a wheel does that turns over something in front of the list. */
    wheel({ ctrlKey, deltaY, deltaMode }: Pick<WheelEvent, 'ctrlKey' | 'deltaY' | 'deltaMode'>): void {
      // That zooms the page.
      if (ctrlKey) return;
      takeOver();
      const unit = [1, LINE, list.clientHeight][deltaMode] ?? 1;
      list.scrollBy({ top: deltaY * unit, behavior: 'instant' });
    },

    /** Brings a message into view in which one is about to write, unless it is there. */
    reveal(row: Element): void {
      const top = topOf(row);
      if (top < 0 || top + row.clientHeight > list.clientHeight) goTo(row, middleFor(row));
    },

    /**
     * What is read now stays where it is, even at the end: older messages are about to come in above. Gives what tells
     * whether the user has gone nowhere since.
     */
    hold(): () => boolean {
      const row = firstRowInView();
      if (row) take(wentTo(row, toEnd()));
      const mine = {};
      way = mine;
      return () => way === mine;
    },

    /** The first row from that message on. */
    findFrom: rowOf,
    find: (messageId: number) => content.querySelector(`:scope > [data-mid="${messageId}"]`),

    stop(): void {
      way = {};
      clearTimeout(glideTimer);
      clearTimeout(choiceTimer);
      cancelAnimationFrame(fillFrame);
      unmount.abort();
      shifts.stop();
      sizes.disconnect();
    },
  };
}
