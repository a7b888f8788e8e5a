import {
  type ComponentProps,
  type FocusEvent,
  type ReactNode,
  useEffect,
  useEffectEvent,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import { flushSync } from 'react-dom';
import { scrollerOf, watchRows } from '../layoutShifts.ts';

type Id = string | number;
type Item = { readonly id: Id };

/** A line is as many items as stand beside each other: one, except in a grid. Those from one to another are drawn. */
type Shown = {
  readonly from: number;
  readonly to: number;
  /** Items with the focus, with something open, at work or with a failure to tell stay, however far one scrolls meanwhile. */
  readonly held: readonly Id[];
  readonly columns: number;
  readonly rowGap: number;
  /** The height of a line that was never drawn. */
  readonly usualHeight: number;
};

const HELD = ':has(:focus, [open], [aria-expanded="true"], [aria-busy="true"], [role="alert"])';

/** The scroll position and the measured items of a list. Given back at the next opening, the list stands as it was left. */
export type ListPlace = { top: number; shown: Shown; readonly heights: Map<Id, number> };

export const newListPlace = (): ListPlace => ({
  top: 0,
  shown: { from: 0, to: 1, held: [], columns: 1, rowGap: 0, usualHeight: 0 },
  heights: new Map(),
});

/** So few are all drawn, wherever they are. */
const FEW = 8;

/** In heights of what scrolls: a gap that comes nearer than this is filled … */
const NEAR = 0.5;
/** … and so far ahead. */
const AHEAD = 1;

type LongListProps<Listed extends Item> = Omit<ComponentProps<'ul'>, 'children' | 'ref'> & {
  items: readonly Listed[];
  /** Draws an item: one `li` that has the item's id as its key. */
  row(item: Listed): ReactNode;
  /** By what the browser's own search finds an item that is not drawn. */
  textOf(item: Listed): string;
  /** The item that one is at: drawn wherever it is, so that it can be scrolled to. */
  currentId?: Id | null;
  place?: ListPlace;
};

/**
 * A list or a grid that draws only what is near the window, however long it is. The first and the last line are always
 * there, and those beside the focus, so the Tab key leads through it as through any other.
 */
export function LongList<Listed extends Item>(props: LongListProps<Listed>) {
  const { items, row, textOf, currentId, place: kept, ...rest } = props;
  const list = useRef<HTMLUListElement>(null);
  const [place] = useState(() => kept ?? newListPlace());
  const { heights } = place;
  const [shown, setShown] = useState(place.shown);
  const { from, to, held, columns, rowGap, usualHeight } = shown;
  /** What one sees stays where it is when another column finds room, which moves everything. */
  const anchor = useRef<{ readonly item: Element; readonly top: number }>(null);

  const idAt = (at: number) => items[at]?.id ?? '';
  const look = () => {
    if (!list.current) return;
    const drawn = drawnIn(list.current);
    for (const [at, item] of drawn) {
      item.setAttribute('aria-posinset', `${at + 1}`);
      item.setAttribute('aria-setsize', `${items.length}`);
    }
    const scroller = items.length > FEW ? scrollerOf(list.current) : null;
    const view = scroller?.getBoundingClientRect();
    // Nothing has a height while it is hidden.
    if (!scroller || !view?.height) return;
    if (anchor.current) scroller.scrollTop += topOf(anchor.current.item) - anchor.current.top;
    anchor.current = null;

    const grid = gridOf(list.current);
    const isRearranged = grid.columns !== columns;
    if (isRearranged) heights.clear();
    for (const [at, item] of drawn) heights.set(idAt(at), item.getBoundingClientRect().height);
    const { top, bottom: end } = list.current.getBoundingClientRect();
    const isInView = top < view.bottom && end > view.top;
    const distance = ([, item]: (typeof drawn)[number]) => Math.abs(topOf(item) - view.top);
    // Where many more find room beside each other, all that was in view may have moved out of it by now.
    const seen =
      isRearranged &&
      isInView &&
      drawn.reduce((one, other) => (distance(other) < distance(one) ? other : one));
    if (seen) anchor.current = { item: seen[1], top: topOf(seen[1]) };

    // What stands above may not move when another line is measured.
    const usual = from > 0 && !isRearranged ? usualHeight : average([...heights.values()]);
    let bottom = top - view.top;
    const bottoms: number[] = [];
    for (let at = 0; at < items.length; at += grid.columns) {
      bottom += (heights.get(idAt(at)) ?? usual) + grid.rowGap;
      bottoms.push(bottom);
    }
    const countUpTo = (height: number) => bottoms.filter(one => one < height).length;
    const next: Shown = {
      from: countUpTo(-AHEAD * view.height),
      to: countUpTo((1 + AHEAD) * view.height) + 1,
      held: drawn.filter(one => one === seen || one[1].matches(HELD)).map(([at]) => idAt(at)),
      ...grid,
      usualHeight: usual,
    };
    place.shown = next;
    if (!isSame(shown, next)) setShown(next);
  };

  useLayoutEffect(() => {
    const scroller = kept && scrollerOf(list.current);
    if (!scroller) return;
    scroller.scrollTop = kept.top;
    return () => {
      kept.top = scroller.scrollTop;
    };
  }, [kept]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: what else changes a height changes that of the list
  useLayoutEffect(look, [items, shown]);
  const onResize = useEffectEvent(look);
  useEffect(() => {
    if (!list.current) return;
    const sizes = new ResizeObserver(() => onResize());
    sizes.observe(list.current);
    const stopWatching = watchRows(list.current);
    return () => {
      sizes.disconnect();
      stopWatching();
    };
  }, []);
  /** A key that is held is faster than any observer, and would run past all that is not drawn yet. */
  const drawBeside = ({ target }: FocusEvent) => {
    const item = [...(list.current?.children ?? [])].find(child => child.contains(target));
    if ([item?.previousElementSibling, item?.nextElementSibling].some(isGap)) flushSync(look);
  };

  const lineOf = (at: number) => Math.floor(at / columns);
  const placeOf = (id?: Id | null) => items.findIndex(one => one.id === id);
  const besideHeld = held.map(placeOf).flatMap(at => [at - columns, at, at + columns]);
  const always = new Set([0, items.length - 1, placeOf(currentId), ...besideHeld].map(lineOf));
  const isDrawn = (line: number) => items.length <= FEW || (line >= from && line < to) || always.has(line);
  const rows: ReactNode[] = [];
  for (let line = 0; line * columns < items.length; line++) {
    const start = line;
    let height = -rowGap;
    // The last line is always drawn.
    for (; !isDrawn(line); line++) height += (heights.get(idAt(line * columns)) ?? usualHeight) + rowGap;
    const left = items.slice(start * columns, line * columns);
    if (left.length > 0) {
      rows.push(
        <Gap
          // A new one for each place: an observer tells of what it has just begun to observe, too.
          key={`${start} to ${line}`}
          count={left.length}
          height={height}
          onNear={look}
        >
          {left.map(textOf).join('\n')}
        </Gap>,
      );
    }
    rows.push(...items.slice(line * columns, (line + 1) * columns).map(row));
  }
  return (
    <ul ref={list} {...rest} onFocus={drawBeside}>
      {rows}
    </ul>
  );
}

const isGap = (child?: Element | null) => child?.hasAttribute('data-left') ?? false;

/** The items that are drawn, each after its place in the list. */
function drawnIn(list: Element): readonly (readonly [at: number, element: Element])[] {
  let next = 0;
  return [...list.children].flatMap(child => {
    const at = next;
    next += Number(child.getAttribute('data-left') ?? 1);
    return isGap(child) ? [] : [[at, child] as const];
  });
}

function gridOf(list: Element) {
  const { gridTemplateColumns, rowGap } = getComputedStyle(list);
  return { columns: gridTemplateColumns.split(' ').length, rowGap: Number.parseFloat(rowGap) || 0 };
}

const isSame = (one: Shown, other: Shown) => JSON.stringify(one) === JSON.stringify(other);

const topOf = (element: Element) => element.getBoundingClientRect().top;

const average = (values: readonly number[]) =>
  values.reduce((sum, value) => sum + value, 0) / (values.length || 1);

type GapProps = {
  count: number;
  height: number;
  onNear(): void;
  /** What the items would say. */
  children: string;
};

/** Stands in the place of items that are far away. */
function Gap({ count, height, onNear, children }: GapProps) {
  const gap = useRef<HTMLLIElement>(null);
  const text = useRef<HTMLDivElement>(null);
  const tell = useEffectEvent(onNear);
  useEffect(() => {
    if (!gap.current) return;
    const observer = new IntersectionObserver(
      changes => {
        // The browser finds what it says, and shows it until the items are drawn. React does not know this word. Set any
        // earlier, it would have the page laid out anew for each list that measures itself.
        text.current?.setAttribute('hidden', 'until-found');
        if (changes.some(({ isIntersecting }) => isIntersecting)) tell();
      },
      { root: scrollerOf(gap.current), rootMargin: `${100 * NEAR}% 0px` },
    );
    observer.observe(gap.current);
    return () => observer.disconnect();
  }, []);
  return (
    <li
      ref={gap}
      aria-hidden="true"
      data-left={count}
      style={{ gridColumn: '1 / -1', height, overflow: 'hidden' }}
    >
      <div ref={text} hidden style={{ lineHeight: `${height / count}px`, whiteSpace: 'pre' }}>
        {children}
      </div>
    </li>
  );
}
