// @vitest-environment happy-dom
import { afterEach, expect, it, vi } from 'vitest';
import { keepScroll } from './keepScroll.ts';

const VIEW = 500;
const ROW = 50;

/** Creates a list of 40 messages that scrolls as in a browser. `id` of a row is its message's id. */
function createList() {
  const list = document.createElement('div');
  const content = list.appendChild(document.createElement('div'));
  // The layout comes from this map alone: 40 rows of 50 give a height of 2,000, so the end lies at
  // a `scrollTop` of 1,500.
  const heights = new Map(Array.from({ length: 40 }, (_, index) => [index + 1, ROW]));
  let view = VIEW;
  let scrollTop = 0;
  let resize = (): void => undefined;
  const getHeight = () => [...heights.values()].reduce((sum, height) => sum + height, 0);
  const getTop = (id: number) =>
    [...heights].reduce((top, [row, height]) => (row < id ? top + height : top), -scrollTop);
  const scrollTo = (top: number) => {
    scrollTop = Math.max(0, Math.min(top, getHeight() - view));
  };
  // Must be in place before `keepScroll` runs, which constructs its observer at once. The callback
  // is kept so that the tests decide when a resize is noticed.
  vi.stubGlobal(
    'ResizeObserver',
    class {
      constructor(onResize: () => void) {
        resize = onResize;
      }
      observe = vi.fn();
    },
  );
  // These stand in for the layout that the test DOM doesn't compute. `scrollTo` ignores
  // `behavior`, so smooth scrolls arrive at once, too.
  Object.defineProperties(list, {
    clientHeight: { get: () => view },
    scrollHeight: { get: getHeight },
    scrollTop: { get: () => scrollTop },
    scrollTo: { value: ({ top }: ScrollToOptions) => scrollTo(top ?? 0) },
  });
  const addRows = () =>
    content.replaceChildren(
      ...[...heights.keys()].map(id => {
        const row = document.createElement('article');
        row.setAttribute('data-mid', `${id}`);
        row.getBoundingClientRect = () => new DOMRect(0, getTop(id), 0, heights.get(id));
        return row;
      }),
    );
  addRows();
  const keeper = keepScroll(list, content, { onFollow: vi.fn(), onNearTop: vi.fn(), onShort: vi.fn() });
  // The first measurement moves the list from 0 to its end, as no anchor is set yet.
  resize();
  const scrolled = () => list.dispatchEvent(new Event('scroll'));
  return {
    keeper,
    getTop,
    toEnd: () => getHeight() - view - scrollTop,
    scrollBy(by: number) {
      scrollTo(scrollTop + by);
      scrolled();
    },
    /** Opens the list at a message. */
    openAt(id: number) {
      const row = keeper.findFrom(id);
      if (row) keeper.goTo(row, 12);
      scrolled();
    },
    /** Changes the heights of rows. Null deletes them. */
    change(rows: Readonly<Record<number, number | null>>, height = VIEW) {
      // Has to be asked before the loop below adds the new ids to `heights`.
      const isNew = Object.keys(rows).some(id => !heights.has(Number(id)));
      for (const [id, next] of Object.entries(rows)) {
        if (next === null) heights.delete(Number(id));
        else heights.set(Number(id), next);
      }
      view = height;
      addRows();
      if (isNew) keeper.handleNewest();
      // Browsers may already notice here that the list has become too short for its position.
      scrollTo(scrollTop);
      scrolled();
      resize();
      // Reports the scroll that `restore` may just have made, which the keeper must recognise as
      // its own.
      scrolled();
    },
  };
}

afterEach(() => void vi.unstubAllGlobals());

type Change = Parameters<ReturnType<typeof createList>['change']>;
const message: Change = [{ 41: ROW }];
const keyboard: Change = [{}, 250];

it.each<[string, Change]>([
  ['a message arrives', message],
  ['an image loads', [{ 38: 300 }]],
  ['messages are deleted', [{ 38: null, 39: null }]],
  ['the keyboard opens', keyboard],
])('stays at the end when %s, but does not move someone who has scrolled up', (_, change) => {
  // 79 is the largest whole distance below `NEAR_END`, so it still counts as the end.
  for (const up of [0, 79]) {
    const list = createList();
    list.scrollBy(-up);
    list.change(...change);
    expect(list.toEnd()).toBe(0);
  }
  const list = createList();
  list.scrollBy(-200);
  // At a `scrollTop` of 1,300, the anchor is row 27 at the top edge, and row 31 starts 200 below
  // it.
  const top = list.getTop(31);
  list.change(...change);
  expect(list.getTop(31)).toBe(top);
});

it.each([
  ['grows', { 3: 300 }],
  ['shrinks', { 3: 10, 4: 10, 5: 10 }],
  ['is deleted', { 3: null, 4: null, 5: null }],
])('does not move someone who has scrolled up when something above %s', (_, change) => {
  const list = createList();
  list.scrollBy(-200);
  const top = list.getTop(31);
  list.change(change);
  expect(list.getTop(31)).toBe(top);
});

it('opens at the first unread message, and keeps it visible until a message arrives or the keyboard opens', () => {
  document.body.appendChild(document.createElement('input')).focus();
  for (const change of [message, keyboard]) {
    const list = createList();
    list.openAt(35);
    // Row 35 starts at 1,700, so placing it 12 below the top would take 1,688, but the list stops
    // at 1,500. The anchor still remembers the 12, which is reached once the content grows.
    expect(list.toEnd()).toBe(0);
    list.change({ 3: 300, 39: 300 });
    expect(list.getTop(35)).toBe(12);
    list.change({ 39: ROW });
    list.change(...change);
    expect(list.toEnd()).toBe(0);
  }
});

it('scrolls to new messages again after the messages below were deleted', () => {
  const list = createList();
  list.scrollBy(-100);
  // The list is now 1,900 high and ends at 1,400, where it already stands. Nothing scrolls, so
  // `restore` itself has to notice that the end is in view.
  list.change({ 39: null, 40: null });
  list.change({ 41: 200 });
  expect(list.toEnd()).toBe(0);
});
