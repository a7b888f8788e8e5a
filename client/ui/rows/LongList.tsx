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

/**
 * The lines that are rendered: `from` up to, but without, `to`. A line is one item, or all items side by side in a grid.
 */
type Shown = {
  readonly from: number;
  readonly to: number;
  /**
   * Items that stay rendered even when scrolled far away: they have the focus, something open, an
   * action running or an error.
   */
  readonly held: readonly Id[];
  readonly columns: number;
  readonly rowGap: number;
  /** Estimated height of lines that were never rendered. */
  readonly usualHeight: number;
};

const HELD = ':has(:focus, [open], [aria-expanded="true"], [aria-busy="true"], [role="alert"])';

/** Scroll position and measured heights of a list. Pass it again when the list is reopened, to show the same part. */
export type ListPlace = { top: number; shown: Shown; readonly heights: Map<Id, number> };

export const newListPlace = (): ListPlace => ({
  top: 0,
  shown: { from: 0, to: 1, held: [], columns: 1, rowGap: 0, usualHeight: 0 },
  heights: new Map(),
});

/** Lists with this many items or fewer are rendered completely. */
const FEW = 8;

/** Distance at which a gap is filled, in heights of the scroll area. */
const NEAR = 0.5;
/** How far ahead items are rendered, in heights of the scroll area. */
const AHEAD = 1;

type LongListProps<Listed extends Item> = Omit<ComponentProps<'ul'>, 'children' | 'ref'> & {
  items: readonly Listed[];
  /** Renders an item as one `li`, with the item's id as its key. */
  row(item: Listed): ReactNode;
  /** Returns the text by which the browser's search finds an item that isn't rendered. */
  textOf(item: Listed): string;
  /** The current item. Always rendered, so that it can be scrolled to. */
  currentId?: Id | null;
  place?: ListPlace;
};

/**
 * A list or grid of any length that renders only the items near the viewport. The first and last line are always rendered,
 * and so are the neighbours of the focused item, so Tab works as in any other list.
 */
export function LongList<Listed extends Item>(props: LongListProps<Listed>) {
  const { items, row, textOf, currentId, place: kept, ...rest } = props;
  const list = useRef<HTMLUListElement>(null);
  const [place] = useState(() => kept ?? newListPlace());
  const { heights } = place;
  const [shown, setShown] = useState(place.shown);
  const { from, to, held, columns, rowGap, usualHeight } = shown;
  /** Keeps the visible items in place when the number of columns changes, which moves everything. */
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
    // Hidden elements have no height.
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
    // If there are many more columns now, all items that were visible may have moved out of view.
    const seen =
      isRearranged &&
      isInView &&
      drawn.reduce((one, other) => (distance(other) < distance(one) ? other : one));
    if (seen) anchor.current = { item: seen[1], top: topOf(seen[1]) };

    // Measuring another line must not move the items above.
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
  // biome-ignore lint/correctness/useExhaustiveDependencies: anything else that changes a height also resizes the list, which is observed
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
  /**
   * Renders the neighbours immediately. A held arrow key is faster than the observers, and would skip items
   * that aren't rendered yet.
   */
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
          // A new gap for each range, because an observer also reports elements that it has just started to observe.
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

/** Returns the rendered items, each with its index in the list. */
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
  /** Text of the missing items. */
  children: string;
};

/** Placeholder for items that are far away. */
function Gap({ count, height, onNear, children }: GapProps) {
  const gap = useRef<HTMLLIElement>(null);
  const text = useRef<HTMLDivElement>(null);
  const tell = useEffectEvent(onNear);
  useEffect(() => {
    if (!gap.current) return;
    const observer = new IntersectionObserver(
      changes => {
        // Lets the browser's search find the text, and show it until the items are rendered. React doesn't support this
        // value. Setting it earlier would force a new page layout for each list that measures itself.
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
