// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { restoreScroll } from './restoreScroll.ts';

test('restores the scroll position of a page that loads again, unless the user scrolls or presses something first', async () => {
  /** Opens the page while it is still empty, so the browser keeps it at the top. */
  const open = () => {
    const page = document.createElement('div');
    const leave = restoreScroll(page, 'films');
    page.scrollTop = 0;
    return { page, leave };
  };
  const first = open();
  first.page.scrollTop = 300;
  first.page.dispatchEvent(new Event('scroll'));
  first.leave();

  const second = open();
  second.page.append('All films');
  await new Promise(setImmediate);
  expect(second.page.scrollTop).toBe(300);
  second.leave();

  const third = open();
  dispatchEvent(new Event('wheel'));
  third.page.append('All films');
  await new Promise(setImmediate);
  expect(third.page.scrollTop).toBe(0);
  third.leave();
});
