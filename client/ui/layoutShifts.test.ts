// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { hasJustShifted, trackOpening, trackSurprise, watchList } from './layoutShifts.ts';

const ROW = 40;

let scroller: HTMLElement;
let list: HTMLElement;
let stop: () => void;

beforeEach(async () => {
  vi.useFakeTimers();
  document.body.innerHTML = '<main><p></p><ul></ul></main>';
  scroller = document.querySelector('main') as HTMLElement;
  list = document.querySelector('ul') as HTMLElement;
  // Simulates rows, one below the other. The text of the scroller's first element is the height of everything above them.
  vi.spyOn(HTMLElement.prototype, 'getBoundingClientRect').mockImplementation(function (this: HTMLElement) {
    // A narrow column also pushes the rows down by one row, as if the text above them wrapped.
    const isNarrow = scroller.hasAttribute('data-narrow');
    if (this === scroller) return new DOMRect(0, 0, isNarrow ? 150 : 200, 400);
    const above = Number(scroller.firstElementChild?.textContent) + (isNarrow ? ROW : 0);
    return new DOMRect(0, above + ROW * [...list.children].indexOf(this) - scroller.scrollTop, 200, ROW);
  });
  // Watching starts before the rows exist, so the first measurement finds them all new and treats
  // the list as just opened. The 1,000 ms below let that opening period end, or later changes
  // wouldn't block presses.
  stop = watchList(list, scroller);
  await show('Sam Noor Kofi Theo');
  await vi.advanceTimersByTimeAsync(1_000);
});
afterEach(() => {
  // Also removes a measurement that is still waiting. The waiting set is shared by all lists, and
  // while it isn't empty, no new frame is requested, so a leftover would stall the next test.
  stop();
  vi.restoreAllMocks();
  vi.useRealTimers();
});

/** Reuses the elements of existing rows, like React. */
async function show(names: string, above = 0): Promise<void> {
  // Positions are stored per element, so a recreated row would count as new instead of moved.
  const rows = new Map([...list.children].map(row => [row.textContent, row]));
  const rowOf = (name: string) =>
    rows.get(name) ?? Object.assign(document.createElement('li'), { textContent: name });
  list.replaceChildren(...names.split(' ').map(rowOf));
  scroller.firstElementChild?.replaceChildren(`${above}`);
  // Long enough for the frame and timeout that measure the change, but well below the 300 ms in
  // which presses are blocked.
  await vi.advanceTimersByTimeAsync(50);
}

/**
 * Without the event, the scrolling counts as the browser's own and not as the user's.
 */
const scroll = (top: number, isReported = true) => {
  scroller.scrollTop = top;
  if (isReported) scroller.dispatchEvent(new Event('scroll'));
};

/** Returns the name of the row that reacts to a press at this height. */
function pressAt(y: number): string | null {
  const target = [...list.children].find(row => {
    const { top, bottom } = row.getBoundingClientRect();
    // The bottom edge belongs to the next row, so a press at 40 hits only the second one.
    return top <= y && y < bottom;
  });
  const isIgnored = hasJustShifted({
    target: target ?? null,
    clientX: 100,
    clientY: y,
    timeStamp: performance.now(),
  });
  return isIgnored ? null : (target?.textContent ?? null);
}

// Rows start at 0, 40, 80 and 120. When Theo moves to the top, Sam goes from 0 to 40. A press at
// 50 is then checked at 50 + 40 - 0 = 90, outside Sam's box of 40 to 80, and is ignored. A shift
// of 5 turns 50 into 55, which is still inside Noor's box of 45 to 85.
test.each<[string, () => unknown, number, string | null]>([
  ['nothing has changed', () => undefined, 50, 'Noor'],
  ['another row has moved there', () => show('Theo Sam Noor Kofi'), 50, null],
  ['a new row has appeared there', () => show('Ines Sam Noor Kofi Theo'), 10, null],
  [
    'the first row has appeared in an empty list',
    async () => {
      list.replaceChildren();
      // Measuring the empty list starts a new opening period, because no known row is left.
      // Waiting 1,100 ms outlasts it, so the next row counts as a surprise.
      await vi.advanceTimersByTimeAsync(1_100);
      return show('Ines');
    },
    10,
    null,
  ],
  [
    'the rows of a slow list have loaded',
    async () => {
      list.replaceChildren();
      // With a skeleton in the scroller, the empty list counts as still loading, so its first rows
      // count as an opening.
      list.insertAdjacentHTML('afterend', '<div class="skeleton"></div>');
      await vi.advanceTimersByTimeAsync(1_100);
      list.nextElementSibling?.remove();
      return show('Ines');
    },
    10,
    'Ines',
  ],
  ['content above the list has pushed it down', () => show('Sam Noor Kofi Theo', ROW), 50, null],
  ['other rows have changed places', () => show('Sam Noor Theo Kofi'), 50, 'Noor'],
  ['the row has only moved a little', () => show('Sam Noor Kofi Theo', 5), 50, 'Noor'],
  [
    'the change has been visible long enough',
    () => show('Theo Sam Noor Kofi').then(() => vi.advanceTimersByTime(300)),
    50,
    'Sam',
  ],
  ['the user has scrolled', () => scroll(ROW), 50, 'Kofi'],
  [
    'the user has scrolled, and something else is new',
    () => {
      scroll(ROW);
      return show('Sam Noor Kofi Theo Ines');
    },
    50,
    'Kofi',
  ],
  [
    'the user has scrolled, and the row at the pointer is new',
    () => {
      scroll(ROW);
      return show('Sam Noor Kofi Theo Ines');
    },
    130,
    'Ines',
  ],
  [
    'the browser has kept the row in view',
    () => {
      const shown = show('Ines Sam Noor Kofi Theo');
      // Must run before `shown` is awaited, because the measurement has to see both changes at
      // once: Noor is now third, but 80 - 40 leaves it at 40, where it was.
      scroll(ROW, false);
      return shown;
    },
    50,
    'Noor',
  ],
  ['something has appeared above the row by itself', () => trackSurprise(list.children[1] ?? null), 50, null],
  ['the whole list has appeared by itself', () => trackSurprise(list), 50, null],
  [
    'something else is new, long after the column became narrower',
    () => {
      // Sam moves from 0 to 40, but a changed width counts as an opening, so the press still
      // works.
      scroller.setAttribute('data-narrow', '');
      return show('Sam Noor Kofi Theo Ines');
    },
    50,
    'Sam',
  ],
  ['another list has just opened', () => show('Ada Wren Otis'), 50, 'Wren'],
  [
    'another list has just opened, in two steps',
    () => show('Ada Wren Otis').then(() => show('Luca Ada Wren Otis')),
    50,
    'Ada',
  ],
])('a press works only if the user could see its target: %s', async (_what, change, y, pressed) => {
  await change();
  expect(pressAt(y)).toBe(pressed);
});

test('a repeated press on a slow button does nothing in the layer it opened, but any other press works', async () => {
  // The target is a row, while the opening is recorded for the list. The check finds it by going
  // up through the parents.
  const press = { target: list.children[0] ?? null, clientX: 0, clientY: 0 };
  const isIgnored = (before?: Element) => hasJustShifted({ ...press, timeStamp: performance.now() }, before);
  const opener = document.createElement('button');
  trackOpening(list);
  // Until the layer has been on screen for a frame, its opening time is infinite, so a repeated
  // press is ignored however slow the device is. A previous press inside the list shows that the
  // user has seen it.
  expect([isIgnored(opener), isIgnored(), isIgnored(list.children[1])]).toEqual([true, false, false]);
  await vi.advanceTimersByTimeAsync(200);
  expect(isIgnored(opener)).toBe(true);
  // Now 400 ms have passed, more than the 300 ms counted from shortly after the first frame.
  await vi.advanceTimersByTimeAsync(200);
  expect(isIgnored(opener)).toBe(false);
});
