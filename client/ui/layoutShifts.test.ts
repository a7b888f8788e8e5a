// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { hasJustShifted, noteEnd, noteOpening, noteSurprise, watchList } from './layoutShifts.ts';

const ROW = 40;

let scroller: HTMLElement;
let list: HTMLElement;
let stop: () => void;

beforeEach(async () => {
  vi.useFakeTimers();
  document.body.innerHTML = '<main><p></p><ul></ul></main>';
  scroller = document.querySelector('main') as HTMLElement;
  list = document.querySelector('ul') as HTMLElement;
  // Everything stands below each other, and what is above the list is as high as it says.
  vi.spyOn(HTMLElement.prototype, 'getBoundingClientRect').mockImplementation(function (this: HTMLElement) {
    const isNarrow = scroller.hasAttribute('data-narrow');
    if (this === scroller) return new DOMRect(0, 0, isNarrow ? 150 : 200, 400);
    const above = Number(scroller.firstElementChild?.textContent) + (isNarrow ? ROW : 0);
    return new DOMRect(0, above + ROW * [...list.children].indexOf(this) - scroller.scrollTop, 200, ROW);
  });
  stop = watchList(list, scroller);
  await show('Sam Noor Kofi Theo');
  await vi.advanceTimersByTimeAsync(1_000);
});
afterEach(() => {
  stop();
  vi.restoreAllMocks();
  vi.useRealTimers();
});

/** Rows keep their elements, as in React. */
async function show(names: string, above = 0): Promise<void> {
  const rows = new Map([...list.children].map(row => [row.textContent, row]));
  const rowOf = (name: string) =>
    rows.get(name) ?? Object.assign(document.createElement('li'), { textContent: name });
  list.replaceChildren(...names.split(' ').map(rowOf));
  scroller.firstElementChild?.replaceChildren(`${above}`);
  await vi.advanceTimersByTimeAsync(50);
}

const scroll = (top: number, isTold = true) => {
  scroller.scrollTop = top;
  if (isTold) scroller.dispatchEvent(new Event('scroll'));
};

/** Whose row takes a press there. */
function pressAt(y: number): string | null {
  const target = [...list.children].find(row => {
    const { top, bottom } = row.getBoundingClientRect();
    return top <= y && y < bottom;
  });
  const isUnseen = hasJustShifted({
    target: target ?? null,
    clientX: 100,
    clientY: y,
    timeStamp: performance.now(),
  });
  return isUnseen ? null : (target?.textContent ?? null);
}

test.each<[string, () => unknown, number, string | null]>([
  ['nothing has changed', () => undefined, 50, 'Noor'],
  ['another row has come there', () => show('Theo Sam Noor Kofi'), 50, null],
  ['a new row has come there', () => show('Ines Sam Noor Kofi Theo'), 10, null],
  [
    'the first row has come to an empty list',
    async () => {
      list.replaceChildren();
      await vi.advanceTimersByTimeAsync(1_100);
      return show('Ines');
    },
    10,
    null,
  ],
  [
    'the rows of a list that was slow to load have come',
    async () => {
      list.replaceChildren();
      list.insertAdjacentHTML('afterend', '<div class="skeleton"></div>');
      await vi.advanceTimersByTimeAsync(1_100);
      list.nextElementSibling?.remove();
      return show('Ines');
    },
    10,
    'Ines',
  ],
  ['what stands above the list has pushed it', () => show('Sam Noor Kofi Theo', ROW), 50, null],
  ['others have changed places', () => show('Sam Noor Theo Kofi'), 50, 'Noor'],
  ['the row has moved a little, and is still there', () => show('Sam Noor Kofi Theo', 5), 50, 'Noor'],
  ['one could see it', () => show('Theo Sam Noor Kofi').then(() => vi.advanceTimersByTime(300)), 50, 'Sam'],
  ['the reader has scrolled', () => scroll(ROW), 50, 'Kofi'],
  [
    'the reader has scrolled, and something else is new',
    () => {
      scroll(ROW);
      return show('Sam Noor Kofi Theo Ines');
    },
    50,
    'Kofi',
  ],
  [
    'the reader has scrolled to a row that is drawn only now',
    () => {
      scroll(ROW);
      return show('Sam Noor Kofi Theo Ines');
    },
    130,
    'Ines',
  ],
  [
    'the browser has kept it in view',
    () => {
      const shown = show('Ines Sam Noor Kofi Theo');
      scroll(ROW, false);
      return shown;
    },
    50,
    'Noor',
  ],
  ['something has come over it by itself', () => noteSurprise(list.children[1] ?? null), 50, null],
  ['all of it has come by itself', () => noteSurprise(list), 50, null],
  [
    'something else is new, long after the column was made narrower',
    () => {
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
])('a press where %s', async (_what, change, y, pressed) => {
  await change();
  expect(pressAt(y)).toBe(pressed);
});

test('a press on what has just gone by itself does nothing, but who has closed it may press what lies behind', async () => {
  const [, dialog] = list.querySelectorAll('li');
  const end = noteEnd(dialog);
  // A finger that is on it by then clicks what is there when it is lifted.
  pressAt(50);
  end();
  // Nor does the second press of a double click.
  expect([pressAt(50), pressAt(50)]).toEqual([null, null]);
  expect([pressAt(10), pressAt(50)]).not.toContain(null);
  dialog?.click();
  end();
  expect(pressAt(50)).toBe('Noor');
});

test('a slow page shows at last what was opened: a second press of the impatient does nothing in it, any other does', async () => {
  const press = { target: list.children[0] ?? null, clientX: 0, clientY: 0 };
  const isIgnored = (before?: Element) => hasJustShifted({ ...press, timeStamp: performance.now() }, before);
  const opener = document.createElement('button');
  noteOpening(list);
  expect([isIgnored(opener), isIgnored(), isIgnored(list.children[1])]).toEqual([true, false, false]);
  await vi.advanceTimersByTimeAsync(200);
  expect(isIgnored(opener)).toBe(true);
  await vi.advanceTimersByTimeAsync(200);
  expect(isIgnored(opener)).toBe(false);
});
