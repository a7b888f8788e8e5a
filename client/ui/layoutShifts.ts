/** A press that comes sooner after something has shifted is meant for what stood there before. */
const UNSEEN_MS = 300;

/** For so long, what has just opened still finds its place. */
const OPENING_MS = 1_000;

/** So soon after a click in it, what goes was closed by that. */
const CLOSED_WITHIN_MS = 500;

type Place = { readonly x: number; readonly y: number };

type Spot = {
  readonly place: Place;
  readonly since: number;
  /** Where it could be seen last. Missing if it is new. */
  readonly seen?: Place;
};

const spots = new WeakMap<Element, Spot>();

/**
 * Notes what shifts by itself among the elements of a scroller, not because the reader scrolls. `measure` is to be called
 * after every change that may have shifted them, and told when the whole list has only just opened.
 */
export function watchShifts(scroller: Element, elements: () => readonly Element[]) {
  /** How far the reader has scrolled. Browsers tell of it before the next change, and of what a change has scrolled after it. */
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
    // Nothing stands anywhere while it is hidden.
    if (view.height === 0) return;
    top = scroller.scrollTop;
    const now = performance.now();
    // Another width has moved everything, maybe long ago. At first, none is known.
    if (opens || view.width !== width) openedAt = now;
    width = view.width;
    const isOpening = now - openedAt < OPENING_MS;
    for (const element of elements()) {
      const box = element.getBoundingClientRect();
      const place = { x: box.left - view.left, y: box.top - view.top + scrolled };
      const last = spots.get(element);
      if (last && Math.hypot(place.x - last.place.x, place.y - last.place.y) < 1) continue;
      const seen = last && now - last.since < UNSEEN_MS ? last.seen : last?.place;
      // Long lists draw their rows only when the reader comes near.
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

/** The same for a list whose changes nobody tells: it is measured after each one in its scroller, once that is drawn. */
export function watchList(list: Element, scroller: Element): () => void {
  const rows = () => [...list.children];
  const shifts = watchShifts(scroller, rows);
  let wasEmpty = false;
  const measure = () => {
    // All that is new there has just been opened, except what comes to a list that was empty, and had loaded.
    shifts.measure(!wasEmpty && !rows().some(row => spots.has(row)));
    wasEmpty = list.childElementCount === 0 && !scroller.querySelector('.skeleton');
  };
  const measureSoon = () => {
    // By then the page is laid out, and the browser has scrolled to keep in view what was.
    if (due.size === 0) requestAnimationFrame(() => setTimeout(measureDue));
    due.add(measure);
  };
  const changes = new MutationObserver(measureSoon);
  changes.observe(scroller, { childList: true, subtree: true });
  // What stands in the middle of a box moves with its height. Noted only at the next change, it would seem to have moved then.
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

/** For every list that others change while one is about to press something in it. Can be used as a `ref`. */
export function watchRows(list: Element | null): () => void {
  return list ? watchList(list, scrollerOf(list) ?? list) : () => undefined;
}

/** What lay over the page last, and when it went. */
let gone: { readonly box: DOMRect; readonly since: number } | undefined;

/**
 * For a dialog that others may end while one is about to press something in it. Nothing lies above it, unlike a toast, which
 * a menu may cover. Can be used as a `ref`.
 */
export function noteEnd(notice: Element | null | undefined): () => void {
  // Not the press: a finger that rests there as it goes would click what lies behind it.
  let clickedAt = Number.NEGATIVE_INFINITY;
  notice?.addEventListener('click', () => {
    clickedAt = performance.now();
  });
  return () => {
    // Who closes it reaches for what lies behind it.
    const isClosed = performance.now() - clickedAt < CLOSED_WITHIN_MS;
    if (notice && !isClosed) gone = { box: notice.getBoundingClientRect(), since: performance.now() };
  };
}

/** For what comes by itself, and lies over what one may be about to press. Can be used as a `ref`. */
export function noteSurprise(notice: Element | null): void {
  if (notice) spots.set(notice, { place: { x: 0, y: 0 }, since: performance.now() });
}

/** Since when each layer over the page can be seen. */
const openings = new WeakMap<Element, number>();

/** For what one has opened over the page. On a slow one, whoever has seen nothing happen yet presses the same place again. */
export function noteOpening(layer: Element): void {
  openings.set(layer, Number.POSITIVE_INFINITY);
  requestAnimationFrame(() => setTimeout(() => openings.set(layer, performance.now())));
}

type Press = Pick<MouseEvent, 'target' | 'clientX' | 'clientY' | 'timeStamp'>;

/**
 * Whether what is pressed there has come under the pointer by itself, too lately to be meant. `before` is what the last press
 * met, if that was there, too.
 */
export function hasJustShifted(press: Press, before?: Element | null): boolean {
  measureDue();
  let at = press.target instanceof Element ? press.target : null;
  // A press there does nothing but write on. Without it, the next words would go elsewhere.
  if (at?.matches('textarea')) return false;
  if (gone && press.timeStamp - gone.since < UNSEEN_MS && isIn(gone.box, press.clientX, press.clientY))
    return true;
  // Whoever presses elsewhere has seen it go.
  gone = undefined;
  // Whoever has pressed something in a layer has seen it.
  const isImpatient = (layer: Element) =>
    before && !layer.contains(before) && press.timeStamp - (openings.get(layer) ?? 0) < UNSEEN_MS;
  // A row may stand still in a notice that has just come.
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
