/** A press this soon after a layout shift is meant for what was there before. */
const UNSEEN_MS = 300;

/** A list that has just opened may still move for this long without blocking presses. */
const OPENING_MS = 1_000;

/** If a dialog disappears this soon after a click in it, the click closed it. */
const CLOSED_WITHIN_MS = 500;

type Place = { readonly x: number; readonly y: number };

type Spot = {
  readonly place: Place;
  readonly since: number;
  /** Last position that the user could see. Missing if the element is new. */
  readonly seen?: Place;
};

const spots = new WeakMap<Element, Spot>();

/**
 * Tracks which elements of a scroller move without the user scrolling. Call `measure` after every change that may have
 * moved them, with true if the whole list has just opened.
 */
export function watchShifts(scroller: Element, elements: () => readonly Element[]) {
  /**
   * How far the user has scrolled. Browsers report that before the next change. Scrolling caused by a
   * change is reported after it.
   */
  let scrolled = 0;
  let scrolledAt = Number.NEGATIVE_INFINITY;
  let top = 0;
  const onScroll = () => {
    if (scroller.scrollTop === top) return;
    scrolled += scroller.scrollTop - top;
    scrolledAt = performance.now();
    top = scroller.scrollTop;
  };
  scroller.addEventListener('scroll', onScroll, { passive: true });

  let openedAt = Number.NEGATIVE_INFINITY;
  let width = 0;
  const measure = (opens: boolean): void => {
    const view = scroller.getBoundingClientRect();
    // Hidden elements have no position.
    if (view.height === 0) return;
    top = scroller.scrollTop;
    const now = performance.now();
    // A new width moves everything, possibly long before this measurement. The first measurement
    // counts as a new width, too.
    if (opens || view.width !== width) openedAt = now;
    width = view.width;
    const isOpening = now - openedAt < OPENING_MS;
    for (const element of elements()) {
      const box = element.getBoundingClientRect();
      const place = { x: box.left - view.left, y: box.top - view.top + scrolled };
      const last = spots.get(element);
      if (last && Math.hypot(place.x - last.place.x, place.y - last.place.y) < 1) continue;
      const seen = last && now - last.since < UNSEEN_MS ? last.seen : last?.place;
      // Long lists render their rows only when the user scrolls near them.
      const isMeant = isOpening || (!last && now - scrolledAt < UNSEEN_MS);
      spots.set(element, { place, seen, since: isMeant ? Number.NEGATIVE_INFINITY : now });
    }
  };
  return { measure, stop: () => scroller.removeEventListener('scroll', onScroll) };
}

const due = new Set<() => void>();

function measureDue(): void {
  for (const measure of due) measure();
  due.clear();
}

/**
 * Like `watchShifts`, for a list that can change at any time: measures it after every change in its scroller, once the
 * browser has updated the layout.
 */
export function watchList(list: Element, scroller: Element): () => void {
  const rows = () => [...list.children];
  const shifts = watchShifts(scroller, rows);
  let wasEmpty = false;
  const measure = () => {
    // If all rows are new, the list has just opened, unless it had finished loading and was empty.
    shifts.measure(!wasEmpty && !rows().some(row => spots.has(row)));
    wasEmpty = list.childElementCount === 0 && !scroller.querySelector('.skeleton');
  };
  const measureSoon = () => {
    // By then, the layout is updated, and the browser has scrolled to keep the visible rows in place.
    if (due.size === 0) requestAnimationFrame(() => setTimeout(measureDue));
    due.add(measure);
  };
  const changes = new MutationObserver(measureSoon);
  changes.observe(scroller, { childList: true, subtree: true });
  // Centred elements move when their box changes its height. If that was measured only with the next change, they
  // would seem to have moved then.
  const sizes = new ResizeObserver(measureSoon);
  sizes.observe(scroller);
  measureSoon();
  return () => {
    changes.disconnect();
    sizes.disconnect();
    due.delete(measure);
    shifts.stop();
  };
}

export function scrollerOf(element: Element | null): Element | null {
  for (let outer = element; outer; outer = outer.parentElement)
    if (/auto|scroll/.test(getComputedStyle(outer).overflowY)) return outer;
  return null;
}

/** For lists that other people can change while the user is about to press a row. Can be used as a `ref`. */
export function watchRows(list: Element | null): () => void {
  return list ? watchList(list, scrollerOf(list) ?? list) : () => undefined;
}

/** Position of the last dialog that closed by itself, and when it closed. */
let gone: { readonly box: DOMRect; readonly since: number } | undefined;

/**
 * Call this for a dialog that other people can close while the user is about to press something in it. Not for toasts: a
 * menu may cover them, and presses in that menu count. Can be used as a `ref`.
 */
export function noteEnd(notice: Element | null | undefined): () => void {
  // Not `pointerdown`: if the dialog disappears under a resting finger, lifting the finger would click what is behind it.
  let clickedAt = Number.NEGATIVE_INFINITY;
  notice?.addEventListener('click', () => {
    clickedAt = performance.now();
  });
  return () => {
    // Someone who closes the dialog wants to press what is behind it.
    const isClosed = performance.now() - clickedAt < CLOSED_WITHIN_MS;
    if (notice && !isClosed) gone = { box: notice.getBoundingClientRect(), since: performance.now() };
  };
}

/** Call this for something that appears by itself where the user may be about to press. Can be used as a `ref`. */
export function noteSurprise(notice: Element | null): void {
  if (notice) spots.set(notice, { place: { x: 0, y: 0 }, since: performance.now() });
}

/** When each layer became visible. */
const openings = new WeakMap<Element, number>();

/**
 * Call this for a layer that the user has opened. On a slow device, people press the same place again
 * if nothing seems to happen.
 */
export function noteOpening(layer: Element): void {
  openings.set(layer, Number.POSITIVE_INFINITY);
  requestAnimationFrame(() => setTimeout(() => openings.set(layer, performance.now())));
}

type Press = Pick<MouseEvent, 'target' | 'clientX' | 'clientY' | 'timeStamp'>;

/**
 * True if the press is probably meant for something else, because its target moved under the pointer or appeared a moment
 * ago. `before` is the control that the previous press hit, if it was in the same place.
 */
export function hasJustShifted(press: Press, before?: Element | null): boolean {
  measureDue();
  let at = press.target instanceof Element ? press.target : null;
  // A press in a text field only places the cursor. If it were ignored, the next words would go elsewhere.
  if (at?.matches('textarea')) return false;
  if (gone && press.timeStamp - gone.since < UNSEEN_MS && isIn(gone.box, press.clientX, press.clientY))
    return true;
  // Someone who presses elsewhere has seen that it closed.
  gone = undefined;
  // Someone who has already pressed something in the layer has seen it.
  const isImpatient = (layer: Element) =>
    before && !layer.contains(before) && press.timeStamp - (openings.get(layer) ?? 0) < UNSEEN_MS;
  // Checks the parents, too: a row that hasn't moved may be in a notice that has just appeared.
  for (; at; at = at.parentElement) if (isUnseen(at, press) || isImpatient(at)) return true;
  return false;
}

function isUnseen(element: Element, { clientX, clientY, timeStamp }: Press): boolean {
  const spot = spots.get(element);
  if (!spot || timeStamp - spot.since >= UNSEEN_MS) return false;
  if (!spot.seen) return true;
  const x = clientX + spot.place.x - spot.seen.x;
  const y = clientY + spot.place.y - spot.seen.y;
  return !isIn(element.getBoundingClientRect(), x, y);
}

const isIn = ({ left, top, right, bottom }: DOMRect, x: number, y: number): boolean =>
  x >= left && x <= right && y >= top && y <= bottom;
