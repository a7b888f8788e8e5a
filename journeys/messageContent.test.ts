/*
 * Checks two ways in which the page handles content: replacing smileys in the message field, and
 * using colours that come with the member data. The first test compares the field's text after
 * typing, undoing and pasting, and the second changes a server response and records which requests
 * follow.
 */
import { expect, test } from 'vitest';
import { signInToPorch, startApp } from './app.ts';

const app = startApp();

test('replaces smileys while typing, but not in code or pasted text, and undo restores them', async () => {
  const maya = await app.openPorchAs('maya', { permissions: ['clipboard-read', 'clipboard-write'] });
  const field = maya.getByLabel('Message #the-sofa');
  await field.pressSequentially('so :)');
  expect(await field.inputValue()).toBe('so 🙂');
  await field.press('Control+z');
  // Typing on after the undo must not replace the restored smiley again.
  await field.pressSequentially('!');
  expect(await field.inputValue()).toBe('so :)!');

  await field.fill('');
  // The backtick is never closed, so an unfinished piece of code already counts as code.
  await field.pressSequentially('`if a <3 and b :D');
  expect(await field.inputValue()).toBe('`if a <3 and b :D');

  await maya.evaluate("navigator.clipboard.writeText('a :) b :D')");
  await field.fill('');
  await field.press('Control+v');
  expect(await field.inputValue()).toBe('a :) b :D');
});

test('a colour from the server cannot load a picture', async () => {
  const color = 'url(https://evil.example/color.png)';
  const maya = await app.visit();
  const requested: string[] = [];
  await maya.route(/^https:/, route => {
    requested.push(route.request().url());
    return route.abort();
  });
  // Set up before signing in, so the member list is already changed when the page first asks for
  // it.
  await maya.route('**/api/servers/*/members', async route => {
    const response = await route.fetch();
    const members: readonly object[] = await response.json();
    const colors = { accentColor: color, bannerColor: color, badgeColor: color };
    await route.fulfill({ response, json: members.map(member => ({ ...member, ...colors })) });
  });
  await signInToPorch(maya, 'maya');
  await maya.getByRole('complementary').getByText('Kofi', { exact: true }).last().hover();
  // The list of requests means something only once the tooltip is shown, since an empty list is
  // also the starting state.
  await maya.getByRole('tooltip').waitFor();
  expect(requested).toEqual([]);
});
