/*
 * Plays through the app in browser pages to check that a press does neither more nor less than the
 * person meant: no click is lost, a held key acts once, and typed keys stay in the text. The tests
 * share one app, and each signs in on pages that it asks for itself. Many steps are proved by the
 * next one, because Playwright waits for a button with the expected name before clicking it. Where
 * a lost or doubled press could go unnoticed, the tests compare states, field values or sent
 * frames instead.
 */
import type { Locator, Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { choose, goToPorch, message, sendMessage, signInToHome, startApp } from './app.ts';
import { getLiveDevices, joinFireplace, watchDevices } from './devices.ts';

const app = startApp({ devices: true });

/** Holds a repeating key for about half a second. */
async function holdKey(page: Page, key: string) {
  // After the first press, Playwright marks further down calls as repeats until the key goes up,
  // as a real keyboard does. One call of this function therefore gives 16 keydown events but a
  // single keyup.
  for (let time = 0; time < 16; time += 1) await page.keyboard.down(key);
  await page.keyboard.up(key);
}

/**
 * Without the exact match, 'Mute' would also find 'Unmute', and 'Ban Ines' would find 'Unban
 * Ines'. The tests rely on such names to tell which state a button is in.
 */
const button = (place: Page | Locator, name: string) => place.getByRole('button', { name, exact: true });

test('rows and buttons can be clicked right up to their edges', async () => {
  const sam = await app.visit();
  await signInToHome(sam, 'sam');
  const rows = sam.getByRole('list', { name: 'Direct messages' }).getByRole('listitem');
  for (const name of ['Kofi', 'Priya']) {
    const row = rows.filter({ hasText: name });
    await row.waitFor();
    // Click above the name.
    await row.click({ position: { x: 150, y: 4 }, delay: 60 });
    // The click counts once the row marks itself as current, so a click that has no effect ends in
    // a timeout.
    await row.locator('[aria-current="true"]').waitFor();
  }
  const porch = sam.getByRole('button', { name: /^The Back Porch/ });
  // The point lies in the topmost pixel row of the button, and the mouse button stays down for 60
  // ms.
  await porch.click({ position: { x: 22, y: 0 }, delay: 60 });
  await sam.getByRole('log', { name: 'Messages in #the-sofa' }).waitFor();
});

/** Sends three messages and points at the second one after all have arrived. */
async function pointAtMiddleMessage(sam: Page, texts: readonly [string, string, string]) {
  for (const text of texts) {
    await sendMessage(sam, text);
    await message(sam, text).waitFor();
  }
  // A message that arrived after this could shift the list and leave the mouse over another row.
  await message(sam, texts[1]).hover();
}

test('every click counts, however quickly they follow each other', async () => {
  const maya = await app.openPorchAs('maya');
  const texts = ['Tea?', 'Milk?', 'Sugar?'];
  for (const text of texts) await sendMessage(maya, text);
  // The reactions are awaited in a loop of their own, after the last click, so that waiting for
  // them does not slow down the clicks.
  for (const text of texts) {
    await message(maya, text).hover();
    await button(message(maya, text), 'React 👍').click();
  }
  for (const text of texts) await message(maya, text).getByRole('button', { name: /^👍/ }).waitFor();
  await choose(maya, 'Tea?', 'Pin');
  await choose(maya, 'Milk?', 'Delete');
  await message(maya, 'Milk?').waitFor({ state: 'detached' });

  await button(maya, 'User Settings').click();
  await button(maya, 'Notifications').click();
  const switches = maya.getByRole('dialog').getByRole('switch');
  const areOn = () => Promise.all([0, 1, 2].map(place => switches.nth(place).isChecked()));
  const before = await areOn();
  // Switch 0 is clicked once and switches 1 and 2 twice, so just the first may end up changed. A
  // single lost click would leave one of them in the wrong state.
  for (const place of [0, 1, 2, 2, 1]) await switches.nth(place).click();
  expect(await areOn()).toEqual([!before[0], before[1], before[2]]);
  await maya.keyboard.press('Escape');

  await button(maya, 'Server settings').click();
  await button(maya, 'Moderation').click();
  // The first click opens a question, the second confirms it with a button of the same name, and
  // the third undoes the ban.
  for (const name of ['Ban Ines', 'Ban Ines', 'Unban Ines']) await button(maya, name).click();
  await button(maya, 'Unban Ines').waitFor({ state: 'detached' });
  await maya.keyboard.press('Escape');

  await joinFireplace(maya);
  const voice = maya.getByRole('toolbar', { name: 'Voice controls' });
  // The name changes with the state, so each click has to wait until the one before it has worked.
  for (const name of ['Mute', 'Unmute', 'Mute']) await button(voice, name).click();
  await maya.getByRole('button', { name: /^the-sofa/ }).click();
  for (const name of ['Threads', 'Pinned messages', 'Search messages']) await button(maya, name).click();
  await maya.getByPlaceholder('Search messages…').waitFor();
});

test('a double click neither confirms the question that it opens nor closes the dialog', async () => {
  const maya = await app.openPorchAs('maya');
  // The second click of the pair may come when the dialog is already open, and must not close it.
  await button(maya, 'Create a server').dblclick();
  await maya.getByRole('dialog', { name: 'Create a server' }).waitFor();
  await maya.keyboard.press('Escape');
  await button(maya, 'Server settings').click();
  await button(maya, 'Moderation').click();
  await button(maya, 'Ban Noor').dblclick();
  // This click needs the question to be still open. The 'Ban Noor' button that is awaited
  // afterwards shows that the double click banned nobody.
  await button(maya, 'Cancel').click();
  await button(maya, 'Ban Noor').waitFor();
});

test('the buttons of a message stay visible while the mouse moves towards them', async () => {
  const sam = await app.openPorchAs('sam');
  await pointAtMiddleMessage(sam, ['Rice?', 'Rice.', 'Beans!']);
  const row = await message(sam, 'Rice.').boundingBox();
  // The target is 9 pixels inside the left edge of this button but 6 pixels above the message
  // itself. With the top of the message at y = 400, the mouse goes to y = 394.
  const like = await button(sam, 'React 👍').boundingBox();
  // The mouse passes over the previous message, which the buttons cover.
  await sam.mouse.move((like?.x ?? 0) + 9, (row?.y ?? 0) - 6, { steps: 20 });
  // Press wherever the mouse is now. A locator's click would first move the mouse to the button,
  // and so would not show whether the buttons stayed during the move above.
  await sam.mouse.down();
  await sam.mouse.up();
  await message(sam, 'Rice.').getByRole('button', { name: /^👍/ }).waitFor();
});

test('the buttons of a message never cover a link', async () => {
  const sam = await app.openPorchAs('sam', { viewport: { width: 800, height: 800 } });
  // Each text is a link of 94 characters, long for a window of this width, and its last digit
  // tells it apart from the others.
  const texts = [1, 2, 3].map(number => `https://a.example/${'soup-'.repeat(15)}${number}`);
  for (const text of texts) await sendMessage(sam, text);
  const [, second = '', third = ''] = texts;
  await message(sam, third).hover();
  // Start waiting before the click, or the popup could open unnoticed.
  const opening = sam.waitForEvent('popup');
  // Playwright waits until the link itself would receive the click at this point, so a button of
  // the third message lying over it would make the test fail.
  await sam.getByRole('link', { name: second }).click({ position: { x: 200, y: 8 } });
  await (await opening).close();

  await message(sam, third).hover();
  await button(sam, 'More').hover();
  await button(sam, 'React 👍').click();
  await message(sam, third).getByRole('button', { name: /^👍/ }).waitFor();
});

test('the buttons of a message are shown over its text, and in replies', async () => {
  const sam = await app.openPorchAs('sam', { viewport: { width: 1280, height: 800 } });
  const question = 'Who brings what?'.repeat(10);
  await sendMessage(sam, question);
  await sendMessage(sam, 'Soup');
  await choose(sam, 'Soup', 'Reply');
  await sendMessage(sam, 'Yes!');
  for (const text of [question, 'Yes!']) {
    await message(sam, text).first().hover();
    await message(sam, text).first().getByRole('button', { name: 'React 👍' }).waitFor();
  }
});

test('holding a key down presses a button only once', async () => {
  const maya = await app.visit();
  const sent: string[] = [];
  // Listen before signing in: Playwright reports a socket when it is created, and frames sent
  // before that are not delivered later.
  maya.on('websocket', socket => socket.on('framesent', ({ payload }) => sent.push(`${payload}`)));
  await signInToHome(maya, 'maya');
  await button(maya, 'Friends').click();
  await button(maya, 'More for Otis').focus();
  // A repeat that counted could choose an entry of the menu that the first press opened, so the
  // menu must still be there afterwards.
  await holdKey(maya, 'Enter');
  await maya.getByRole('menuitem', { name: 'Remove friend' }).waitFor();
  await maya.keyboard.press('Escape');

  await goToPorch(maya);
  await maya.getByRole('textbox', { name: /^Message #/ }).click();
  await maya.keyboard.type('Is it you, @noo');
  await maya.getByRole('option', { name: 'Noor' }).waitFor();
  await holdKey(maya, 'Enter');
  await maya.keyboard.type('who has the key?');
  await holdKey(maya, 'Enter');
  await message(maya, 'Is it you, @Noor who has the key?').waitFor();

  await button(maya, 'Server settings').click();
  await button(maya.getByRole('navigation', { name: 'Server settings' }), 'Channels & Categories').click();
  await button(maya, 'Add channel').first().click();
  await maya.keyboard.type('attic');
  await holdKey(maya, 'Enter');
  await maya.getByLabel('Channel name').waitFor({ state: 'detached' });
  // Playwright rejects a locator that matches two elements here, so a second 'attic' in the list
  // would fail the test.
  await maya.getByRole('dialog').getByRole('listitem').filter({ hasText: 'attic' }).waitFor();
  await maya.keyboard.press('Escape');

  await joinFireplace(maya);
  const voice = maya.getByRole('toolbar', { name: 'Voice controls' });
  await button(voice, 'Mute').focus();
  // If repeats counted, 16 presses would switch back and forth and end at 'Mute' again.
  await holdKey(maya, 'Enter');
  await button(voice, 'Unmute').waitFor();
  await button(voice, 'Soundboard').click();
  await maya
    .getByRole('button', { name: /Oven ping/ })
    .first()
    .focus();
  await holdKey(maya, 'Enter');
  await expect.poll(() => sent.filter(text => text.includes('"PlaySound"')).length).toBe(1);
});

test('calls, menus and deletions do not interrupt typing, and the typed keys press no button', async () => {
  const [sam, maya] = await Promise.all([app.visit(), app.visit()]);
  await Promise.all([signInToHome(sam, 'sam'), signInToHome(maya, 'maya')]);
  await watchDevices(sam);
  await sam.getByRole('button', { name: /^Maya/ }).first().click();
  await maya.getByRole('button', { name: /^Sam/ }).first().click();
  const field = sam.getByRole('textbox', { name: 'Message', exact: true });
  // With 60 ms for each key, the 41 characters of the recipe text below take about 2.5 seconds, so
  // that the call can come in meanwhile.
  const type = (text: string) => sam.keyboard.type(text, { delay: 60 });

  await field.click();
  await type('Leek soup');
  // By the second click, the button is disabled.
  await button(sam, 'Send').dblclick();
  const soup = message(sam, 'Leek soup').getByText('Leek soup');
  await soup.hover();
  await button(sam, 'More').click();
  await sam.getByRole('menuitem', { name: 'Copy text' }).click();
  // The field is not clicked again, here or after the second menu: closing a menu has to give the
  // focus back.
  await type('I need ');
  await soup.click({ button: 'right' });
  await sam.getByRole('menuitem', { name: 'Copy text' }).click();
  const text = 'the recipe, and then we can cook together';
  await Promise.all([type(text), button(maya, 'Start voice call').click()]);
  await button(sam, 'Accept').click();
  expect(await field.inputValue()).toBe(`I need ${text}`);
  const call = sam.getByRole('toolbar', { name: 'Call controls' });
  await call.waitFor();
  await soup.click();
  await type('have some fun');

  await maya.getByRole('textbox', { name: 'Message', exact: true }).fill('With cream?');
  await maya.keyboard.press('Enter');
  await message(sam, 'With cream?').hover();
  await button(sam, 'Add reaction').click();
  await message(maya, 'With cream?').getByText('With cream?').click({ button: 'right' });
  // Maya deletes the message while Sam is typing with the reaction picker open on it. The
  // remaining letters must not act as shortcuts of the call.
  await Promise.all([
    type('very much so, my mother has some in the oven'),
    maya.getByRole('menuitem', { name: 'Delete' }).click(),
  ]);
  await message(sam, 'With cream?').waitFor({ state: 'detached' });
  // Wait, because a typed letter only acts as a shortcut of the call if no other letter follows soon.
  await sam.waitForTimeout(500);
  expect(await getLiveDevices(sam)).toEqual(['audio']);
  await button(call, 'Mute').waitFor();
});

test('typing continues after a click on a switch or a message', async () => {
  const maya = await app.openPorchAs('maya');
  await joinFireplace(maya);
  await maya.getByRole('button', { name: /^the-sofa/ }).click();
  const field = maya.getByLabel('Message #the-sofa');
  await field.click();
  await maya.keyboard.type('Soup');
  const sidebar = maya.getByRole('complementary', { name: 'Channels' });
  await button(sidebar, 'Mute').click();
  // The text starts with a space, which would press the button a second time if the click had left
  // the focus there.
  await maya.keyboard.type(' is ready');
  await button(sidebar, 'Unmute').waitFor();
  await maya
    .getByRole('article')
    .last()
    .click({ position: { x: 300, y: 12 } });
  await maya.keyboard.type(' now');
  expect(await field.inputValue()).toBe('Soup is ready now');
  await maya.keyboard.press('Enter');
  await message(maya, 'Soup is ready now').waitFor();
});

test('after opening the member list in a narrow window, Enter does not invite anyone, and typing can continue', async () => {
  const sam = await app.openPorchAs('sam', { viewport: { width: 940, height: 640 } });
  const invites: string[] = [];
  sam.on('request', request => request.url().includes('invite') && invites.push(request.url()));
  const field = sam.getByLabel('Message #the-sofa');
  await field.click();
  await sam.keyboard.type('Soup');
  await button(sam, 'Show members').click();
  await sam.getByRole('complementary', { name: 'Your people' }).waitFor();
  // Enter goes to whatever has the focus once the list is open. It must not send the draft either,
  // which the last check would notice.
  await sam.keyboard.press('Enter');
  expect(invites).toEqual([]);
  await sam.keyboard.press('Escape');
  await sam.keyboard.type(' is ready');
  expect(await field.inputValue()).toBe('Soup is ready');
});
