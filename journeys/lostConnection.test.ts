/*
 * Interrupts a page's connection at chosen moments and checks that each message arrives once and
 * that no draft is lost. Sam's page gets a cable that can be unplugged, frozen or blocked in one
 * direction, and in the first two tests Maya's page shows what the server really received. The
 * order of sending, cutting and reconnecting is what tells the cases apart, so the waits between
 * these steps matter.
 */
import { expect, test } from 'vitest';
import { choose, message, sendMessage, signInToPorch, startApp } from './app.ts';
import { addCable } from './cable.ts';

const app = startApp();

test('while offline, no message is lost, whether sent or received', async () => {
  const sam = await app.visit();
  const cable = await addCable(sam);
  const [maya] = await Promise.all([app.openPorchAs('maya'), signInToPorch(sam, 'sam')]);

  await cable.unplug();
  await sendMessage(sam, 'Did the lights go out for you too?');
  // The state follows the text without a space because the text of the whole list item is
  // compared.
  const waiting = sam.getByRole('listitem').filter({ hasText: 'Did the lights go out for you too?Sending…' });
  await waiting.waitFor();
  await sendMessage(maya, 'All bright here.');
  // Makes sure that the message was sent while Sam was still offline. Otherwise he might receive
  // it as usual after reconnecting.
  await message(maya, 'All bright here.').waitFor();

  // While offline, Sam opens another channel and comes back.
  await sam.getByRole('button', { name: 'bot-corner' }).click();
  await sam.getByRole('button', { name: 'the-sofa' }).click();
  await waiting.waitFor();

  cable.plugIn();
  await message(sam, 'All bright here.').waitFor();
  await message(maya, 'Did the lights go out for you too?').waitFor();
  await waiting.waitFor({ state: 'detached' });
});

test('does not resend a message that arrived before the connection dropped', async () => {
  const sam = await app.visit();
  const cable = await addCable(sam);
  const [maya] = await Promise.all([app.openPorchAs('maya'), signInToPorch(sam, 'sam')]);
  const field = sam.getByLabel('Message #the-sofa');

  cable.blockIncoming();
  await sendMessage(sam, 'Did this one get through?');
  // Sam's message reaches Maya, but no answer gets back to him. Unplugging before this wait could
  // stop the message itself, which would be a different case.
  await message(maya, 'Did this one get through?').waitFor();
  await cable.unplug();
  // The page can't know yet whether the message arrived, so it shows the message above the text field.
  // Sam can continue writing.
  await sam.getByRole('listitem').filter({ hasText: 'Did this one get through?Sending…' }).waitFor();
  await field.fill('And this');
  const reach = await sam.locator('.composer').evaluate(composer => {
    const tops = [...composer.children].map(part => part.getBoundingClientRect().top);
    // How far the highest part sticks out above the composer: with the composer at 700 and a part
    // at 660 it is 40, which fails.
    return composer.getBoundingClientRect().top - Math.min(...tops);
  });
  expect(reach, 'the text field does not cover the messages').toBeLessThanOrEqual(0);

  cable.plugIn();
  await message(sam, 'Did this one get through?').waitFor();
  // Counts every element with this text, so a second copy and a leftover "Sending…" entry would
  // both fail.
  await expect.poll(() => sam.getByText('Did this one get through?').count()).toBe(1);
  expect(await field.inputValue()).toBe('And this');
});

test('a message and a reply in a thread still arrive if the user has opened another channel', async () => {
  const sam = await app.visit();
  const cable = await addCable(sam);
  await signInToPorch(sam, 'sam');
  // Leaves the channel before the connection drops and returns after it is back, so the sending
  // can't depend on the channel staying open.
  const leaveAndReconnect = async () => {
    await sam.getByRole('button', { name: 'bot-corner' }).click();
    await cable.unplug();
    cable.plugIn();
    await sam.getByRole('button', { name: 'the-sofa' }).click();
  };
  cable.freeze();
  await sendMessage(sam, 'Come at seven!');
  await leaveAndReconnect();
  await message(sam, 'Come at seven!').waitFor();

  await choose(sam, 'Come at seven!', 'Open thread');
  const reply = sam.getByLabel('Reply in thread');
  cable.freeze();
  await reply.fill('And bring a chair');
  await reply.press('Enter');
  // Closes the thread while the reply is still under way, so neither the thread nor its channel is
  // open when the connection drops.
  await sam.keyboard.press('Escape');
  await leaveAndReconnect();
  await message(sam, 'And bring a chair').waitFor();
});
