/*
 * Checks lists that draw only part of their rows, using an app started with large demo data. Each
 * test counts the rows in the document, then scrolls, tabs, searches or resizes, and checks that
 * the right rows are drawn and that focus or scroll position survives. Where the whole list
 * matters, the tests rely on `aria-posinset`, `aria-setsize` or message ids, since the index of a
 * drawn row says nothing about its place in the full list.
 */
import { expect, test } from 'vitest';
import { addLargeDemoData } from '../localserver/demoData/largeDemoData.ts';
import { signInToHome, startApp } from './app.ts';

const app = startApp({ more: addLargeDemoData });

test('draws only a few of a thousand conversations, and the keyboard still reaches all of them', async () => {
  const maya = await app.visit();
  await signInToHome(maya, 'maya');
  const list = maya.getByRole('list', { name: 'Direct messages' });
  const rows = list.getByRole('listitem');
  // Names the focused element by its label, or by its text if it has none. It looks inside the
  // list only, so it fails if the focus has left it.
  const focused = () =>
    list.locator(':focus').evaluate(({ ariaLabel, textContent }) => ariaLabel || textContent);
  const last = rows.last();
  await last.waitFor();
  expect(await rows.count()).toBeLessThan(60);
  // The last row in the document is also the last of the full list, although the list hasn't been
  // scrolled and fewer than 60 rows exist. The rows left out are therefore somewhere before it.
  expect(await last.getAttribute('aria-posinset')).toBe(await last.getAttribute('aria-setsize'));
  // The browser's own search finds names that aren't drawn.
  expect(await list.textContent()).toContain('Lea Kerr 504');

  // This row gets the focus and is then scrolled far out of view. If its element were removed, the
  // focus would be lost and Tab would start from elsewhere.
  await list.getByRole('button', { name: "View Ben Brook 1's profile", exact: true }).focus();
  await list.hover();
  await maya.mouse.wheel(0, 28_000);
  await list.getByText('Lea Kerr 504', { exact: true }).waitFor();
  expect(await focused()).toBe("View Ben Brook 1's profile");
  // A row has two stops for Tab, so two presses lead from one profile button to the next.
  await maya.keyboard.press('Tab');
  await maya.keyboard.press('Tab');
  expect(await focused()).toBe("View Cleo Cole 2's profile");
  // While Tab is held down, it repeats faster than rows are drawn. The focus still skips none.
  await Promise.all(Array.from({ length: 200 }, () => maya.keyboard.press('Tab')));
  expect(await list.locator('li:focus-within').getAttribute('aria-posinset')).toBe('103');
});

test('draws only the visible ones of three hundred channels, and scrolls to a channel that is opened by search', async () => {
  const maya = await app.openPorchAs('maya');
  const sidebar = maya.getByRole('complementary', { name: 'Channels' });
  const corner = sidebar.getByRole('region', { name: 'Corner 12' });
  const channels = corner.getByRole('listitem');
  expect(await sidebar.getByRole('listitem').count()).toBeLessThan(80);
  // Few channels of this section are drawn yet, so the later count above 10 shows that opening one
  // brought its surroundings into view.
  expect(await channels.count()).toBeLessThan(4);

  await maya.keyboard.press('Control+k');
  await maya.keyboard.type('topic-143');
  await maya.keyboard.press('Enter');
  const current = corner.locator('[aria-current]');
  await expect.poll(() => current.getAttribute('title')).toBe('topic-143');
  await expect.poll(() => channels.count()).toBeGreaterThan(10);
  // A missing box gives 0, which fails `y > 0` below, so an undrawn channel can't pass as visible.
  const { y = 0 } = (await current.boundingBox()) ?? {};
  expect(y > 0 && y < 900).toBe(true);

  // Someone who has scrolled elsewhere in the list stays there when the window becomes shorter.
  const scroller = sidebar.locator('.scroll');
  const { height = 0 } = (await scroller.boundingBox()) ?? {};
  // Moves away from the open channel, so the final check would notice if the resize scrolled back
  // to it.
  await scroller.evaluate(list => list.scrollTo({ top: 0 }));
  await maya.setViewportSize({ width: 1440, height: 800 });
  // Waits until the new height has taken effect. Reading `scrollTop` earlier could pass before the
  // list had reacted.
  await expect.poll(async () => (await scroller.boundingBox())?.height).toBeLessThan(height);
  expect(await scroller.evaluate(list => list.scrollTop)).toBe(0);
});

test('on a phone, the list of conversations keeps its scroll position after one is opened', async () => {
  const maya = await app.visit({ viewport: { width: 390, height: 800 } });
  await signInToHome(maya, 'maya');
  const list = maya.getByRole('list', { name: 'Direct messages' });
  await list.hover();
  await maya.mouse.wheel(0, 28_000);
  const row = list.getByText('Lea Kerr 504', { exact: true });
  const place = async () => (await row.boundingBox())?.y;
  await row.waitFor();
  // Read after the row has appeared, and compared exactly, so even a shift of one pixel after
  // going back fails.
  const before = await place();
  await row.click();
  await maya.getByRole('button', { name: /^Back/ }).click();
  expect(await place()).toBe(before);
});

test('draws only nearby messages, however far the user scrolls back, and every position can be reached directly', async () => {
  const maya = await app.openPorchAs('maya');
  await maya.getByRole('button', { name: 'long-talk' }).click();
  const list = maya.getByRole('log', { name: 'Messages in #long-talk' });
  const rows = list.getByRole('article');
  await rows.first().waitFor();
  // Reads all rows in one call inside the page, so they belong to the same moment. A row that
  // merely touches the edge isn't in view, and an empty result gives 0.
  const ids = () =>
    list.evaluate(log => {
      const { top, bottom } = log.getBoundingClientRect();
      const all = [...log.querySelectorAll('[data-mid]')].map(row => {
        const place = row.getBoundingClientRect();
        const isInView = place.bottom > top && place.top < bottom;
        return { id: Number(row.getAttribute('data-mid')), isInView };
      });
      const getId = (one?: { id: number }) => one?.id ?? 0;
      return {
        oldest: getId(all[0]),
        inView: getId(all.find(one => one.isInView)),
        newest: getId(all.at(-1)),
      };
    });
  // Kept as the fixed reference for every distance below, because the newest message may no longer
  // be drawn after scrolling back.
  const { newest } = await ids();
  await list.hover();
  await expect
    .poll(async () => {
      await maya.mouse.wheel(0, -20_000);
      return newest - (await ids()).oldest;
    })
    .toBeGreaterThan(600);
  // The ids now reach back more than 600, so a count below 450 means that rows left behind were
  // removed.
  await expect.poll(() => rows.count()).toBeLessThan(450);

  // Scroll as the scrollbar would.
  await list.evaluate(log => log.scrollTo({ top: log.scrollHeight / 2 }));
  // Halfway through the list, the distance in ids must lie between 200 and 500. With a newest id
  // of 1000, the first visible message would be between 500 and 800.
  await expect.poll(async () => newest - (await ids()).inView).toBeGreaterThan(200);
  expect(newest - (await ids()).inView).toBeLessThan(500);

  await maya.getByRole('button', { name: 'Jump to Present' }).click();
  await expect.poll(async () => newest - (await ids()).inView).toBeLessThan(20);
});
