/** A press this soon after a layout shift is meant for what was there before. */
const UNSEEN_MS = 300;

/** A list that has just opened may still move for this long without blocking presses. */
const OPENING_MS = 1_000;

type Position = { readonly x: number; readonly y: number };

type TrackedElement = {
  readonly position: Position;
  readonly since: number;
  /** Last position that the user could see. Missing if the element is new. */
  readonly lastSeen?: Position;
};

const trackedElements = new WeakMap<Element, TrackedElement>();

/**
 * Tracks which elements of a scroller move without the user scrolling. Call `measure` after every change that may have
 * moved them, with true if the whole list has just opened.
 */
export function watchShifts(scroller: Element, elements: () => readonly Element[]) {
  /**
   * How far the user has scrolled. Scrolling caused by a change doesn't count: browsers only report it after the
   * change has been measured.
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
  const measure = (hasJustOpened: boolean): void => {
    const view = scroller.getBoundingClientRect();
    // Hidden elements have no position.
    if (view.height === 0) return;
    top = scroller.scrollTop;
    const now = performance.now();
    // A new width moves everything, possibly long before this measurement. The first measurement
    // counts as a new width, too.
    if (hasJustOpened || view.width !== width) openedAt = now;
    width = view.width;
    const isOpening = now - openedAt < OPENING_MS;
    for (const element of elements()) {
      const box = element.getBoundingClientRect();
      const position = { x: box.left - view.left, y: box.top - view.top + scrolled };
      const last = trackedElements.get(element);
      if (last && Math.hypot(position.x - last.position.x, position.y - last.position.y) < 1) continue;
      const lastSeen = last && now - last.since < UNSEEN_MS ? last.lastSeen : last?.position;
      // Long lists render their rows only when the user scrolls near them.
      const isExpected = isOpening || (!last && now - scrolledAt < UNSEEN_MS);
      trackedElements.set(element, {
        position,
        lastSeen,
        since: isExpected ? Number.NEGATIVE_INFINITY : now,
      });
    }
  };
  return { measure, stop: () => scroller.removeEventListener('scroll', onScroll) };
}

const pendingMeasures = new Set<() => void>();

function runPendingMeasures(): void {
  for (const measure of pendingMeasures) measure();
  pendingMeasures.clear();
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
    shifts.measure(!wasEmpty && !rows().some(row => trackedElements.has(row)));
    wasEmpty = list.childElementCount === 0 && !scroller.querySelector('.skeleton');
  };
  const measureSoon = () => {
    // After the next frame, the layout is updated, and the browser has scrolled to keep the visible rows in place.
    if (pendingMeasures.size === 0) requestAnimationFrame(() => setTimeout(runPendingMeasures));
    pendingMeasures.add(measure);
  };
  const mutationObserver = new MutationObserver(measureSoon);
  mutationObserver.observe(scroller, { childList: true, subtree: true });
  // Centred elements move when the height of their box changes. If they were only measured after the next change of the
  // list, they would seem to have moved then.
  const resizeObserver = new ResizeObserver(measureSoon);
  resizeObserver.observe(scroller);
  measureSoon();
  return () => {
    mutationObserver.disconnect();
    resizeObserver.disconnect();
    pendingMeasures.delete(measure);
    shifts.stop();
  };
}

export function findScroller(element: Element | null): Element | null {
  for (let outer = element; outer; outer = outer.parentElement)
    if (/auto|scroll/.test(getComputedStyle(outer).overflowY)) return outer;
  return null;
}

/**
 * For lists that other people can change while the user is about to press a row. `LongList` does this by itself. Can be used
 * as a `ref`.
 */
export function watchRows(list: Element | null): () => void {
  return list ? watchList(list, findScroller(list) ?? list) : () => undefined;
}

/**
 * Call this for something that appears by itself where the user may be about to press. `Toast` and `AppBanner` do this by
 * themselves. Can be used as a `ref`.
 */
export function trackSurprise(notice: Element | null): void {
  if (notice) trackedElements.set(notice, { position: { x: 0, y: 0 }, since: performance.now() });
}

const shownAt = new WeakMap<Element, number>();

/**
 * Call this for a layer that the user has opened. On a slow device, people press the same place again
 * if nothing seems to happen.
 */
export function trackOpening(layer: Element): void {
  shownAt.set(layer, Number.POSITIVE_INFINITY);
  requestAnimationFrame(() => setTimeout(() => shownAt.set(layer, performance.now())));
}

type Press = Pick<MouseEvent, 'target' | 'clientX' | 'clientY' | 'timeStamp'>;

/**
 * True if the press is probably meant for something else, because its target moved under the pointer or appeared a moment
 * ago. `before` is the control that the previous press hit, if it was in the same place.
 */
export function hasJustShifted(press: Press, before?: Element | null): boolean {
  runPendingMeasures();
  let element = press.target instanceof Element ? press.target : null;
  // A press in a text field only places the cursor. If it were ignored, the next words would go elsewhere.
  if (element?.matches('textarea')) return false;
  // Someone who has already pressed something in the layer has seen it.
  const isRepeatedPress = (layer: Element) =>
    before && !layer.contains(before) && press.timeStamp - (shownAt.get(layer) ?? 0) < UNSEEN_MS;
  // Checks the parents, too: a row that hasn't moved may be in a notice that has just appeared.
  for (; element; element = element.parentElement)
    if (hasJustMoved(element, press) || isRepeatedPress(element)) return true;
  return false;
}

function hasJustMoved(element: Element, { clientX, clientY, timeStamp }: Press): boolean {
  const tracked = trackedElements.get(element);
  if (!tracked || timeStamp - tracked.since >= UNSEEN_MS) return false;
  if (!tracked.lastSeen) return true;
  const x = clientX + tracked.position.x - tracked.lastSeen.x;
  const y = clientY + tracked.position.y - tracked.lastSeen.y;
  const { left, top, right, bottom } = element.getBoundingClientRect();
  return x < left || x > right || y < top || y > bottom;
}
