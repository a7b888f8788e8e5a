/*
 * Checks Home through pages that sign in and act as users would, with extra connections standing
 * in for people who need no browser. All tests in the file share one app, so changes such as a
 * sent message or an accepted request remain for the tests that follow. Where two people are
 * involved, an action by one is awaited on the other's page, which is not reloaded in between.
 */
import { devices } from 'playwright-core';
import { expect, test } from 'vitest';
import { signIn as connect } from '../localserver/testPerson.ts';
import { message, signInToHome, startApp } from './app.ts';

const app = startApp();

test('shows what friends are doing, and the mascot announces what is new', async () => {
  const sam = await app.visit();
  await signInToHome(sam, 'sam');
  await sam.getByRole('heading', { name: /^Good .+, Sam/ }).waitFor();
  const hub = sam.getByTestId('home-hub');
  await hub.getByText('people in 2 rooms').waitFor();
  await hub.getByTestId('hub-live-rooms').getByRole('button', { name: 'Join Fireplace' }).waitFor();
  await hub.getByTestId('hub-highlights').getByText('Redecorated their room').first().waitFor();
  await hub.getByTestId('hub-streak').getByText('1 day').waitFor();
  await hub.getByRole('button', { name: /^Maya Are you bringing the blanket/ }).waitFor();
  await hub.getByRole('button', { name: 'Soundboard: Join a voice channel first' }).waitFor();
  await hub.getByRole('button', { name: /^Room tour/ }).waitFor();

  // The mascot announces that Ada comes online and writes, even while older messages from Maya are unread.
  const bubble = sam.getByTestId('hub-bubble');
  // Connecting is itself the event: it brings Ada online. Her message is sent only after the first
  // announcement was seen, so the second can't replace it too early.
  const ada = await connect(app.server, 'ada');
  await bubble.getByText('👋 Ada is online').waitFor();
  const conversation = (await ada.request('POST', '/api/dms', { userId: await getUserId('sam') })).body;
  await ada.hub.invoke('SendDirectMessage', conversation.id, 'More photos!', null, null);
  await bubble.getByText('💬 Ada sent you a message').waitFor();
  // Ends Ada's connection, so that it doesn't stay open during the later tests.
  await ada.hub.stop();
});

test("shows the user's own character in 3D, or their avatar if 3D is unavailable", async () => {
  // Motion is allowed explicitly, because the test later reduces it and looks for the character to
  // stand still.
  const sam = await app.visit({ reducedMotion: 'no-preference' });
  await signInToHome(sam, 'sam');
  const figure = sam.getByTestId('hub-character');
  await sam.getByTestId('home-hub').locator('canvas').waitFor();
  // The avatar would be an element inside this one, as at the end of the test. It stays empty
  // while the canvas shows the character.
  await expect.poll(() => figure.locator('*').count()).toBe(0);
  // With reduced motion, the character stands still.
  await sam.emulateMedia({ reducedMotion: 'reduce' });
  // Text in base64 can be compared with ===, whereas two buffers with the same bytes would still
  // be different objects.
  const picture = async () =>
    (await sam.getByTestId('home-hub').locator('canvas').screenshot()).toString('base64');
  await expect
    .poll(async () => {
      // The second picture is taken after the first is complete. Two equal pictures in a row mean
      // that nothing moved between them, and polling allows for the time until the movement stops.
      const before = await picture();
      return (await picture()) === before;
    })
    .toBe(true);
  // An init script runs only when a page loads, so it takes effect with the reload below. From
  // then on, no canvas gets a drawing context of any kind.
  await sam.addInitScript(() => {
    HTMLCanvasElement.prototype.getContext = () => null;
  });
  // Motion is allowed again before the reload, so the avatar can't be put down to reduced motion.
  await sam.emulateMedia({ reducedMotion: 'no-preference' });
  await sam.reload();
  await figure.locator('img').waitFor();
  await sam
    .getByRole('button', { name: /^Maya Are you bringing/ })
    .first()
    .waitFor();
  expect(await sam.locator('canvas').count()).toBe(0);
  await sam.context().close();
});

/**
 * Signs in with a connection of its own just to learn the id, and stops it before returning.
 */
async function getUserId(userName: string): Promise<string> {
  const person = await connect(app.server, userName);
  await person.hub.stop();
  return person.id;
}

test('a conversation can be found by name, and on a phone, the other person can read it and go back to Home', async () => {
  // The browser is already running, and its type is not an option of a context. The rest describes
  // the phone, including the touch support that tap needs.
  const { defaultBrowserType: _, ...phone } = devices['Pixel 7'];
  const [sam, maya] = await Promise.all([app.visit(), app.visit(phone)]);
  await Promise.all([signInToHome(sam, 'sam'), signInToHome(maya, 'maya')]);

  const list = sam.getByRole('list', { name: 'Direct messages' });
  // The space and the capitals are deliberate: the search has to find Maya despite both.
  await sam.getByRole('searchbox', { name: 'Find a conversation' }).fill(' MAY');
  await expect.poll(() => list.getByRole('listitem').count()).toBe(1);
  await list.getByRole('button', { name: /^Maya/ }).click();
  await message(sam, 'Are you bringing the blanket?').waitFor();
  const field = sam.getByRole('textbox', { name: /^Message/ });
  await field.fill('And the good mugs');
  await field.press('Enter');

  // The button's label must contain the new text, so this tap also waits until Sam's message has
  // arrived.
  await maya.getByRole('button', { name: /^Sam.*And the good mugs/ }).tap();
  await message(maya, 'And the good mugs').waitFor();
  await maya.getByRole('button', { name: 'Back', exact: true }).tap();
  const sections = maya.getByRole('navigation', { name: 'Home sections' });
  await sections.getByRole('button', { name: 'Watch' }).tap();
  await maya.getByRole('button', { name: 'Back', exact: true }).tap();
  // The first Back left the conversation. This one leaves Watch and must lead to the section 'For
  // you', not out of Home.
  await expect.poll(() => sections.locator('[aria-current]').innerText()).toBe('For you');
  await sections.getByRole('button', { name: 'For you' }).tap();
  await maya.getByRole('heading', { name: /Maya/ }).waitFor();
});

test('friends can be added and removed, and friend requests accepted and cancelled', async () => {
  const [sam, luca] = await Promise.all([app.visit(), app.visit()]);
  await Promise.all([signInToHome(sam, 'sam'), signInToHome(luca, 'luca')]);
  // Accepting comes first because Luca can only remove Sam below once the two are friends.
  await sam.getByRole('button', { name: 'Friends, 1 incoming request' }).click();
  await sam.getByText('Luca wants to be friends').waitFor();
  await sam.getByRole('button', { name: 'Accept' }).click();
  await sam.getByText('Luca wants to be friends').waitFor({ state: 'detached' });

  await luca.getByRole('button', { name: 'Find or add a friend' }).click();
  await luca.getByRole('button', { name: 'More for Sam' }).click();
  await luca.getByRole('menuitem', { name: 'Remove friend' }).click();
  await luca.getByRole('button', { name: 'More for Sam' }).waitFor({ state: 'detached' });
  const name = luca.getByRole('textbox', { name: "Friend's username" });
  await name.fill('nobody');
  await name.press('Enter');
  await luca.getByText('Nobody has that username.').waitFor();
  // The spaces around the name must be ignored: the answer names plain 'sam'.
  await name.fill(' sam ');
  await name.press('Enter');
  await luca.getByText('Request sent to sam.').waitFor();

  await sam.getByText('Luca wants to be friends').waitFor();
  await luca.getByRole('radio', { name: /^Pending/ }).click();
  // Luca withdraws his own request, and it has to vanish from Sam's open page as well.
  await luca.getByRole('button', { name: 'Cancel' }).click();
  await sam.getByText('Luca wants to be friends').waitFor({ state: 'detached' });
});
