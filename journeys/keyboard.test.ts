import { expect, test } from 'vitest';
import { signIn } from '../localserver/testPerson.ts';
import { message, sendMessage, startApp } from './app.ts';

const app = startApp();

test('the last message, its actions and the text field can be reached with only the keyboard', async () => {
  const sam = await app.openPorchAs('sam');
  const press = async (...keys: readonly string[]) => {
    for (const key of keys) await sam.keyboard.press(key);
  };
  const focused = () => sam.evaluate(() => document.activeElement?.getAttribute('aria-label'));

  // The large play button disappears when pressed, and the focus moves to the player.
  const film = sam.getByRole('button', { name: 'Play video' });
  await film.focus();
  await press('Space');
  await film.waitFor({ state: 'detached' });
  await expect.poll(() => sam.evaluate(() => document.activeElement?.matches('.stage'))).toBe(true);

  await sam.getByLabel('Find a channel').focus();
  await sam.keyboard.type('kitchen');
  // Tab past the next event and the section's heading.
  await press('Tab', 'Tab', 'Tab', 'Enter');
  await expect.poll(focused).toBe('Message #kitchen-table');
  await sam.keyboard.type('Who cooks?');
  await press('Enter');
  const question = message(sam, 'Who cooks?');
  await question.waitFor();

  // The keyboard works even if the mouse rests on another message.
  await sam.getByRole('article').nth(-2).hover();
  await sam.getByRole('button', { name: 'Hide members' }).focus();
  await press('Tab', 'ArrowUp', 'Tab', 'Enter');
  await question.getByRole('button', { name: '👍 You' }).waitFor();

  await question.getByRole('button', { name: 'More' }).focus();
  const openMenu = async () => {
    await press('Enter');
    await sam.getByRole('menu').waitFor();
  };
  await openMenu();
  await press('Escape');
  await expect.poll(focused).toBe('More');
  await openMenu();
  await sam.getByRole('menuitem', { name: 'Forward' }).press('Enter');
  await sam.getByRole('dialog', { name: /Forward/ }).waitFor();
  await press('Escape');
  const isFocused = (element: Element) => element === document.activeElement;
  await expect.poll(() => question.evaluate(isFocused)).toBe(true);
  await question.getByRole('button', { name: 'More' }).focus();
  await openMenu();
  await press('End', 'Enter');
  await question.waitFor({ state: 'detached' });
  await expect.poll(focused).toBe('Messages in #kitchen-table');

  // The focus moves to the list, too, when someone else deletes the focused message.
  await sendMessage(sam, 'I do');
  const answer = message(sam, 'I do');
  await answer.focus();
  const id = Number(await answer.getAttribute('data-mid'));
  await (await signIn(app.server, 'maya')).hub.invoke('DeleteMessage', '', id);
  await answer.waitFor({ state: 'detached' });
  await expect.poll(focused).toBe('Messages in #kitchen-table');

  await sam.getByRole('button', { name: 'Hide members' }).focus();
  // Tab past the list of messages and the buttons for files and polls.
  await press('Tab', 'Tab', 'Tab', 'Tab');
  expect(await focused()).toBe('Message #kitchen-table');
  // Shift+Tab leads back to the last message, even if earlier messages contain links or buttons.
  await press('Shift+Tab', 'Shift+Tab', 'Shift+Tab');
  expect(await sam.getByRole('article').last().evaluate(isFocused)).toBe(true);

  // Shift+Tab doesn't scroll down if the user is reading far above.
  await sam.getByRole('log').press('PageUp');
  await sam.getByRole('button', { name: 'Jump to Present' }).focus();
  await press('Shift+Tab');
  expect(await sam.evaluate(() => document.activeElement?.matches('article:not(:last-of-type)'))).toBe(true);
});

test('after jumping to a search result by keyboard, the message has the focus', async () => {
  const noor = await app.openPorchAs('noor');
  // Until the first key press, the browser treats everything as mouse input.
  await noor.keyboard.press('Tab');
  await noor.getByRole('button', { name: 'Search messages' }).press('Enter');
  await noor.getByPlaceholder('Search messages…').fill('bring the good blanket');
  await noor.keyboard.press('Enter');
  const jump = noor.getByRole('group', { name: /^Kofi/ }).getByRole('button', { name: 'Jump' });
  await jump.waitFor();
  await jump.press('Enter');
  await noor
    .getByRole('article', { name: /^Reply to Maya: Kofi/ })
    .and(noor.locator(':focus'))
    .waitFor();
});
