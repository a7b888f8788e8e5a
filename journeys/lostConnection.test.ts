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
  await sam.getByText('Cannot reach the Quorvel server.').first().waitFor();
  await sendMessage(maya, 'All bright here.');
  await message(maya, 'All bright here.').waitFor();

  // While offline, Sam opens another channel and comes back.
  await sam.getByRole('button', { name: 'bot-corner' }).click();
  await sam.getByRole('button', { name: 'the-sofa' }).click();
  const field = sam.getByLabel('Message #the-sofa');
  await expect.poll(() => field.inputValue()).toBe('Did the lights go out for you too?');

  cable.plugIn();
  await message(sam, 'All bright here.').waitFor();
  await expect.poll(() => sam.getByText('Cannot reach the Quorvel server.').count()).toBe(0);
  await field.press('Enter');
  await message(maya, 'Did the lights go out for you too?').waitFor();
  expect(await field.inputValue()).toBe('');
});

test('does not resend a message that arrived before the connection dropped', async () => {
  const sam = await app.visit();
  const cable = await addCable(sam);
  const [maya] = await Promise.all([app.openPorchAs('maya'), signInToPorch(sam, 'sam')]);
  const field = sam.getByLabel('Message #the-sofa');

  cable.blockIncoming();
  await sendMessage(sam, 'Did this one get through?');
  await message(maya, 'Did this one get through?').waitFor();
  await cable.unplug();
  // The page can't know yet whether the message arrived, so it shows the message above the text field.
  // Sam can continue writing.
  await sam.getByRole('listitem').filter({ hasText: 'Did this one get through?Sending…' }).waitFor();
  await field.fill('And this');
  const reach = await sam.locator('.composer').evaluate(composer => {
    const tops = [...composer.children].map(part => part.getBoundingClientRect().top);
    return composer.getBoundingClientRect().top - Math.min(...tops);
  });
  expect(reach, 'the text field does not cover the messages').toBeLessThanOrEqual(0);

  cable.plugIn();
  await message(sam, 'Did this one get through?').waitFor();
  await expect.poll(() => sam.getByText('Did this one get through?').count()).toBe(1);
  expect(await field.inputValue()).toBe('And this');
});

test('a user who has opened another channel sees that their message was not sent, and can return to it', async () => {
  const sam = await app.visit();
  const cable = await addCable(sam);
  await signInToPorch(sam, 'sam');
  cable.freeze();
  await sendMessage(sam, 'Come at seven!');
  await sam.getByRole('button', { name: 'bot-corner' }).click();
  await cable.unplug();
  cable.plugIn();
  const toast = sam.getByText('Your message was not sent');
  await toast.waitFor();
  await sam.getByRole('button', { name: 'Open', exact: true }).click();
  await expect.poll(() => sam.getByLabel('Message #the-sofa').inputValue()).toBe('Come at seven!');
  await expect.poll(() => toast.count()).toBe(0);

  // The same happens in a thread.
  await sam.getByLabel('Message #the-sofa').press('Enter');
  await choose(sam, 'Come at seven!', 'Open thread');
  const reply = sam.getByLabel('Reply in thread');
  cable.freeze();
  await reply.fill('And bring a chair');
  await reply.press('Enter');
  await sam.keyboard.press('Escape');
  await sam.getByRole('button', { name: 'bot-corner' }).click();
  await cable.unplug();
  cable.plugIn();
  await toast.waitFor();
  await sam.getByRole('button', { name: 'Open', exact: true }).click();
  await expect.poll(() => reply.inputValue()).toBe('And bring a chair');
});
