/*
 * Checks the message field's own change to typed text, a smiley becoming an emoji, and the cases
 * where text must stay as it is.
 */
import { expect, test } from 'vitest';
import { startApp } from './app.ts';

const app = startApp();

test('what one writes stays as it was typed, but for a smiley, which can be undone', async () => {
  const maya = await app.enterAs('maya', { permissions: ['clipboard-read', 'clipboard-write'] });
  const field = maya.getByLabel('Message #the-sofa');
  await field.pressSequentially('so :)');
  expect(await field.inputValue()).toBe('so 🙂');
  await field.press('Control+z');
  // Typing on after the undo must not convert the same smiley again.
  await field.pressSequentially('!');
  expect(await field.inputValue()).toBe('so :)!');

  await field.fill('');
  // After an opening backtick, the text counts as code, so <3 and :D stay.
  await field.pressSequentially('`if a <3 and b :D');
  expect(await field.inputValue()).toBe('`if a <3 and b :D');

  // Pasted text is not converted, unlike typed text.
  await maya.evaluate("navigator.clipboard.writeText('a :) b :D')");
  await field.fill('');
  await field.press('Control+v');
  expect(await field.inputValue()).toBe('a :) b :D');
});
