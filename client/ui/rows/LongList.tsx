import {
  type ComponentProps,
  type ReactNode,
  useEffect,
  useEffectEvent,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';

type Item = { readonly id: string };

/** The rows from one place to another are drawn. */
type Shown = {
  readonly from: number;
  readonly to: number;
  /** Rows with the focus, with something open, at work or with a failure to tell stay, however far one scrolls meanwhile. */
  readonly held: readonly string[];
  /** The height of a row that was never drawn. */
  readonly usualHeight: number;
};

const HELD = ':has(:focus, [aria-expanded="true"], [aria-busy="true"], [role="alert"])';

/** The scroll position and the measured rows of a list. Given back at the next opening, the list stands as it was left. */
export type ListPlace = { top: number; shown: Shown; readonly heights: Map<string, number> };

/** Drawn at first, to see how high rows are. */
const FIRST = 8;

export const newListPlace = (): ListPlace => ({
  top: 0,
  shown: { from: 0, to: FIRST, held: [], usualHeight: 0 },
  heights: new Map(),
});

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
  place?: ListPlace;
};

/**
 * A list that draws only what is near the window, however long it is. The first and the last row are always there, and
 * those beside the focus, so the Tab key leads through it as through any other.
 */
export function LongList<Listed extends Item>(props: LongListProps<Listed>) {
  const { items, row, textOf, place: kept, ...rest } = props;
  const list = useRef<HTMLUListElement>(null);
  const [place] = useState(() => kept ?? newListPlace());
  const { heights } = place;
  const [shown, setShown] = useState(place.shown);
  const { from, to, held, usualHeight } = shown;

  const look = () => {
    const scroller = scrollerOf(list.current);
    const view = scroller?.getBoundingClientRect();
    // Nothing has a height while it is hidden.
    if (!list.current || !view?.height) return;
    const held: string[] = [];
    let at = 0;
    for (const child of list.current.children) {
      const left = Number(child.getAttribute('data-left'));
      const id = items[at]?.id ?? '';
      at += left || 1;
      if (left) continue;
      child.setAttribute('aria-posinset', `${at}`);
      child.setAttribute('aria-setsize', `${items.length}`);
      heights.set(id, child.getBoundingClientRect().height);
      if (child.matches(HELD)) held.push(id);
    }
    // What stands above may not move when another row is measured.
    const usual = from > 0 ? usualHeight : average([...heights.values()]);
    let bottom = list.current.getBoundingClientRect().top - view.top;
    const bottoms = items.map(({ id }) => {
      bottom += heights.get(id) ?? usual;
      return bottom;
    });
    const countUpTo = (height: number) => bottoms.filter(one => one < height).length;
    const next: Shown = {
      from: countUpTo(-AHEAD * view.height),
      to: countUpTo((1 + AHEAD) * view.height) + 1,
      held,
      usualHeight: usual,
    };
    place.shown = next;
    if (!isSame(shown, next)) setShown(next);
  };

  useLayoutEffect(() => {
    const scroller = scrollerOf(list.current);
    if (!kept || !scroller) return;
    scroller.scrollTop = kept.top;
    return () => {
      kept.top = scroller.scrollTop;
    };
  }, [kept]);
  useLayoutEffect(look);

  const besideHeld = new Set(items.flatMap(({ id }, at) => (held.includes(id) ? [at - 1, at, at + 1] : [])));
  const isDrawn = (at: number) =>
    (at >= from && at < to) || at === 0 || at === items.length - 1 || besideHeld.has(at);
  const rows: ReactNode[] = [];
  for (let at = 0; at < items.length; at++) {
    const item = items[at];
    if (item && isDrawn(at)) {
      rows.push(row(item));
      continue;
    }
    const start = at;
    while (!isDrawn(at + 1)) at++;
    const left = items.slice(start, at + 1);
    rows.push(
      <Gap
        // A new one for each place: an observer tells of what it has just begun to observe, too.
        key={`${start} to ${at}`}
        count={left.length}
        height={left.reduce((sum, { id }) => sum + (heights.get(id) ?? usualHeight), 0)}
        text={left.map(textOf).join('\n')}
        onNear={look}
      />,
    );
  }
  return (
    <ul ref={list} {...rest}>
      {rows}
    </ul>
  );
}

function scrollerOf(element: Element | null): Element | null {
  for (let outer = element?.parentElement; outer; outer = outer.parentElement)
    if (/auto|scroll/.test(getComputedStyle(outer).overflowY)) return outer;
  return null;
}

const isSame = (one: Shown, other: Shown) =>
  one.from === other.from &&
  one.to === other.to &&
  one.held.join() === other.held.join() &&
  one.usualHeight === other.usualHeight;

const average = (values: readonly number[]) =>
  values.reduce((sum, value) => sum + value, 0) / (values.length || 1);

type GapProps = {
  count: number;
  height: number;
  text: string;
  onNear(): void;
};

/** Stands in the place of rows that are far away. */
function Gap({ count, height, text, onNear }: GapProps) {
  const gap = useRef<HTMLLIElement>(null);
  const tell = useEffectEvent(onNear);
  useEffect(() => {
    if (!gap.current) return;
    const observer = new IntersectionObserver(
      changes => {
        if (changes.some(({ isIntersecting }) => isIntersecting)) tell();
      },
      { root: scrollerOf(gap.current), rootMargin: `${100 * NEAR}% 0px` },
    );
    observer.observe(gap.current);
    return () => observer.disconnect();
  }, []);
  return (
    <li ref={gap} aria-hidden="true" data-left={count} style={{ height, overflow: 'hidden' }}>
      <div
        // The browser finds what it says, and shows it until the rows are drawn.
        ref={found => found?.setAttribute('hidden', 'until-found')}
        style={{ lineHeight: `${height / count}px`, whiteSpace: 'pre' }}
      >
        {text}
      </div>
    </li>
  );
}
