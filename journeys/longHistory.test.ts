/*
 * Runs a real browser against a started app to check how a channel's message list behaves while
 * older messages load above the reading position. The tests take a message's place on screen, or
 * the distance to the end of the list, and compare it before and after a load, a new message or a
 * failed request. Most checks poll, because pages arrive and are laid out after the input that
 * triggered them. The tests share one app and so one set of messages, and they compare ids and row
 * counts read at run time.
 */
import type { Route } from 'playwright-core';
import { expect, test } from 'vitest';
import { signIn } from '../localserver/testPerson.ts';
import { message, sendMessage, signInToPorch, startApp } from './app.ts';
import { addCable } from './cable.ts';

const app = startApp();

test('loading older messages does not move what the user is reading', async () => {
  const [sam, maya] = await Promise.all([app.openPorchAs('sam'), app.openPorchAs('maya')]);
  // Delay the older messages until everything else that could move the list has happened.
  const olderPages: Route[] = [];
  // The handler keeps each route without answering it, so the request stays pending until
  // `continue()` is called further down.
  await sam.route(/\/messages\?before=/, route => void olderPages.push(route));
  await sam.getByRole('log').hover();
  await expect
    .poll(async () => {
      // One turn of the wheel may not reach the top, so it is repeated until a request goes out.
      // Expecting exactly 1 also means that scrolling on doesn't ask twice while the first request
      // is pending.
      await sam.mouse.wheel(0, -2_000);
      return olderPages.length;
    })
    .toBe(1);

  const oldest = () => sam.getByRole('article').first().getAttribute('data-mid');
  const id = await oldest();
  // Bound to the id read above, not to "the first article", so it follows the same message after
  // older ones are inserted before it.
  const top = async () => (await sam.locator(`[data-mid="${id}"]`).boundingBox())?.y ?? 0;
  const place = await top();
  // Typed key by key so that Sam gets the typing notice. The notice and the new message could each
  // shift the list, and both come before the held page is released.
  await maya.getByLabel('Message #the-sofa').pressSequentially('Tea?');
  await sam.getByText('Maya is typing').waitFor();
  await maya.keyboard.press('Enter');
  await message(sam, 'Tea?').waitFor();
  expect(await top()).toBe(place);

  await olderPages[0]?.continue();
  // The first article changes only once the older page has been drawn, so measuring before this
  // would prove nothing.
  await expect.poll(oldest).not.toBe(id);
  expect(Math.abs((await top()) - place)).toBeLessThan(1);

  await sam.getByRole('button', { name: 'Jump to Present' }).click();
  await sendMessage(sam, 'With milk.');
  await expect.poll(async () => (await message(sam, 'With milk.').boundingBox())?.y ?? 0).toBeLessThan(900);
});

test('scrolls through a long history by wheel and keyboard, even after a failed request', async () => {
  const sam = await app.visit();
  const cable = await addCable(sam);
  await signInToPorch(sam, 'sam');
  const log = sam.getByRole('log');
  // Pixels left below the visible part: a list 2000 high, seen through 800 and scrolled to 1200,
  // gives 0.
  const toEnd = () => log.evaluate(list => list.scrollHeight - list.clientHeight - list.scrollTop);
  await sam.getByLabel('Message #the-sofa').pressSequentially('Half a ');
  await log.hover();
  await sam.mouse.wheel(0, -900);
  await sam.getByRole('button', { name: 'Jump to Present' }).click();
  await expect.poll(toEnd).toBeLessThan(1);
  // Goes to whatever has the focus, so the text is completed only if the jump left the focus in
  // the message field.
  await sam.keyboard.type('sentence');
  expect(await sam.getByLabel('Message #the-sofa').inputValue()).toBe('Half a sentence');
  // Scrolling still works when "Jump to Present" appears again under the mouse.
  for (const far of [300, 600, 900]) {
    await sam.mouse.wheel(0, -300);
    await expect.poll(toEnd).toBe(far);
  }

  await log.focus();
  const rows = () => log.getByRole('article').count();
  // `before` is read anew in each round, so every press of Home has to load more rows, not just
  // the first.
  for (const _ of [1, 2, 3]) {
    const before = await rows();
    await log.press('Home');
    await expect.poll(rows).toBeGreaterThan(before);
  }
  await log.press('End');
  expect(await toEnd()).toBeLessThan(1);

  await cable.unplug();
  await expect
    .poll(async () => {
      await log.press('Home');
      return log.getByText('Could not load older messages.').count();
    })
    .toBe(1);
  await log.press('Home');
  cable.plugIn();
  // Without `exact`, this would also match the error "Could not load older messages.", because
  // text is otherwise compared by substring and without regard to case.
  await log.getByText('Load older messages', { exact: true }).waitFor();
  const before = await rows();
  await log.hover();
  await sam.mouse.wheel(0, -100);
  await expect.poll(rows).toBeGreaterThan(before);
});

test('does not jump to the end when small pictures load above', async () => {
  const theo = await signIn(app.server, 'theo');
  const { body: servers } = await theo.request('GET', '/api/servers');
  const porch = servers.find(({ name }: { name: string }) => name === 'The Back Porch').id;
  const { body: channels } = await theo.request('GET', `/api/servers/${porch}/channels`);
  const sofa = channels.find(({ name }: { name: string }) => name === 'the-sofa').id;
  const icon = { url: '/apple-touch-icon.png', name: 'icon.png', type: 'image/png', size: 1 };
  // Each send is awaited, so the ten pictures are older than the twenty texts and lie above them.
  for (let left = 10; left > 0; left--) await theo.hub.invoke('SendMessage', sofa, '', icon, null);
  for (let left = 20; left > 0; left--) await theo.hub.invoke('SendMessage', sofa, 'Soup?\nYes.', null, null);

  const page = await app.openPorchAs('theo');
  const log = page.getByRole('log');
  const first = log.locator(
    `[data-mid="${await log.getByRole('article').first().getAttribute('data-mid')}"]`,
  );
  await log.press('Home');
  const icons = log.getByAltText('icon.png');
  await expect.poll(() => icons.count()).toBe(10);
  // A picture without a box gives undefined, which fails the comparison, so the poll simply tries
  // again.
  await expect.poll(async () => (await icons.first().boundingBox())?.height).toBeLessThan(200);
  const top = async () => ((await first.boundingBox())?.y ?? 0) - ((await log.boundingBox())?.y ?? 0);
  // Measured from the top of the list: a row at 20 passes, while one pushed to -400 by a jump
  // towards the end fails.
  expect(await top()).toBeGreaterThan(-50);

  // A picture that shrinks while the user scrolls to the end doesn't stop them from getting there.
  const toEnd = (list: Element) => list.scrollHeight - list.clientHeight - list.scrollTop;
  // Hiding and scrolling share one call, so the page can't react in between. The browser limits
  // the distance of 100,000 to the real end.
  await icons.first().evaluate(icon => {
    icon.style.display = 'none';
    icon.closest('[role="log"]')?.scrollBy({ top: 100_000, behavior: 'instant' });
  });
  // Wait until the page has reacted to the change.
  await page.waitForTimeout(200);
  await expect.poll(() => log.evaluate(toEnd)).toBeLessThan(1);
});
