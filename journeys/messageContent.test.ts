import { expect, test } from 'vitest';
import { signIn as connect } from '../localserver/testPerson.ts';
import { signInToPorch, startApp } from './app.ts';

const app = startApp();

test('replaces smileys while typing, but not in code or pasted text, and undo restores them', async () => {
  const maya = await app.openPorchAs('maya', { permissions: ['clipboard-read', 'clipboard-write'] });
  const field = maya.getByLabel('Message #the-sofa');
  await field.pressSequentially('so :)');
  expect(await field.inputValue()).toBe('so 🙂');
  await field.press('Control+z');
  await field.pressSequentially('!');
  expect(await field.inputValue()).toBe('so :)!');

  await field.fill('');
  await field.pressSequentially('`if a <3 and b :D');
  expect(await field.inputValue()).toBe('`if a <3 and b :D');

  await maya.evaluate("navigator.clipboard.writeText('a :) b :D')");
  await field.fill('');
  await field.press('Control+v');
  expect(await field.inputValue()).toBe('a :) b :D');
});

test('does not load anything from other websites until the user asks for it', async () => {
  const picture = 'https://evil.example/cat.png';
  const color = 'url(https://evil.example/color.png)';
  const kofi = await connect(app.server, 'kofi');
  await kofi.hub.invoke('SetSpotifyActivity', {
    title: 'Slow Tide',
    artwork: 'https://evil.example/song.png',
  });

  const maya = await app.visit();
  const requested: string[] = [];
  await maya.route(/^https:/, route => {
    requested.push(route.request().url());
    return route.fulfill({ path: 'assets/logo.png' });
  });
  // Simulates a server that doesn't check what people send.
  const changeAnswer = (path: string, change: (records: Record<string, unknown>[]) => unknown) =>
    maya.route(path, async route => {
      const response = await route.fetch();
      await route.fulfill({ response, json: change(await response.json()) });
    });
  await changeAnswer('**/api/channels/*/messages', messages => {
    Object.assign(messages.at(-1) ?? {}, { attachmentUrl: picture, attachmentType: 'image/png' });
    return messages;
  });
  await changeAnswer('**/api/servers/*/members', members =>
    members.map(member => ({ ...member, accentColor: color, bannerColor: color, badgeColor: color })),
  );
  await signInToPorch(maya, 'maya');

  const show = maya.getByRole('button', { name: 'Show picture from evil.example' });
  await show.waitFor();
  await maya.getByRole('complementary').getByText('Kofi', { exact: true }).last().hover();
  await maya.getByRole('heading', { name: 'Listening to Spotify' }).waitFor();
  expect(requested).toEqual([]);

  await show.click();
  await maya.getByRole('img', { name: 'attachment' }).waitFor();
  expect(requested).toEqual([picture]);
});
