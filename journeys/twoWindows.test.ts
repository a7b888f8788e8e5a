import { expect, test } from 'vitest';
import type { DirectConversation } from '#contract/chat/direct.ts';
import type { Database } from '../localserver/database.ts';
import { DEMO_PASSWORD } from '../localserver/demoData/addDemoData.ts';
import { announce } from '../localserver/installation/announcement.ts';
import { signIn as connect } from '../localserver/testPerson.ts';
import { goToPorch, message, sendMessage, signIn, signInToHome, startApp } from './app.ts';

let database: Database;
const app = startApp({
  more(all) {
    database = all;
  },
});

test('a window never sends messages in the name of a user who has signed out in another window', async () => {
  const one = await app.openPorchAs('sam');
  const other = await one.context().newPage();
  await other.goto(app.server.origin);
  await goToPorch(other);

  // Sam signs out from the page that waits for his email address to be confirmed.
  await one.route('**/api/me', async route => {
    const response = await route.fetch();
    await route.fulfill({ response, json: { ...(await response.json()), emailVerified: false } });
  });
  await one.reload();
  // Wait for the reload: text typed before would be lost.
  const freshCard = other.waitForEvent('load');
  await one.getByRole('button', { name: 'Log out' }).click();
  // Ignore errors, because a request may be on its way.
  await one.unrouteAll({ behavior: 'ignoreErrors' });
  await freshCard;
  // A sign-in that the user has started in the other window is not disturbed.
  await other.getByLabel('Username').fill('sa');

  await one.getByLabel('Username').waitFor();
  await signInToHome(one, 'maya');
  await one.getByRole('heading', { name: 'Home' }).waitFor();

  // Sam signs in again in the other window, and Maya's window follows by itself.
  const freshPage = one.waitForEvent('load');
  await signIn(other, 'sam');
  await freshPage;
  await Promise.all([goToPorch(one), goToPorch(other)]);
  // Use a new text each time, so that a second run of this test doesn't find the first one's message.
  const words = `Who is hungry? ${Date.now()}`;
  await sendMessage(one, words);
  const sent = message(other, words);
  await sent.waitFor();
  expect(await sent.textContent()).toContain('Sam');
});

test('calls, announcements and signing out are synchronized between two windows and a phone', async () => {
  const one = await app.openPorchAs('maya');
  const other = await one.context().newPage();
  await other.goto(app.server.origin);
  await other.getByRole('heading', { name: 'Home' }).waitFor();
  const phone = await app.visit({ viewport: { width: 390, height: 844 }, isMobile: true, hasTouch: true });
  await signInToHome(phone, 'maya');
  const windows = [one, other];
  const everywhere = [...windows, phone];
  const sam = await connect(app.server, 'sam');
  const conversations: readonly DirectConversation[] = (await sam.request('GET', '/api/dms')).body;
  const withMaya = conversations.find(({ user }) => user.userName === 'maya')?.id ?? '';
  const appears = (text: string) => Promise.all(everywhere.map(page => page.getByText(text).waitFor()));
  const disappears = (text: string) =>
    Promise.all(everywhere.map(page => page.getByText(text).waitFor({ state: 'detached', timeout: 5_000 })));

  await sam.hub.invoke('StartCall', withMaya, false);
  await appears('Sam is calling');
  await other.getByRole('button', { name: 'Decline' }).click();
  await disappears('Sam is calling');

  announce(database, { level: 'info', text: 'The oven is warm.', until: null });
  for (const page of windows) {
    await page.getByText('The oven is warm.').waitFor();
    await page.getByRole('button', { name: 'Close announcement' }).click();
  }

  // A new password signs out both windows, which keep their drafts. Signing in to one also signs in the other.
  await goToPorch(other);
  await sendMessage(other, 'Almost there');
  const openSam = async () => {
    await one.getByRole('button', { name: /^Friends & Direct/ }).click();
    await one.getByRole('button', { name: /^Sam/ }).first().click();
  };
  await openSam();
  const toSam = one.getByRole('textbox', { name: /^Message/ });
  const toAll = other.getByRole('textbox', { name: 'Message #the-sofa' });
  await toSam.fill('With bread');
  await toAll.fill('Who brings the film?');
  const fresh = Promise.all(windows.map(page => page.waitForEvent('load')));
  const tablet = await connect(app.server, 'maya');
  const changed = { currentPassword: DEMO_PASSWORD, newPassword: 'moonlight' };
  await tablet.request('POST', '/api/me/password', changed);
  await fresh;
  await appears('Your session expired. Please sign in again.');
  await signIn(one, 'maya', 'moonlight');
  await goToPorch(other);
  expect(await toAll.inputValue()).toBe('Who brings the film?');
  await openSam();
  expect(await toSam.inputValue()).toBe('With bread');
  await sam.hub.stop();
});
