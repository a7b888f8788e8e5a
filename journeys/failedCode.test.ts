/*
 * Makes parts of the app's code fail to load and checks that people can carry on without losing
 * what they wrote. Each test intercepts requests for certain script files by name and lets them
 * through again once a flag is set. Each also starts with a fresh page, so the tests don't depend
 * on each other. An aborted request imitates a lost connection, and a 404 imitates a file that the
 * server no longer has.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { goToPorch, message, sendMessage, signInToHome, signInToPorch, startApp } from './app.ts';

const app = startApp({ devices: true });

/**
 * Presses "Reload", which appears when code can no longer be loaded. `onLoad` is called before the
 * new page needs that code.
 */
async function reload(page: Page, onLoad: () => void) {
  const button = page.getByRole('button', { name: 'Reload' });
  await button.waitFor();
  // The wait has to begin before the click, or a quick load could be missed. `onLoad` is part of
  // the awaited promise, so the flag is set by the time this function returns, while the old page
  // still gets failures until the end.
  const loaded = page.waitForEvent('load').then(onLoad);
  await button.click();
  await loaded;
}

test('a picker whose code fails to load stays closed and can be opened later, and the draft is kept', async () => {
  const sam = await app.visit();
  let isPlugged = false;
  let attempts = 0;
  await sam.route(/ReactionPicker[^/]*\.js/, route => {
    attempts += 1;
    return isPlugged ? route.continue() : route.abort();
  });
  await signInToPorch(sam, 'sam');
  await sendMessage(sam, 'Who took the last biscuit?');
  const field = sam.getByRole('textbox', { name: /^Message #/ });
  await field.fill('I am only ask');

  const openPicker = async () => {
    await message(sam, 'Who took the last biscuit?').hover();
    await sam.getByRole('button', { name: 'Add reaction' }).click();
  };
  const picker = sam.getByRole('dialog', { name: 'Add reaction' });
  const closed = sam.getByRole('button', { name: 'Add reaction', expanded: false });
  // The second round must bring `attempts` to at least 2, which shows that a failed load is
  // requested again and not remembered. More requests than rounds are allowed.
  for (const time of [1, 2]) {
    await openPicker();
    // Waiting for the button to report a closed picker comes first, because the count below does
    // not wait.
    await closed.waitFor();
    expect(attempts).toBeGreaterThanOrEqual(time);
    expect(await picker.count()).toBe(0);
  }
  expect(await field.inputValue()).toBe('I am only ask');

  isPlugged = true;
  await openPicker();
  await picker.waitFor();
  expect(await field.inputValue()).toBe('I am only ask');
});

test('the sign-in card does not wait for the code of the workspace', async () => {
  const sam = await app.visit();
  await sam.route(/\/(workspace|next)-[^/]*\.js/, route => route.abort());
  // The first visit may have loaded these files before the route existed, so the page starts again
  // with both blocked.
  await sam.reload();
  await sam.getByLabel('Username').waitFor();
});

test('offers to reload if the code for servers and conversations failed to load', async () => {
  const sam = await app.visit();
  let isFreshPage = false;
  await sam.route(/next-[^/]*\.js/, route => (isFreshPage ? route.continue() : route.abort()));
  // Reload, because the page may already have loaded that code.
  await sam.reload();
  await signInToHome(sam, 'sam');
  await sam.getByRole('button', { name: /^The Back Porch/ }).click();
  await reload(sam, () => {
    isFreshPage = true;
  });
  await goToPorch(sam);
  await sendMessage(sam, 'There you are.');
  await message(sam, 'There you are.').waitFor();
});

test("an interrupted start continues when the connection is back, and the browser's error page does not appear", async () => {
  const sam = await app.visit();
  await signInToHome(sam, 'sam');
  let isCut = false;
  let isReloaded = false;
  await sam.route('**', async route => {
    const { pathname } = new URL(route.request().url());
    if (isCut) {
      // A request for "/" after the cut would mean that the page reloads itself without a
      // connection, which ends on the browser's error page. `||=` keeps the flag set once that has
      // happened.
      isReloaded ||= pathname === '/';
      return route.abort();
    }
    if (!pathname.startsWith('/assets/workspace-')) return route.continue();
    // Wait until the page knows who is signed in.
    await known;
    isCut = true;
    await route.abort();
  });
  // The handler above uses this constant, but only for the workspace file, which is requested
  // after the reload below. Listening starts before the reload, so the response can't be missed.
  const known = sam.waitForResponse(`${app.server.origin}/api/me`);
  // Waits only until the new document arrives, because the connection is cut while the page is
  // still loading.
  await sam.reload({ waitUntil: 'commit' });
  await expect.poll(() => isCut).toBe(true);
  // There is no event to wait for when nothing should happen, so the page gets five seconds to
  // reload or show an error by mistake.
  await sam.waitForTimeout(5_000);
  expect([isReloaded, await sam.getByText('Something went wrong').count()]).toEqual([false, 0]);
  // The connection is back. The test does not reload, so the page has to continue on its own.
  await sam.unrouteAll();
  await sam.getByRole('heading', { name: 'Home' }).waitFor();
});

test('an outdated page offers to reload when it needs code that is gone, and keeps the draft', async () => {
  const sam = await app.visit();
  let isFreshPage = false;
  await sam.route(/EventsModal[^/]*\.js/, route =>
    isFreshPage ? route.continue() : route.fulfill({ status: 404 }),
  );
  await signInToPorch(sam, 'sam');
  const field = sam.getByRole('textbox', { name: /^Message #/ });
  await field.fill('Is there any soup');
  await sam.getByTitle('Events').click();
  await reload(sam, () => {
    isFreshPage = true;
  });
  await goToPorch(sam);
  // The draft was typed before a full reload, so it can't have been kept in the page's memory
  // alone.
  expect(await field.inputValue()).toBe('Is there any soup');
  await sam.getByTitle('Events').click();
  await sam.getByRole('dialog', { name: /Events/ }).waitFor();
});

test('someone who answers a call on an outdated page can talk after reloading it', async () => {
  const [sam, maya] = await Promise.all([app.visit(), app.visit()]);
  let isFreshPage = false;
  await sam.route(/\/talk-[^/]*\.js/, route =>
    isFreshPage ? route.continue() : route.fulfill({ status: 404 }),
  );
  await Promise.all([signInToHome(sam, 'sam'), signInToHome(maya, 'maya')]);
  const call = async (caller: Page, name: RegExp, callee: Page) => {
    await caller.getByRole('button', { name }).first().click();
    await caller.getByRole('button', { name: 'Start voice call' }).click();
    await callee.getByRole('button', { name: 'Accept', exact: true }).click();
  };
  await call(maya, /^Sam/, sam);
  await reload(sam, () => {
    isFreshPage = true;
  });
  // Maya's page must not show this note any more when Sam calls back.
  await maya.getByText('Sam declined the call.').waitFor({ state: 'detached' });
  // The call now goes the other way, and the toolbar proves that the reloaded page got the code
  // for talking.
  await call(sam, /^Maya/, maya);
  await sam.getByRole('toolbar', { name: 'Call controls' }).waitFor();
});
