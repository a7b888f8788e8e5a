/*
 * Follows messages between two people who look at the same channel, and checks each action on the
 * other person's page. Sam and Maya keep their pages through all tests, and both begin in
 * #the-sofa. The last test moves Sam to another channel and replaces the desktop bridge on his
 * page with an object that records the badge, so tests that need him in #the-sofa belong before
 * it.
 */
import type { Page } from 'playwright-core';
import { beforeAll, expect, test } from 'vitest';
import { message, sendMessage, startApp } from './app.ts';

const app = startApp({ otherServer: true });
let sam: Page;
let maya: Page;
beforeAll(async () => {
  [sam, maya] = await Promise.all([app.openPorchAs('sam'), app.openPorchAs('maya')]);
});

test('a message arrives immediately and can get a reaction and a reply', async () => {
  // Typing key by key makes Sam's page report that he is writing.
  await sam.getByLabel('Message #the-sofa').pressSequentially('Soup at eight?');
  const writing = maya.getByText('Sam is typing');
  await writing.waitFor();
  await sam.keyboard.press('Enter');

  const question = message(maya, 'Soup at eight?');
  await question.waitFor();
  // The count does not wait, so the hint must already be gone when the message appears.
  expect(await writing.count()).toBe(0);
  await question.hover();
  await question.getByRole('button', { name: 'React ❤️' }).click();
  await message(sam, 'Soup at eight?').getByRole('button', { name: '❤️ Maya' }).waitFor();

  await question.getByRole('button', { name: 'Reply' }).click();
  await maya.getByText('Replying to Sam').waitFor();
  await maya.keyboard.type('I bring bread, @sa');
  await maya.getByRole('option', { name: 'Sam' }).waitFor();
  await maya.keyboard.press('Tab');
  await maya.keyboard.press('Enter');
  await message(sam, 'I bring bread, @Sam').getByRole('button', { name: 'Soup at eight?' }).waitFor();
});

test('editing, pinning and deleting a message changes it for everyone', async () => {
  const choose = async (page: Page, action: string) => {
    // The search uses only the words that stay the same when the message is edited.
    const key = message(page, 'The spare key');
    await key.hover();
    await key.getByRole('button', { name: 'More' }).click();
    await page.getByRole('menuitem', { name: action }).click();
  };
  await sendMessage(sam, 'The spare key is under the mat');
  // A locator would find the new text after the edit. The handle stays tied to this one element,
  // so the test can tell whether it was replaced.
  const before = await message(maya, 'The spare key').getByText('under the mat').elementHandle();
  await choose(sam, 'Edit');
  await sam.getByLabel('Edit message').fill('The spare key is with Noor');
  await sam.keyboard.press('Enter');
  await message(maya, 'The spare key is with Noor (edited)').waitFor();
  // Screen readers only announce text that is added to the list, so an edited text replaces the previous element.
  expect(await before?.evaluate(words => words.isConnected)).toBe(false);

  await choose(maya, 'Pin message');
  await message(sam, 'The spare key').getByText('Pinned').waitFor();

  await choose(sam, 'Delete');
  await message(maya, 'The spare key').waitFor({ state: 'detached' });
});

test('counts unread messages in other channels, and marks the first unread one with a line', async () => {
  await sam.getByRole('button', { name: 'kitchen-table' }).click();
  // Maya writes only after Sam has left #the-sofa, or her messages would count as read.
  await sam.getByRole('heading', { name: 'kitchen-table' }).waitFor();
  // Simulates the desktop app, to read the badge on its icon.
  await sam.evaluate('quorvel = { app: { setBadge: (...badge) => { icon = badge } } }');
  await sendMessage(maya, 'Who has the ladder?');
  await sendMessage(maya, 'Never mind, it was behind me.');
  await sam.getByRole('button', { name: 'the-sofa 2' }).waitFor();
  // The recorded badge holds the number and its picture. Other unread messages may be included, so
  // the checks compare with this number: from 5, reading two gives 3, a new one gives 4, and
  // reading that gives 3 again.
  const [waiting, picture] = await sam.evaluate<[number, string]>('icon');
  expect(picture).toMatch(/^data:image\/png/);
  await sam.getByRole('button', { name: 'the-sofa 2' }).click();
  await expect.poll(() => sam.evaluate('icon[0]')).toBe(waiting - 2);
  const firstNew = sam.getByRole('article', { name: /^NEW/ });
  await expect.poll(() => firstNew.textContent()).toContain('Who has the ladder?');

  // Messages that arrive behind the open settings don't count as read.
  await sam.getByRole('button', { name: 'User Settings' }).click();
  await sendMessage(maya, 'Found the paint, too.');
  await expect.poll(() => sam.evaluate('icon[0]')).toBe(waiting - 1);
  // Leaving the settings shows the channel again, which marks the message as read without another
  // click.
  await sam.getByRole('button', { name: 'Back', exact: true }).click();
  await expect.poll(() => sam.evaluate('icon[0]')).toBe(waiting - 2);
});
