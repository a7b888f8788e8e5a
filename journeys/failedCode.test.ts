import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { message, say, signInToHome, signInToPorch, startApp } from './app.ts';

const app = startApp({ devices: true });

test('a picker whose code fails to load stays closed, opens once it loads, and keeps the draft', async () => {
  const sam = await app.visit();
  let isPlugged = false;
  let isRemembered = false;
  let attempts = 0;
  await sam.route(/ReactionPicker[^/]*\.js/, route => {
    attempts += 1;
    // Some browsers remember the failure and never request the same address again.
    const isRefused = !isPlugged || (isRemembered && !route.request().url().includes('?'));
    return isRefused ? route.abort() : route.continue();
  });
  await signInToPorch(sam, 'sam');
  await say(sam, 'Who took the last biscuit?');
  const field = sam.getByRole('textbox', { name: /^Message #/ });
  await field.fill('I am only ask');

  const openPicker = async () => {
    await message(sam, 'Who took the last biscuit?').hover();
    await sam.getByRole('button', { name: 'Add reaction' }).click();
  };
  const picker = sam.getByRole('dialog', { name: 'Add reaction' });
  const closed = sam.getByRole('button', { name: 'Add reaction', expanded: false });
  for (const time of [1, 2]) {
    await openPicker();
    await closed.waitFor();
    expect(attempts).toBeGreaterThanOrEqual(time);
    expect(await picker.count()).toBe(0);
  }
  expect(await field.inputValue()).toBe('I am only ask');

  isPlugged = true;
  isRemembered = true;
  await openPicker();
  await picker.waitFor();
  expect(await field.inputValue()).toBe('I am only ask');
});

test('servers and conversations whose code failed to load appear once it loads, even if the browser remembers the failure', async () => {
  const sam = await app.visit();
  let isFreshPage = false;
  await sam.route(/next-[^/]*\.js/, route =>
    isFreshPage || route.request().url().includes('?') ? route.continue() : route.abort(),
  );
  await signInToHome(sam, 'sam');
  sam.once('load', () => {
    isFreshPage = true;
  });
  const porch = sam.getByRole('button', { name: /^The Back Porch/ });
  await porch.click();
  await expect.poll(() => isFreshPage).toBe(true);
  // On a slow machine, the page reloads before the first click and is no longer at Home.
  await porch.click();
  await sam.getByRole('log').waitFor();
  await say(sam, 'There you are.');
  await message(sam, 'There you are.').waitFor();
});

test("a start that is interrupted continues when the connection is back, without the browser's error page", async () => {
  const sam = await app.visit();
  await signInToHome(sam, 'sam');
  let isCut = false;
  let isReloaded = false;
  await sam.route('**', async route => {
    const { pathname } = new URL(route.request().url());
    if (isCut) {
      isReloaded ||= pathname === '/';
      return route.abort();
    }
    if (!pathname.startsWith('/assets/workspace-')) return route.continue();
    // By then, the page knows who is signed in.
    await known;
    isCut = true;
    await route.abort();
  });
  const known = sam.waitForResponse(`${app.server.origin}/api/me`);
  await sam.reload({ waitUntil: 'commit' });
  await expect.poll(() => isCut).toBe(true);
  await sam.waitForTimeout(5_000);
  expect([isReloaded, await sam.getByText('Something went wrong').count()]).toEqual([false, 0]);
  await sam.unrouteAll();
  await sam.getByRole('heading', { name: 'Home' }).waitFor();
}, 60_000);

test('an outdated page reloads when it needs code that the server no longer has, and keeps the draft', async () => {
  const sam = await app.visit();
  let isFreshPage = false;
  await sam.route(/EventsModal[^/]*\.js/, route =>
    isFreshPage ? route.continue() : route.fulfill({ status: 404 }),
  );
  await signInToPorch(sam, 'sam');
  const field = sam.getByRole('textbox', { name: /^Message #/ });
  await field.fill('Is there any soup');
  await sam.route(`${app.server.origin}/`, async route => {
    isFreshPage = route.request().isNavigationRequest();
    if (isFreshPage) return route.continue();
    const response = await route.fetch();
    await route.fulfill({
      response,
      body: (await response.text()).replace(/page-[^"]*/, 'page-of-tonight.js'),
    });
  });
  await sam.getByTitle('Events').click();
  await expect.poll(() => isFreshPage).toBe(true);
  // The channel is open again, not Home.
  await field.waitFor();
  expect(await field.inputValue()).toBe('Is there any soup');
  await sam.getByTitle('Events').click();
  await sam.getByRole('dialog', { name: /Events/ }).waitFor();
});

test('a call answered on an outdated page works after the page has reloaded', async () => {
  const [sam, maya] = await Promise.all([app.visit(), app.visit()]);
  let isFreshPage = false;
  await sam.route(/\/talk-[^/]*\.js/, route =>
    isFreshPage ? route.continue() : route.fulfill({ status: 404 }),
  );
  await Promise.all([signInToHome(sam, 'sam'), signInToHome(maya, 'maya')]);
  await sam.route(`${app.server.origin}/`, async route => {
    isFreshPage = route.request().isNavigationRequest();
    if (isFreshPage) return route.continue();
    const response = await route.fetch();
    await route.fulfill({
      response,
      body: (await response.text()).replace(/page-[^"]*/, 'page-of-tonight.js'),
    });
  });
  const call = async (caller: Page, name: RegExp, callee: Page) => {
    await caller.getByRole('button', { name }).first().click();
    await caller.getByRole('button', { name: 'Start voice call' }).click();
    await callee.getByRole('button', { name: 'Accept', exact: true }).click();
  };
  const begun = sam.waitForEvent('load', { timeout: 60_000 });
  await call(maya, /^Sam/, sam);
  await begun;
  await maya.getByText('Sam declined the call.').waitFor({ state: 'detached' });
  await call(sam, /^Maya/, maya);
  await sam.getByRole('toolbar', { name: 'Call controls' }).waitFor();
}, 120_000);
