/*
 * Puts a cable between a page and the server, interrupts it in different ways and checks that
 * messages, attachments and the session survive. The cable also collects the requests of the page,
 * and `takeRequests` is called just before a phase whose requests are counted. The limits show
 * both that the page doesn't flood the server after an outage and that it slows down during one.
 */
import { expect, test } from 'vitest';
import { message, sendMessage, signInToHome, signInToPorch, startApp } from './app.ts';
import { addCable } from './cable.ts';

const app = startApp();

const PHONE = { viewport: { width: 390, height: 844 }, hasTouch: true };
/**
 * The bytes are plain text. Only the name and type make this a picture, which is enough for an
 * entry in the list of attachments.
 */
const PHOTO = { name: 'window.png', mimeType: 'image/png', buffer: Buffer.from('A green hill.') };
const SECOND = 1_000;

test('the chat stays readable when the connection drops repeatedly, and a press reconnects immediately', async () => {
  const sam = await app.visit(PHONE);
  const cable = await addCable(sam);
  const [maya] = await Promise.all([app.openPorchAs('maya'), signInToPorch(sam, 'sam')]);
  const field = sam.getByLabel('Message #the-sofa');
  // Wait for everything that the page loads later.
  await sam.waitForTimeout(6 * SECOND);

  // A short tunnel.
  await cable.unplug();
  const questions = ['Are we there yet?', 'How about now?'];
  for (const question of questions) await sendMessage(sam, question);
  await sam.getByText('Sending…').first().waitFor();
  for (const word of ['Almost.', 'Next stop.', 'Look left!']) await sendMessage(maya, word);
  await sam.waitForTimeout(5 * SECOND);
  // The result is dropped, so that the count below starts with the reconnection.
  cable.takeRequests();
  cable.plugIn();
  await message(sam, 'Look left!').waitFor();
  for (const question of questions) await message(maya, question).waitFor();
  await expect
    .poll(() =>
      message(sam, 'How about now?').evaluate(row => {
        // The newest message must be scrolled into view. One pixel is allowed for fractional
        // positions.
        const list = row.closest('[role="log"]');
        return list && row.getBoundingClientRect().bottom <= list.getBoundingClientRect().bottom + 1;
      }),
    )
    .toBe(true);
  // Gives late, repeated requests time to show up before they are counted.
  await sam.waitForTimeout(2 * SECOND);
  // Everything that may have changed is requested only once.
  const requests = cable.takeRequests();
  expect(requests.filter(path => /channels\/[^/]+\/messages$/.test(path))).toHaveLength(1);
  expect(requests.length).toBeLessThan(35);
  expect(await field.inputValue()).toBe('');

  // In a long tunnel, the page tries less and less often, and the first press reconnects immediately.
  cable.takeRequests();
  await cable.unplug();
  await sam.waitForTimeout(40 * SECOND);
  // A fixed retry every two seconds would already make 20 requests in this time.
  expect(cable.takeRequests().length).toBeLessThan(20);
  cable.plugIn();
  // Sending is the press that ends the waiting. The short timeout below fails if the message has
  // to wait for a distant next attempt.
  await sendMessage(sam, 'What a long tunnel!');
  await message(maya, 'What a long tunnel!').waitFor({ timeout: 10 * SECOND });
  expect(await sam.getByText('Cannot reach the Quorvel server.').count()).toBe(0);
}, 180_000);

test('if a Wi-Fi sign-in page answers instead of the server, "Restart app" does not lose an attached photo', async () => {
  const sam = await app.visit(PHONE);
  const cable = await addCable(sam);
  await signInToPorch(sam, 'sam');
  await sam.locator('input[type="file"]').first().setInputFiles(PHOTO);
  let loads = 0;
  // Attached after signing in, so any load counted from here on is a restart that would have lost
  // the photo.
  sam.on('load', () => {
    loads += 1;
  });
  const photo = sam.getByRole('list', { name: 'Attachments' });
  await photo.waitFor();

  await cable.openPortal();
  await sam.getByRole('button', { name: 'Open channels' }).click();
  await sam.getByText('Offline', { exact: true }).waitFor();
  const restart = sam.getByRole('button', { name: 'Restart app' });
  await restart.waitFor();
  // While the sign-in page answers, pressing this must lead to a message and not to a reload.
  await restart.click();
  await sam.getByText(/^Can't reach Quorvel/).waitFor();

  // Only the live connection is missing now. A restart may help, but would lose the photo, so the app asks first.
  cable.plugIn();
  // Ordinary requests get through again, but those of the live connection still fail.
  await sam.route(/\/hubs\//, route => route.abort());
  await restart.click();
  const question = sam.getByRole('dialog', { name: 'Restart Quorvel?' });
  await question.getByRole('button', { name: 'Cancel' }).click();
  await sam.unroute(/\/hubs\//);
  // Otherwise the next attempt to connect could take half a minute.
  await sam.keyboard.press('Shift');
  await restart.waitFor({ state: 'detached' });
  await photo.waitFor();
  expect(loads).toBe(0);
});

test('if the server is unreachable at the start, the app says that the user is still signed in, and opens once the server is back', async () => {
  const sam = await app.visit();
  const cable = await addCable(sam);
  await signInToHome(sam, 'sam');
  await sam.getByRole('heading', { name: 'Home' }).waitFor();
  await cable.unplug();
  await sam.reload();
  await sam.getByText(/^You're still signed in/).waitFor();
  cable.takeRequests();
  await sam.getByRole('tab', { name: 'Create account' }).click();
  await sam.waitForTimeout(15 * SECOND);
  // In 15 seconds, one attempt every three seconds would just fit. Changing tabs must not add a
  // burst of its own.
  expect(cable.takeRequests().length).toBeLessThan(6);
  await sam.getByRole('tab', { name: 'Sign in' }).click();
  cable.plugIn();
  // Nobody has entered a password since the reload, so only the kept session can lead here.
  await sam.getByRole('heading', { name: 'Home' }).waitFor();
});
