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
import { findScroller } from '../findScroller.ts';

type Id = string | number;
type Item = { readonly id: Id };

/** The rendered lines: `from` up to, but not including, `to`. A line is one item, or a whole row of a grid. */
type RenderedRange = {
  readonly from: number;
  readonly to: number;
  /**
   * Items that stay rendered even when scrolled far away: they have the focus, something open, an
   * action running or an error.
   */
  readonly pinned: readonly Id[];
  readonly columns: number;
  readonly rowGap: number;
  /** Estimated height of lines that were never rendered. */
  readonly estimatedHeight: number;
};

const PINNED = ':has(:focus, [open], [aria-expanded="true"], [aria-busy="true"], [role="alert"])';

/** Scroll position and measured heights of a list. Pass it again when the list is reopened, to show the same part. */
export type ListPosition = { top: number; range: RenderedRange; readonly heights: Map<Id, number> };

export const createListPosition = (): ListPosition => ({
  top: 0,
  range: { from: 0, to: 1, pinned: [], columns: 1, rowGap: 0, estimatedHeight: 0 },
  heights: new Map(),
});

/** Lists with this many items or fewer are rendered completely. */
const ALWAYS_COMPLETE = 8;

/** Distance at which a gap is filled, in heights of the scroll area. */
const FILL_DISTANCE = 0.5;
/** How far ahead items are rendered, in heights of the scroll area. */
const RENDER_AHEAD = 1;

type LongListProps<Listed extends Item> = Omit<ComponentProps<'ul'>, 'children' | 'ref'> & {
  items: readonly Listed[];
  /** Renders an item as one `li`, with the item's id as its key. */
  row(item: Listed): ReactNode;
  /** Returns the text by which the browser's search finds an item that isn't rendered. */
  getText(item: Listed): string;
  /** The current item. Always rendered, so that it can be scrolled to. */
  currentId?: Id | null;
  place?: ListPosition;
};

/**
 * A virtualized list or grid, which renders only the items near the viewport. The first and last line are always rendered,
 * and so are the neighbours of the focused item, so Tab works as in any other list.
 */
export function LongList<Listed extends Item>(props: LongListProps<Listed>) {
  const { items, row, getText, currentId, place: savedPlace, ...rest } = props;
  const list = useRef<HTMLUListElement>(null);
  const [place] = useState(() => savedPlace ?? createListPosition());
  const { heights } = place;
  const [range, setRange] = useState(place.range);
  const { from, to, pinned, columns, rowGap, estimatedHeight } = range;
  /** Used to keep the visible items in place when the number of columns changes. */
  const anchor = useRef<{ readonly item: Element; readonly top: number }>(null);

  const getId = (at: number) => items[at]?.id ?? '';
  const measure = () => {
    if (!list.current) return;
    const rendered = getRenderedItems(list.current);
    for (const [at, item] of rendered) {
      item.setAttribute('aria-posinset', `${at + 1}`);
      item.setAttribute('aria-setsize', `${items.length}`);
    }
    const scroller = items.length > ALWAYS_COMPLETE ? findScroller(list.current) : null;
    const view = scroller?.getBoundingClientRect();
    // Hidden elements have no height.
    if (!scroller || !view?.height) return;
    if (anchor.current) scroller.scrollTop += getTop(anchor.current.item) - anchor.current.top;
    anchor.current = null;

    const grid = getGrid(list.current);
    const hasNewColumns = grid.columns !== columns;
    if (hasNewColumns) heights.clear();
    for (const [at, item] of rendered) heights.set(getId(at), item.getBoundingClientRect().height);
    const { top, bottom: end } = list.current.getBoundingClientRect();
    const isInView = top < view.bottom && end > view.top;
    const distance = ([, item]: (typeof rendered)[number]) => Math.abs(getTop(item) - view.top);
    // Chosen by distance, because with many more columns, all items that were visible may have moved out of view.
    const seen =
      hasNewColumns &&
      isInView &&
      rendered.reduce((one, other) => (distance(other) < distance(one) ? other : one));
    if (seen) anchor.current = { item: seen[1], top: getTop(seen[1]) };

    // Keeps the estimate while there is a gap above. A new estimate would resize the gap and move the visible items.
    const newEstimate = from > 0 && !hasNewColumns ? estimatedHeight : average([...heights.values()]);
    let bottom = top - view.top;
    const bottoms: number[] = [];
    for (let at = 0; at < items.length; at += grid.columns) {
      bottom += (heights.get(getId(at)) ?? newEstimate) + grid.rowGap;
      bottoms.push(bottom);
    }
    const countUpTo = (height: number) => bottoms.filter(one => one < height).length;
    const next: RenderedRange = {
      from: countUpTo(-RENDER_AHEAD * view.height),
      to: countUpTo((1 + RENDER_AHEAD) * view.height) + 1,
      pinned: rendered.filter(one => one === seen || one[1].matches(PINNED)).map(([at]) => getId(at)),
      ...grid,
      estimatedHeight: newEstimate,
    };
    place.range = next;
    if (!isEqual(range, next)) setRange(next);
  };

  useLayoutEffect(() => {
    const scroller = savedPlace && findScroller(list.current);
    if (!scroller) return;
    scroller.scrollTop = savedPlace.top;
    return () => {
      savedPlace.top = scroller.scrollTop;
    };
  }, [savedPlace]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: anything else that changes a height also resizes the list, which is observed
  useLayoutEffect(measure, [items, range]);
  const onResize = useEffectEvent(measure);
  useEffect(() => {
    if (!list.current) return;
    const observer = new ResizeObserver(() => onResize());
    observer.observe(list.current);
    return () => observer.disconnect();
  }, []);
  /**
   * Renders the neighbours immediately. A held arrow key is faster than the observers, and would skip items
   * that aren't rendered yet.
   */
  const renderNeighbours = ({ target }: FocusEvent) => {
    const item = [...(list.current?.children ?? [])].find(child => child.contains(target));
    if ([item?.previousElementSibling, item?.nextElementSibling].some(isGap)) flushSync(measure);
  };

  const getLine = (at: number) => Math.floor(at / columns);
  const findIndexOf = (id?: Id | null) => items.findIndex(one => one.id === id);
  const besidePinned = pinned.map(findIndexOf).flatMap(at => [at - columns, at, at + columns]);
  const alwaysRendered = new Set([0, items.length - 1, findIndexOf(currentId), ...besidePinned].map(getLine));
  const isRendered = (line: number) =>
    items.length <= ALWAYS_COMPLETE || (line >= from && line < to) || alwaysRendered.has(line);
  const rows: ReactNode[] = [];
  for (let line = 0; line * columns < items.length; line++) {
    const start = line;
    let height = -rowGap;
    // The last line is always rendered, so this loop ends.
    for (; !isRendered(line); line++)
      height += (heights.get(getId(line * columns)) ?? estimatedHeight) + rowGap;
    const left = items.slice(start * columns, line * columns);
    if (left.length > 0) {
      rows.push(
        <Gap
          // Each range gets a new gap with a new observer, which also reports a gap that is already near.
          key={`${start} to ${line}`}
          count={left.length}
          height={height}
          onNear={measure}
        >
          {left.map(getText).join('\n')}
        </Gap>,
      );
    }
    rows.push(...items.slice(line * columns, (line + 1) * columns).map(row));
  }
  return (
    <ul ref={list} {...rest} onFocus={renderNeighbours}>
      {rows}
    </ul>
  );
}

const isGap = (child?: Element | null) => child?.hasAttribute('data-left') ?? false;

/** Returns the rendered items, each with its index in the list. */
function getRenderedItems(list: Element): readonly (readonly [at: number, element: Element])[] {
  let next = 0;
  return [...list.children].flatMap(child => {
    const at = next;
    next += Number(child.getAttribute('data-left') ?? 1);
    return isGap(child) ? [] : [[at, child] as const];
  });
}

function getGrid(list: Element) {
  const { gridTemplateColumns, rowGap } = getComputedStyle(list);
  return { columns: gridTemplateColumns.split(' ').length, rowGap: Number.parseFloat(rowGap) || 0 };
}

const isEqual = (one: RenderedRange, other: RenderedRange) => JSON.stringify(one) === JSON.stringify(other);

const getTop = (element: Element) => element.getBoundingClientRect().top;

const average = (values: readonly number[]) =>
  values.reduce((sum, value) => sum + value, 0) / (values.length || 1);

type GapProps = {
  count: number;
  height: number;
  onNear(): void;
  /** Text of the items that aren't rendered. */
  children: string;
};

/** Placeholder for items that are far away. */
function Gap({ count, height, onNear, children }: GapProps) {
  const gap = useRef<HTMLLIElement>(null);
  const text = useRef<HTMLDivElement>(null);
  const notify = useEffectEvent(onNear);
  useEffect(() => {
    if (!gap.current) return;
    const observer = new IntersectionObserver(
      changes => {
        // Lets the browser's search find the text, and show it until the items are rendered. React doesn't support this
        // value. Setting it earlier would force a new page layout for each list that measures itself.
        text.current?.setAttribute('hidden', 'until-found');
        if (changes.some(({ isIntersecting }) => isIntersecting)) notify();
      },
      { root: findScroller(gap.current), rootMargin: `${100 * FILL_DISTANCE}% 0px` },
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
