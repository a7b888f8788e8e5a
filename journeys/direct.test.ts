/*
 * Follows direct messages between Sam in a desktop browser and Jonas on an emulated phone. Both
 * pages are signed in once and shared, so the tests must run in this order: the replies build on
 * the messages of the first test, and the photo test ends by returning to the conversation with
 * Jonas that the buzz test needs. The last test leaves Jonas alone and lets Maya write through the
 * hub, without a page, to produce many unread messages quickly.
 */
import { devices, type Page } from 'playwright-core';
import { beforeAll, expect, test } from 'vitest';
import type { PublicUser } from '#contract/people/session.ts';
import { signIn } from '../localserver/testPerson.ts';
import { message, signInToHome, startApp } from './app.ts';

const app = startApp({ otherServer: true });
let sam: Page;
let jonas: Page;
beforeAll(async () => {
  // `defaultBrowserType` selects a browser to launch and is not an option of a browser context, so
  // it is separated from the rest of the phone's settings.
  const { defaultBrowserType: _, ...phone } = devices['Pixel 7'];
  [sam, jonas] = await Promise.all([app.visit(), app.visit(phone)]);
  await Promise.all([signInToHome(sam, 'sam'), signInToHome(jonas, 'jonas')]);
});

/**
 * Without `exact`, the name would match any part of a label in any case, so the "Edit message"
 * field would be found, too.
 */
const field = (page: Page) => page.getByRole('textbox', { name: 'Message', exact: true });

/**
 * `last` settles on one button if several in the list contain the name. Playwright refuses to
 * click when a locator matches more than one element.
 */
const openConversation = (page: Page, name: string) =>
  page.getByRole('list', { name: 'Direct messages' }).getByRole('button', { name }).last().click();

/** Chooses an action from the menu that a right click on a message opens. */
async function choose(page: Page, text: string, action: string) {
  await message(page, text).getByText(text).click({ button: 'right' });
  await page.getByRole('menuitem', { name: action }).click();
}

test('two friends write to each other for the first time, one of them on a phone', async () => {
  await openConversation(sam, 'Jonas');
  await sam.getByText('This is the start of your conversation with Jonas.').waitFor();
  // Typing key by key lets the page turn ":(" into the emoji that the next lines look for.
  await field(sam).pressSequentially('Is the ferry late again? :(');
  await sam.keyboard.press('Enter');
  await message(sam, 'Is the ferry late again? 🙁').waitFor();

  // Jonas has not opened the conversation yet. Tapping this text takes him there, where the
  // message itself appears.
  await jonas.getByText('Is the ferry late again? 🙁').tap();
  const question = message(jonas, 'Is the ferry late again? 🙁');
  await question.waitFor();
  await field(jonas).tap();
  await jonas.keyboard.type('See https://the-ferry.example/winter');
  // This has to be seen before Jonas sends, because the hint belongs to text that is still being
  // written.
  await sam.getByText('Jonas is typing').waitFor();
  await jonas.getByRole('button', { name: 'Send', exact: true }).tap();
  // "Winter timetable" is not part of what Jonas typed, so the link is found only once the details
  // of the linked page have arrived.
  await message(sam, 'See https').getByRole('link', { name: 'Winter timetable' }).waitFor();
});

test('replies, edits and pins are visible to the other person', async () => {
  await choose(sam, 'See https', 'Reply');
  await sam.getByText('Replying to Jonas').waitFor();
  await sam.keyboard.type('Ten past nine then');
  await sam.keyboard.press('Enter');
  const plan = message(jonas, 'Ten past nine then');
  await plan.getByRole('button', { name: 'Jonas' }).waitFor();

  // The field is empty again after sending, and the up arrow then opens Sam's latest message for
  // editing.
  await sam.keyboard.press('ArrowUp');
  await sam.getByLabel('Edit message').fill('Ten past eight then');
  await sam.keyboard.press('Enter');
  await message(jonas, 'Ten past eight then (edited)').waitFor();

  await choose(sam, 'Ten past eight then', 'Pin message');
  await jonas.getByRole('button', { name: 'Pinned messages' }).tap();
  const pins = jonas.getByRole('dialog', { name: 'Pinned Messages' });
  await pins.getByText('Ten past eight then').waitFor();
  await pins.getByRole('button', { name: 'Jump' }).tap();
  await pins.waitFor({ state: 'detached' });
});

test('the Back button in the title bar closes an open photo, but not the conversation', async () => {
  await openConversation(sam, 'Maya');
  await sam.getByRole('button', { name: /^A floor lamp/ }).click();
  const photo = sam.getByRole('dialog', { name: 'lamp.webp' });
  await photo.waitFor();
  await sam.getByRole('button', { name: 'Back', exact: true }).click();
  await photo.waitFor({ state: 'detached' });
  await field(sam).waitFor();
  // The next test starts in this conversation.
  await openConversation(sam, 'Jonas');
});

test("a buzz reaches the other person, and a blocked friend can't be written to until they are unblocked", async () => {
  await sam.getByRole('button', { name: /^Buzz/ }).click();
  await message(sam, 'You buzzed Jonas').waitFor();
  await message(jonas, 'Sam buzzed you').waitFor();
  // `isDisabled` reads the state once without waiting, which works because the buzz has already
  // reached both pages by now.
  expect(await sam.getByRole('button', { name: /^Buzz/ }).isDisabled()).toBe(true);

  await sam.getByRole('button', { name: /^The Back Porch/ }).click();
  await sam
    .getByRole('complementary', { name: 'Your people' })
    .getByRole('button', { name: 'Jonas' })
    .click({ button: 'right' });
  await sam.getByRole('menuitem', { name: 'Block' }).click();
  await sam.getByRole('button', { name: /^Friends & Direct Messages/ }).click();
  await openConversation(sam, 'Jonas');
  await sam.getByText('You blocked Jonas. You can read your old messages').waitFor();
  await sam.getByRole('button', { name: 'Unblock' }).click();
  await field(sam).fill('Sorry, wrong button');
  await sam.keyboard.press('Enter');
  // Seeing the message on Jonas's page proves that unblocking took effect beyond Sam's own page.
  await message(jonas, 'Sorry, wrong button').waitFor();

  // People who share no server with Sam can be blocked here, too.
  const name = sam.getByRole('region', { name: 'Jonas' }).getByRole('button', { name: /Jonas/ }).first();
  await name.click({ button: 'right' });
  await sam.getByRole('menuitem', { name: 'Block' }).waitFor();
  // Closes the menu without choosing, so Jonas stays unblocked.
  await sam.keyboard.press('Escape');
});

test('opens a conversation at its first unread message', async () => {
  const maya = await signIn(app.server, 'maya');
  const { body: conversations } = await maya.request('GET', '/api/dms');
  const { id } = conversations.find(({ user }: { user: PublicUser }) => user.displayName === 'Sam');
  // Both ends are included, so `sendLines(1, 40)` sends 40 messages. Each one is awaited before
  // the next, which keeps the lines in order.
  const sendLines = async (from: number, to: number) => {
    for (let number = from; number <= to; number += 1)
      await maya.hub.invoke('SendDirectMessage', id, `Line ${number}.`, null, null);
  };
  // Sam looks at a server while Maya writes, so that her lines stay unread.
  const leave = () => sam.getByRole('button', { name: /^The Back Porch/ }).click();
  const comeBack = () => sam.getByRole('button', { name: /^Friends & Direct Messages/ }).click();
  const isInView = async (text: string) =>
    expect.poll(async () => (await message(sam, text).boundingBox())?.y ?? -1).toBeGreaterThan(0);

  await leave();
  await sendLines(1, 40);
  await comeBack();
  // If there is a friend request, Home opens the list of requests.
  await sam.getByRole('button', { name: 'Accept' }).click();
  await openConversation(sam, 'Maya');
  await isInView('Line 1.');
  const toPresent = sam.getByRole('button', { name: 'Jump to Present' });
  await toPresent.click();
  await leave();
  await comeBack();
  await message(sam, 'Line 40.').waitFor();
  await expect.poll(() => toPresent.count()).toBe(0);
  await leave();
  await sendLines(41, 80);
  await comeBack();
  await isInView('Line 41.');
  await maya.hub.stop();
});
