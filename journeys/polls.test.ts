/*
 * Follows polls from writing them to their final results, in a channel and in a direct
 * conversation. The first test uses the two shared pages and checks what one person does on the
 * page of the other. Its votes are chosen so that the shares stay easy to predict: one for each of
 * two options.
 */
import type { Page } from 'playwright-core';
import { beforeAll, expect, test } from 'vitest';
import { signInToHome, startApp } from './app.ts';

const app = startApp();
let sam: Page;
let maya: Page;
beforeAll(async () => {
  [sam, maya] = await Promise.all([app.openPorchAs('sam'), app.openPorchAs('maya')]);
});

const getPoll = (page: Page, question: string) => page.getByRole('region', { name: `Poll: ${question}` });

/** Fills in a poll with only the keyboard. */
async function fillInPoll(page: Page, question: string, ...options: readonly string[]) {
  // Opened with Enter instead of a click, so the focus has to move into the form by itself before
  // the typing starts.
  await page.getByRole('button', { name: 'Create a poll' }).press('Enter');
  await page.getByRole('textbox', { name: 'Question' }).waitFor();
  await page.keyboard.type(question);
  await page.keyboard.press('Tab');
  for (const [index, option] of options.entries()) {
    await page.keyboard.type(option);
    // Enter opens the field for the next option. It is left out after the last one, so three
    // options need two of them and no empty field remains.
    if (index < options.length - 1) await page.keyboard.press('Enter');
  }
}

test('two people vote, and an option added while the poll is being edited is not lost', async () => {
  await sam.getByRole('log').hover();
  // Sam reads older messages, so a new poll would be out of sight. The check of its position below
  // shows that the list has moved to it.
  await sam.mouse.wheel(0, -1_500);
  await sam.getByRole('button', { name: 'Jump to Present' }).waitFor();
  await fillInPoll(sam, 'Soup or stwe?', 'Soup', 'Stwe', 'Both');
  await sam.getByText('Allow anyone to add options').click();
  await sam.getByRole('button', { name: 'Create poll' }).click();

  const [his, hers] = [getPoll(sam, 'Soup or stwe?'), getPoll(maya, 'Soup or stwe?')];
  await expect.poll(async () => (await his.boundingBox())?.y ?? Number.POSITIVE_INFINITY).toBeLessThan(900);
  await his.getByRole('button', { name: /^Soup/ }).click();
  await hers.getByRole('button', { name: /^Soup/ }).click();
  await his.getByText('2 votes').waitFor();
  // Takes back maya's vote for soup. Sam's vote for soup and her new one for the other option then
  // make 50% each.
  await hers.getByRole('button', { name: /^Soup/, pressed: true }).click();
  await hers.getByRole('button', { name: /^Stwe/ }).click();
  await his.getByRole('button', { name: /^Stwe.*50%/ }).waitFor();
  await hers.getByRole('button', { name: 'Edit' }).waitFor({ state: 'detached' });

  await his.getByRole('button', { name: 'Edit' }).click();
  const form = sam.getByRole('dialog', { name: 'Edit poll' });
  await form.getByRole('textbox', { name: 'Question' }).fill('Soup or stew?');
  await form.getByRole('textbox', { name: 'Option 2' }).fill('Stew');
  // The form was opened before these options existed and is saved after them, so saving must not
  // put its older list in their place.
  for (const option of ['Cake', 'Pie']) {
    await hers.getByRole('button', { name: 'Add option' }).click();
    await maya.keyboard.type(option);
    await maya.keyboard.press('Enter');
    await hers.getByRole('button', { name: new RegExp(`^${option}`) }).waitFor();
  }
  await form.getByRole('button', { name: 'Save changes' }).click();

  const mended = getPoll(maya, 'Soup or stew?');
  // The option has a new name but keeps its vote.
  await mended.getByRole('button', { name: /^Stew.*50%/ }).waitFor();
  await mended.getByRole('button', { name: /^Cake/ }).waitFor();
  await getPoll(sam, 'Soup or stew?').getByRole('button', { name: /^Pie/ }).waitFor();
  await getPoll(sam, 'Soup or stew?').getByRole('button', { name: 'End poll' }).click();
  await mended.getByText('Final results').waitFor();
  // One vote each is a tie, so two options win.
  expect(await mended.getByRole('img', { name: 'Winning option' }).count()).toBe(2);
  expect(await mended.getByRole('button', { name: /^Soup/ }).isDisabled()).toBe(true);
});

test('friends can post polls in direct conversations, where nobody can edit them', async () => {
  const noor = await app.visit();
  await signInToHome(noor, 'noor');
  await noor.getByRole('button', { name: /^Sam/ }).first().click();
  await fillInPoll(noor, 'Ferry or bridge?', 'Ferry', 'Bridge');
  await noor.getByText('Posting to @Sam').waitFor();
  await noor.getByRole('button', { name: 'Create poll' }).click();
  const poll = getPoll(noor, 'Ferry or bridge?');
  await poll.waitFor();
  await poll.getByRole('button', { name: /^Ferry/ }).click();
  await poll.getByText('1 vote').waitFor();
  // Shows that noor has the controls of an author, and that they are loaded before the missing one
  // is counted.
  await poll.getByRole('button', { name: 'End poll' }).waitFor();
  expect(await poll.getByRole('button', { name: 'Edit' }).count()).toBe(0);
});
