import { debounce, latestOnly } from '#core/async.ts';
import { takesText } from '#core/settings/keybinds.ts';
import { isReducedMotion } from '#core/settings/motion.ts';
import { watchShifts } from '#ui/layoutShifts.ts';
import { ROW } from '../walkMessages.ts';
import { idOf, rowsIn } from './listRows.ts';
import {
  afterChange,
  afterScroll,
  followsEnd,
  getAnchor,
  glideStart,
  type HeldRow,
  holdRow,
  isBrowserScroll,
  type ListSample,
  type ScrollState,
  UNOPENED,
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

/**
 * Keeps a conversation where it is while messages, pages and pictures arrive. `content` is the one child of `list` and holds
 * the rows. Browsers do so too, but not all of them, and not at the end: the list's style switches that off.
 */
export function keepScroll(
  list: HTMLElement,
  content: HTMLElement,
  { onFollow, onNearTop, onShort }: Events,
) {
  const rows = rowsIn(list, content);
  let state = UNOPENED;
  /** The last known `scrollTop`. If a scroll event finds it unchanged, this file has scrolled, not the user. */
  let top = 0;
  let isGliding = false;
  /** When the reader last did something that scrolls. */
  let touchedAt = Number.NEGATIVE_INFINITY;
  /** Called whenever the user or a jump moves the list. Cancels a jump that is still waiting for older messages. */
  const startMove = latestOnly();

  /** Polls have controls that count for everybody. */
  const shifts = watchShifts(list, () => [...content.querySelectorAll('[data-poll] button')]);

  const toEnd = (from = list.scrollTop) => list.scrollHeight - list.clientHeight - from;

  const sample = (): ListSample => ({
    newestId: rows.newestId(),
    height: list.scrollHeight,
    view: list.clientHeight,
    toEnd: toEnd(),
    isWriting: takesText(document.activeElement),
    hasButtons: content.querySelector('.action-bar') !== null,
  });

  function take(next: ScrollState): void {
    if (followsEnd(next) !== followsEnd(state)) onFollow(followsEnd(next));
    state = next;
  }

  function scrollTo(target: number, behavior: 'instant' | 'smooth' = 'instant'): void {
    isGliding = behavior === 'smooth' && !isReducedMotion();
    if (isGliding) list.scrollTop = glideStart(list.scrollTop, target, SCREENS_GLIDED * list.clientHeight);
    list.scrollTo({ top: target, behavior: isGliding ? behavior : 'instant' });
    top = list.scrollTop;
  }

  function endGlide(): void {
    endGlideSoon.cancel();
    if (isGliding) top = list.scrollTop;
    isGliding = false;
  }
  /** Not all browsers tell when a scroll ends. */
  const endGlideSoon = debounce(endGlide, GLIDE_RESTS_MS);

  /** New messages push nothing out of view that somebody is editing. */
  function endOrWriting(): number {
    const field = document.activeElement;
    const row = field?.matches('textarea') && content.contains(field) && field.closest('[data-mid]');
    const above = row ? rows.topOf(row) : -1;
    return above > -1 ? Math.min(list.scrollHeight, list.scrollTop + above) : list.scrollHeight;
  }

  /** Returns false if neither the row nor a later one exists. */
  function putBack({ id, top: wanted }: HeldRow): boolean {
    const row = rows.findFrom(id);
    if (!row) return false;
    const moved = rows.topOf(row) - wanted;
    if (Math.abs(moved) >= 0.5) scrollTo(list.scrollTop + moved);
    return true;
  }

  /** Puts the list where it belongs, before a change in it is painted. */
  function restore(): void {
    const isOpening = state.seen.newestId === 0;
    take(afterChange(state, sample()));
    const held = getAnchor(state);
    if ((held === 'end' || !putBack(held)) && toEnd() > 0) scrollTo(endOrWriting());
    // The end may come into view by itself, as when what stood below is deleted. A hidden list shows none.
    if (!followsEnd(state) && list.clientHeight > 0 && toEnd() < 1) take({ ...state, anchor: 'end' });
    shifts.measure(isOpening);
  }

  function onScroll(): void {
    const by = list.scrollTop - top;
    top = list.scrollTop;
    if (isGliding) endGlideSoon();
    if (isGliding || by === 0) return;
    const now = sample();
    const isTouched = performance.now() - touchedAt < SCROLLS_AFTER_TOUCH_MS;
    if (isBrowserScroll(state, now, by, isTouched)) {
      restore();
      return;
    }
    // The reader has scrolled, and the pressed row has moved with the list.
    const { pressed } = state;
    const row = pressed && rows.at(pressed.id);
    take(afterScroll({ ...state, pressed: row && { ...pressed, ...row } }, now, rows.firstInView()));
    wantOlder();
  }

  function wantOlder(): void {
    if (list.scrollTop < NEAR_TOP) onNearTop();
  }

  function release(): void {
    take({ ...state, pressed: null });
    // The press may have led to another message.
    if (!isGliding) restore();
  }
  const releaseLater = debounce(release, CHOOSES_WITHIN_MS);

  function startPress({ pointerType, target }: PointerEvent): void {
    if (pointerType !== 'mouse') return;
    // None on the scroll bar.
    const row = rows.around(target instanceof Element ? target : null);
    take({ ...state, pressed: row && { ...row, until: 'release' } });
  }

  /** After the click, which comes with the end of a press. */
  function endPress({ pointerType, type }: PointerEvent): void {
    releaseLater.cancel();
    const isFinger = pointerType !== 'mouse';
    const row = isFinger ? rows.around(content.querySelector('.action-bar')) : null;
    if (row) {
      take({ ...state, pressed: { ...row, until: 'choice' } });
      releaseLater();
    } else if (state.pressed && isFinger && type === 'pointercancel') {
      // It begins to scroll, maybe to what has come meanwhile, and is not pulled past that.
      const seen = sample();
      take(afterScroll({ ...state, pressed: null, seen }, seen, rows.firstInView()));
    } else if (state.pressed) release();
  }

  function takeOver(): void {
    startMove();
    touchedAt = performance.now();
    endGlide();
  }

  function follow(): void {
    startMove();
    take({ ...state, anchor: 'end', pressed: null });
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

  const unmount = new AbortController();
  const { signal } = unmount;
  const options = { signal, passive: true };
  list.addEventListener('scroll', onScroll, options);
  for (const touch of ['wheel', 'touchmove', 'pointerdown', 'keydown'])
    list.addEventListener(touch, takeOver, options);
  // At the very top nothing scrolls any more. Older messages may still be missing there, after a failure.
  for (const push of ['wheel', 'touchmove']) list.addEventListener(push, wantOlder, options);
  list.addEventListener('keydown', goToEdge, { signal });
  list.addEventListener('pointerdown', startPress, options);
  // Browsers tell nothing of the end of a drag, but of the next move.
  for (const end of ['pointerup', 'pointercancel', 'pointermove'] as const)
    window.addEventListener(
      end,
      event => {
        const mayEnd = state.pressed || event.pointerType !== 'mouse';
        if (mayEnd && event.buttons === 0) setTimeout(endPress, 0, event);
      },
      options,
    );

  // Called between layout and paint, so that no frame shows the list at a wrong height.
  const sizes = new ResizeObserver(() => {
    restore();
    if (list.scrollHeight - list.clientHeight < NEAR_TOP)
      requestAnimationFrame(() => signal.aborted || onShort());
  });
  sizes.observe(list);
  sizes.observe(content);

  const middleFor = (row: Element) => Math.max(0, (list.clientHeight - row.clientHeight) / 2);

  /** Shows a message below `at`, or in the middle. */
  function goTo(row: Element, at?: number): void {
    const wanted = at ?? middleFor(row);
    // No list goes further up than to its beginning: a short one still shows its end then.
    const target = Math.max(0, list.scrollTop + rows.topOf(row) - wanted);
    take(holdRow(state, { id: idOf(row), top: wanted }, toEnd(target)));
    scrollTo(target, at === undefined ? 'smooth' : 'instant');
  }

  return {
    isAtEnd: () => followsEnd(state),
    restore,
    goTo,

    /** Goes to the end at once, and follows what comes there. */
    follow,

    goToEnd(): void {
      startMove();
      take({ ...state, anchor: 'end' });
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
      const above = rows.topOf(row);
      if (above < 0 || above + row.clientHeight > list.clientHeight) goTo(row, middleFor(row));
    },

    /**
     * Keeps the first row in view in its place, even at the end: older messages are about to load above. Returns a function
     * that returns false once the user or another jump has moved the list.
     */
    hold(): () => boolean {
      const row = rows.firstInView();
      if (row) take(holdRow(state, row, toEnd()));
      return startMove();
    },

    /** The first row from that message on. */
    findFrom: rows.findFrom,
    find: rows.find,

    stop(): void {
      startMove();
      endGlideSoon.cancel();
      releaseLater.cancel();
      unmount.abort();
      shifts.stop();
      sizes.disconnect();
    },
  };
}
