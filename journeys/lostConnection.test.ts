import { expect, test } from 'vitest';
import { enter, message, say, startApp } from './app.ts';
import { putCableIn } from './cable.ts';

const app = startApp();

test('whoever loses the connection while writing loses no word, neither said nor heard', async () => {
  const sam = await app.visit();
  const cable = await putCableIn(sam);
  const [maya] = await Promise.all([app.enterAs('maya'), enter(sam, 'sam')]);

  await cable.pull();
  await say(sam, 'Did the lights go out for you too?');
  await sam.getByText('Cannot reach the Quorvel server.').first().waitFor();
  await say(maya, 'All bright here.');
  await message(maya, 'All bright here.').waitFor();

  // Meanwhile Sam looks elsewhere and comes back.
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

test('what had arrived before the connection died is not sent again', async () => {
  const sam = await app.visit();
  const cable = await putCableIn(sam);
  const [maya] = await Promise.all([app.enterAs('maya'), enter(sam, 'sam')]);
  const field = sam.getByLabel('Message #the-sofa');

  cable.deafen();
  await say(sam, 'Did this one get through?');
  await message(maya, 'Did this one get through?').waitFor();
  await cable.pull();
  // Either the page has found it in the conversation by then, or the words are back until it has.
  const isThere = async () =>
    (await field.inputValue()) === 'Did this one get through?' ||
    (await message(sam, 'Did this one get through?').count()) === 1;
  await expect.poll(isThere).toBe(true);

  cable.plugIn();
  await message(sam, 'Did this one get through?').waitFor();
  await expect.poll(() => field.inputValue()).toBe('');
});
