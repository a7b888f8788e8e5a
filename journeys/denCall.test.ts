/*
 * Checks that a half-written message survives two visits to the den during a call, and that typing
 * can go on without a click. Sam leaves the den once by closing it and once through the call's
 * button for the conversation. The message grows by one part each time: "Come", " in, it" and " is
 * warm".
 */
import { expect, test } from 'vitest';
import { signInToHome, startApp } from './app.ts';
import { visitWithoutDrawing } from './in3d.ts';

const app = startApp({ devices: true });

const LONG_TIMEOUT = { timeout: 180_000 };

test('after visiting their den during a call, the user can continue typing a message', async () => {
  const [sam, maya] = await Promise.all([
    visitWithoutDrawing(app, { viewport: { width: 1100, height: 700 } }),
    app.visit(),
  ]);
  await Promise.all([signInToHome(sam, 'sam'), signInToHome(maya, 'maya')]);
  for (const [page, friend] of [
    [sam, /^Maya/],
    [maya, /^Sam/],
  ] as const)
    await page
      .getByRole('list', { name: 'Direct messages' })
      .getByRole('button', { name: friend })
      .last()
      .click();
  const field = sam.getByRole('textbox', { name: 'Message', exact: true });
  await field.pressSequentially('Come');
  await sam.getByRole('button', { name: 'Start voice call' }).click();
  await maya.getByRole('button', { name: 'Accept', exact: true }).click();

  const goIn = async () => {
    await sam.getByRole('button', { name: 'My Room', exact: true }).click();
    await sam.getByRole('button', { name: 'Who is in this room' }).waitFor(LONG_TIMEOUT);
  };
  await goIn();
  await sam.getByRole('button', { name: 'Close lounge' }).click(LONG_TIMEOUT);
  // The keys below go to whatever has the focus, so wait until the field has it again.
  await expect.poll(() => field.evaluate(element => element.matches(':focus')), LONG_TIMEOUT).toBe(true);
  await sam.keyboard.type(' in, it');

  await goIn();
  await sam
    .getByRole('region', { name: 'Call with Maya' })
    .getByRole('button', { name: 'Open direct message' })
    .click(LONG_TIMEOUT);
  await sam.keyboard.type(' is warm', { delay: 50 });
  await sam.keyboard.press('Enter');
  // Maya receives the full sentence only if no key was lost on the way.
  await maya.getByText('Come in, it is warm').first().waitFor();
}, 300_000);
