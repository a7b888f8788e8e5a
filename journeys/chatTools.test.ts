/*
 * Exercises the tools around messages: search, pins, saved messages, reminders, threads, scheduled
 * messages and forwarding. Maya uses a desktop page and Sam an emulated phone, and both pages are
 * opened once and shared by all the tests. Whatever a test leaves open or typed is therefore still
 * there for the next one, which is why the tests close their dialogs at the end. Maya mostly acts,
 * while Sam's page shows what arrives and produces the read marks.
 */
import { devices, type Page } from 'playwright-core';
import { beforeAll, expect, test } from 'vitest';
import { choose, message, sendMessage, startApp } from './app.ts';

const app = startApp();
let maya: Page;
let sam: Page;
beforeAll(async () => {
  // The browser type isn't an option for opening a page, so it is taken out of the device's
  // settings. The rest includes touch support, without which `tap` fails.
  const { defaultBrowserType: _, ...phone } = devices['Pixel 7'];
  [maya, sam] = await Promise.all([app.openPorchAs('maya'), app.openPorchAs('sam', phone)]);
});

/**
 * Search, pinned messages, saved messages and the list of threads all appear in a dialog with this
 * name, so the same locator serves whichever is open.
 */
const tools = (page: Page) => page.getByRole('dialog', { name: 'Chat tools' });

test('finds an old message, pins and saves it, sets a reminder and replies in its thread', async () => {
  await maya.getByRole('button', { name: 'Search messages' }).click();
  await tools(maya).locator('input:focus').waitFor();
  await maya.getByPlaceholder('Search messages…').fill('towards the lamp');
  await maya.keyboard.press('Enter');
  await tools(maya).getByText('1 result').waitFor();
  await tools(maya).getByRole('button', { name: 'Jump' }).click();
  await tools(maya).waitFor({ state: 'detached' });
  // The text field has the focus after the jump, and the search results are still there.
  await maya.locator('textarea:focus').waitFor();
  await maya.getByRole('button', { name: 'Search messages' }).click();
  await tools(maya).getByText('1 result').waitFor();
  await maya.keyboard.press('Escape');

  await choose(maya, 'Towards the lamp', 'Pin message');
  await choose(maya, 'Towards the lamp', 'Save message');
  await choose(maya, 'Towards the lamp', 'Remind me');
  await maya.getByRole('button', { name: 'Tomorrow' }).click();
  await maya.getByText('Reminder set ✓').waitFor();
  // The dialog closes by itself. Wait for that, so that it doesn't cover the message whose menu is
  // used next.
  await maya.getByRole('dialog').waitFor({ state: 'detached' });
  await choose(maya, 'Towards the lamp', 'Open thread');
  await maya.getByPlaceholder('Reply as Maya…').fill('It has grown since');
  await maya.keyboard.press('Enter');
  const thread = maya.getByRole('dialog', { name: /Thread/ });
  await thread.getByText('It has grown since').waitFor();

  // Sam sees the reply in the channel, and the pin.
  await message(sam, 'It has grown since').waitFor();
  await sam.getByRole('button', { name: 'Search messages' }).tap();
  await tools(sam).getByRole('tab', { name: 'Pinned messages' }).tap();
  await tools(sam).getByText('Towards the lamp').waitFor();
  await tools(sam).getByRole('button', { name: 'Close', exact: true }).tap();
  // Bring the reply onto Sam's screen before waiting for Maya's thread to show that he has read
  // it.
  await message(sam, 'It has grown since').scrollIntoViewIfNeeded();
  await thread.getByRole('button', { name: 'Read by Sam' }).waitFor();
  await maya.keyboard.press('Escape');

  await maya.getByRole('button', { name: 'Saved messages and reminders' }).click();
  await tools(maya).getByRole('button', { name: 'Remove' }).waitFor();
  // One message was saved and one reminder was set, so "Remove" and "Cancel" each match a single
  // button. Playwright refuses to click when several match.
  await tools(maya).getByRole('button', { name: 'Remove' }).click();
  await tools(maya).getByText('Nothing saved yet.').waitFor();
  await tools(maya).getByRole('button', { name: 'Cancel' }).click();
  await tools(maya).getByText('No reminders.').waitFor();
  await maya.keyboard.press('Escape');
});

test('opens a long thread at its newest reply', async () => {
  await sendMessage(maya, 'How do you make that soup?');
  const answer = maya.getByPlaceholder('Reply as Maya…');
  await choose(maya, 'How do you make that soup?', 'Open thread');
  const thread = maya.getByRole('log', { name: 'Thread' });
  // The replies must make the thread taller than its box. In a thread that fits, the distance to
  // the end would be 0 wherever it opened.
  for (let step = 1; step <= 20; step += 1) {
    await answer.fill(`Step ${step}: stir.`);
    await answer.press('Enter');
  }
  // Wait for the last reply before closing, so that the thread is complete when it is opened
  // again.
  await thread.getByText('Step 20: stir.').waitFor();
  await maya.keyboard.press('Escape');
  await maya.getByRole('button', { name: 'Threads' }).click();
  // The first thread in the list has to be the one just answered. The thread about the lamp, from
  // the test above, may be listed too.
  await tools(maya).getByRole('button', { name: 'Open thread' }).first().click();
  await thread.getByText('Step 20: stir.').waitFor();
  // This is the distance left to scroll, which is 0 at the very end. With a height of 1500 in a
  // box of 600, a thread scrolled to 900 gives 0, but one that opened at the top gives 900 and
  // fails.
  expect(await thread.evaluate(log => log.scrollHeight - log.clientHeight - log.scrollTop)).toBeLessThan(100);
  await maya.keyboard.press('Escape');
});

test('a scheduled message can be edited, cancelled and sent, and shows who has read it', async () => {
  const field = maya.getByRole('textbox', { name: /^Message #/ });
  await field.fill('Kettle on');
  await maya.getByRole('button', { name: 'Send later' }).click();
  await maya.getByRole('button', { name: /^Tomorrow at 9 AM/ }).click();
  await maya.getByText(/^Scheduled for .*“Kettle on”$/).waitFor();
  await maya.getByRole('button', { name: 'Edit scheduled message: Kettle on' }).click();
  // No click comes first: editing must put the caret at the end of "Kettle on".
  await maya.keyboard.type(', door shut');
  // Undo removes the whole addition, not only its last letter.
  await maya.keyboard.press('Control+z');
  // The text must read "Kettle on," at this point for the result to be "Kettle on, door open".
  await maya.keyboard.type(' door open');
  await maya.keyboard.press('Enter');
  await maya.getByText(/“Kettle on, door open”$/).waitFor();
  await maya.getByRole('button', { name: /^Cancel scheduled message/ }).click();
  await maya.getByText(/^Scheduled for/).waitFor({ state: 'detached' });
  // Cancelling returns the text to the text field and focuses the field.
  await maya.keyboard.press('End');
  await maya.keyboard.type(', cats in');
  expect(await field.inputValue()).toBe('Kettle on, door open, cats in');

  // Schedule the message for the earliest time allowed, which is the current minute.
  await field.fill('Soup is ready');
  await maya.getByRole('button', { name: 'Send later' }).click();
  const time = maya.getByLabel('Pick a time');
  // Taking the field's own minimum gives a value in the format that it accepts, and keeps the wait
  // for delivery short.
  await time.fill((await time.getAttribute('min')) ?? '');
  await maya.getByRole('button', { name: 'Schedule', exact: true }).click();
  await message(sam, 'Soup is ready').scrollIntoViewIfNeeded();
  await message(maya, 'Soup is ready').getByRole('button', { name: 'Read by Sam' }).waitFor();
  // Once delivered, the message must no longer be listed as scheduled.
  expect(await maya.getByText(/^Scheduled for/).count()).toBe(0);
});

test('forwards a picture with a comment to three conversations at once', async () => {
  await sendMessage(maya, 'Look what I did');
  await message(maya, 'Finished the reading corner').first().hover();
  await maya.getByRole('button', { name: 'Forward', exact: true }).click();
  const dialog = maya.getByRole('dialog', { name: 'Forward message' });
  await dialog.getByText('1 image').waitFor();
  // The names are matched from their start, so that an option that merely mentions one of them
  // further on isn't chosen.
  for (const place of [/^Sam/, /^kitchen-table/, /^bot-corner/]) {
    await dialog.getByRole('option', { name: place }).click();
  }
  // The number on the button confirms that all three choices were registered before anything is
  // sent.
  await dialog.getByRole('button', { name: 'Send (3)' }).waitFor();
  await dialog.getByPlaceholder('Add an optional message…').fill('So cosy');
  await maya.keyboard.press('Enter');
  await dialog.waitFor({ state: 'detached' });

  // On the phone, the list of channels has to be opened before Sam can switch to another one.
  await sam.getByRole('button', { name: 'Open channels' }).tap();
  await sam.getByRole('button', { name: 'kitchen-table' }).tap();
  await message(sam, 'So cosy').waitFor();
  // The picture must arrive inside the forwarded message, which is found by its label and not by
  // the comment.
  await message(sam, 'Forwarded · from Maya').getByRole('img').first().waitFor();
});
