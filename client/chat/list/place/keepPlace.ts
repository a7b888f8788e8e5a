import { isReducedMotion } from '#core/settings/motion.ts';
import { AT_END, glideStart, type HeldRow, type Place, scrolledTo, wentTo, withNewMessage } from './place.ts';

/** Nearer than this to the top, the next older page is wanted. */
const NEAR_TOP = 80;

/** A longer way is cut short at its beginning: thousands of messages would only rush past. */
const SCREENS_GLIDED = 2;

type Events = {
  /** Whether new messages pull the list to its end. */
  onFollow(follows: boolean): void;
  onNearTop(): void;
};

export type PlaceKeeper = ReturnType<typeof keepPlace>;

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
 * and holds the rows, which carry their message's id in `data-mid`. Browsers keep a place too, but not all of them,
 * and not at the end: the list's style switches that off.
 */
export function keepPlace(list: HTMLElement, content: HTMLElement, { onFollow, onNearTop }: Events) {
  let place: Place = AT_END;
  let newestId = 0;
  /** Where this file has scrolled to last: scroll events do not tell who caused them. */
  let ownTop = 0;
  /** How high the content was when the list was last put in its place. */
  let seenHeight = 0;
  let isGliding = false;

  const toEnd = (top = list.scrollTop) => list.scrollHeight - list.clientHeight - top;
  const topOf = (row: Element) => row.getBoundingClientRect().top - list.getBoundingClientRect().top;

  function take(next: Place): void {
    if (next.follows !== place.follows) onFollow(next.follows);
    place = next;
  }

  function scrollTo(top: number, behavior: 'instant' | 'smooth' = 'instant'): void {
    isGliding = behavior === 'smooth' && !isReducedMotion();
    if (isGliding) list.scrollTop = glideStart(list.scrollTop, top, SCREENS_GLIDED * list.clientHeight);
    list.scrollTo({ top, behavior: isGliding ? behavior : 'instant' });
    ownTop = list.scrollTop;
  }

  function rowFrom(child: Element | null): Element | null {
    let row = child;
    while (row && !idOf(row)) row = row.nextElementSibling;
    return row;
  }

  function firstRowInView(): HeldRow | null {
    const top = list.getBoundingClientRect().top;
    const row = rowFrom(firstChild(content, child => child.getBoundingClientRect().bottom > top));
    return row && { id: idOf(row), top: topOf(row) };
  }

  /** The row of a message; when that has been deleted, the next one. */
  const rowOf = (messageId: number) =>
    rowFrom(firstChild(content, child => idOf(rowFrom(child)) >= messageId));

  function restore(): void {
    const newest = idOf(content.lastElementChild);
    if (newest > newestId && newestId > 0) take(withNewMessage(place));
    newestId = newest;
    const row = place.row && rowOf(place.row.id);
    if (row && place.row) {
      const moved = topOf(row) - place.row.top;
      if (Math.abs(moved) >= 0.5) scrollTo(list.scrollTop + moved);
    } else if (place.follows && toEnd() > 0) {
      scrollTo(list.scrollHeight);
    }
    seenHeight = list.scrollHeight;
  }

  function onScroll(): void {
    if (isGliding || list.scrollTop === ownTop) return;
    ownTop = Number.NaN;
    const unseen = place.follows ? list.scrollHeight - seenHeight : 0;
    take(scrolledTo(toEnd(), firstRowInView(), unseen));
    if (list.scrollTop < NEAR_TOP) onNearTop();
  }

  const endGlide = () => {
    isGliding = false;
    ownTop = list.scrollTop;
  };

  const unmount = new AbortController();
  const options = { signal: unmount.signal, passive: true };
  list.addEventListener('scroll', onScroll, options);
  // The jump to where a long glide begins has an end of its own.
  list.addEventListener('scrollend', () => isGliding && list.scrollTop !== ownTop && endGlide(), options);
  for (const takesOver of ['wheel', 'touchmove', 'pointerdown', 'keydown']) {
    list.addEventListener(takesOver, () => isGliding && endGlide(), options);
  }
  // Called between layout and paint, so that no frame shows the list at a wrong place.
  const sizes = new ResizeObserver(restore);
  sizes.observe(list);
  sizes.observe(content);

  return {
    isAtEnd: () => place.follows,
    restore,

    /** From now on new messages come into view. */
    follow: () => take(AT_END),

    goToEnd(): void {
      take(AT_END);
      scrollTo(list.scrollHeight, 'smooth');
    },

    /** Shows a message below `top`, or in the middle. */
    goTo(row: Element, top?: number): void {
      const wanted = top ?? Math.max(0, (list.clientHeight - row.clientHeight) / 2);
      const target = list.scrollTop + topOf(row) - wanted;
      take(wentTo({ id: idOf(row), top: wanted }, toEnd(target)));
      scrollTo(target, top === undefined ? 'smooth' : 'instant');
    },

    /** What is read now stays where it is, even at the end: older messages are about to come in above. */
    hold(): void {
      const row = firstRowInView();
      if (row) take(wentTo(row, toEnd()));
    },

    find: (messageId: number) => content.querySelector(`:scope > [data-mid="${messageId}"]`),

    stop(): void {
      unmount.abort();
      sizes.disconnect();
    },
  };
}
