/*
 * Checks in a real browser that typed text ends up where the user expects it: after completions
 * and undo, after looking at threads, links and films, and while the server is slow or out of
 * reach. The journeys type through `keyboard`, which sends keys to whatever has the focus, often
 * without clicking the text field first. The value of the field therefore also shows where the
 * focus was. The last journey uses a cable to hold up or cut the connection between steps.
 */
import type { Locator, Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { message, signInToHome, startApp } from './app.ts';
import { addCable } from './cable.ts';

const app = startApp();

const getFocusedLabel = (page: Page) =>
  page.evaluate(() => document.activeElement?.getAttribute('aria-label'));

test('completes a mention, inserts emoji and undoes each change', async () => {
  const sam = await app.openPorchAs('sam');
  const field = sam.getByRole('textbox', { name: /^Message #/ });
  const waitForValue = (text: string) => expect.poll(() => field.inputValue()).toBe(text);
  // Each key waits for the one before it, because the reduction chains the presses:
  // `press('Escape', 'Control+z')` presses Control+z only once Escape is done. Without keys it
  // resolves at once.
  const press = (...keys: readonly string[]) =>
    keys.reduce((last, key) => last.then(() => sam.keyboard.press(key)), Promise.resolve());
  // The channel is already open. A click on it leaves the focus in its text field.
  await sam.getByRole('button', { name: 'the-sofa', exact: true }).click();
  await sam.keyboard.type('hey @mya, are you in');
  await press('Home', ...Array(6).fill('ArrowRight'));
  await sam.keyboard.type('a');
  await press('Enter');
  await waitForValue('hey @maya , are you in');

  await sam.getByRole('button', { name: 'Emoji, GIFs & stickers' }).click();
  await sam.getByPlaceholder('Search emoji').fill('tada');
  await sam.getByRole('button', { name: /tada/ }).click();
  await waitForValue('hey @maya , are you in🎉');
  // The emoji was picked by mouse, so the focus is back in the text field.
  expect(await getFocusedLabel(sam)).toBe('Message #the-sofa');
  await press('Escape', 'Control+z');
  await waitForValue('hey @maya , are you in');
  await press('Control+Shift+z');
  await waitForValue('hey @maya , are you in🎉');

  // Undo and redo don't bring back a message that was sent.
  await press('Enter');
  await message(sam, 'are you in').waitFor();
  await sam.keyboard.type('Kettle');
  // Nine is more than the six letters of `Kettle`, so the presses would reach into the sent
  // message if its history were still there.
  await press(...Array(9).fill('Control+z'));
  await waitForValue('');
  await press(...Array(9).fill('Control+Shift+z'));
  await waitForValue('Kettle');

  // Simulates a keyboard that composes words, as on phones.
  await field.fill('');
  // Playwright's keyboard can't compose words, so this talks to Chromium over its own protocol.
  // Each call below replaces the text composed so far.
  const keyboard = await sam.context().newCDPSession(sam);
  for (const text of [':', ':D', ':Da'])
    await keyboard.send('Input.imeSetComposition', {
      text,
      selectionStart: text.length,
      selectionEnd: text.length,
    });
  // `:D` was there for a moment on the way to `:Da` and must not become an emoji while the word is
  // still being composed. Only the text inserted next ends the composition.
  await waitForValue(':Da');
  await keyboard.send('Input.insertText', { text: ':D' });
  await waitForValue('😃');
});

test('after looking something up, the user can continue typing', async () => {
  const sam = await app.openPorchAs('sam');
  const field = sam.getByRole('textbox', { name: /^Message #/ });
  const answers = sam.getByRole('textbox', { name: 'Reply in thread' });
  for (const words of ['Who', ' brings']) {
    await sam.getByRole('button', { name: '🧵 1 reply' }).click();
    await answers.waitFor();
    await sam.keyboard.press('Escape');
    // Until the thread's own text field is gone, the words could land in it.
    await answers.waitFor({ state: 'detached' });
    await sam.keyboard.type(words);
  }
  await sam.getByTitle('Jump to replied message').last().click();
  await sam.keyboard.type(' the');
  // The link opens in another tab.
  const readRecipe = async () => {
    // Starts listening before the click, since the tab may open before the click has returned.
    const opening = sam.waitForEvent('popup');
    await sam.getByRole('link', { name: /smoky-tomato/ }).click();
    await (await opening).close();
  };
  await readRecipe();
  await sam.keyboard.type(' hot');
  // The panel opens beside the text and stays open while typing.
  await sam.getByRole('button', { name: 'Pinned messages' }).click();
  const pins = sam.getByRole('dialog', { name: 'Chat tools' });
  await pins.getByText('It was behind the radiator').waitFor();
  await sam.keyboard.type(' soup?');
  expect([await field.inputValue(), await pins.isVisible()]).toEqual(['Who brings the hot soup?', true]);

  await field.fill('');
  await readRecipe();
  await sam.keyboard.type('Me');
  expect(await field.inputValue()).toBe('Me');
});

test('pressing the channel, server or conversation that is already open moves the focus to its text field', async () => {
  const sam = await app.openPorchAs('sam');
  // Fits `Message #the-sofa` in a channel and plain `Message` in a conversation, so one locator
  // serves both halves.
  const field = sam.getByRole('textbox', { name: /^Message( #|$)/ });
  // Takes the focus away to a search field, presses the place that is already open, and types
  // without clicking the text field.
  const comeBackTo = async (place: Locator, words: string) => {
    await sam.getByRole('searchbox').first().click();
    await place.click();
    await sam.keyboard.type(words);
  };
  await comeBackTo(sam.getByRole('button', { name: 'the-sofa', exact: true }), 'Hot');
  // Moves the caret to the start, so `Hot soup` shows that coming back puts it at the end. If it
  // stayed where it was, the result would be ` soupHot`.
  await sam.keyboard.press('Home');
  await comeBackTo(sam.getByRole('button', { name: /^The Back Porch/ }).first(), ' soup');
  expect(await field.inputValue()).toBe('Hot soup');

  await sam.getByRole('button', { name: /^Friends & Direct/ }).click();
  const noor = sam.getByRole('list', { name: 'Direct messages' }).getByRole('button', { name: /^Noor/ });
  await noor.click();
  await field.waitFor();
  await comeBackTo(noor, 'Hello');
  expect(await field.inputValue()).toBe('Hello');
});

test('after starting a film, the user can continue typing or, if there is no text, pause the film with a key', async () => {
  const sam = await app.openPorchAs('sam');
  const field = sam.getByRole('textbox', { name: /^Message #/ });
  const film = sam.locator('video');
  // The button is there while the film is paused and gone while it plays, so the journey reads the
  // film's state from it.
  const playButton = sam.getByRole('button', { name: 'Play video' });
  // The film is short, so play it in a loop.
  await film.evaluate((element: HTMLVideoElement) => {
    element.loop = true;
  });
  await field.fill('I will');
  await film.click();
  await playButton.waitFor({ state: 'detached' });
  await sam.keyboard.type(' be late');
  expect([await field.inputValue(), await playButton.count()]).toEqual(['I will be late', 0]);
  await film.click();
  await playButton.waitFor();
  await field.fill('');
  await film.click();
  await playButton.waitFor({ state: 'detached' });
  // With an empty field the space pauses the film and must not be typed. Earlier, with text in the
  // field, the spaces in ` be late` had to be typed and leave the film playing.
  await sam.keyboard.press('Space');
  await playButton.waitFor();
  expect(await field.inputValue()).toBe('');
});

test('text typed after Enter is a new message, however slow the server is', async () => {
  const sam = await app.visit();
  await signInToHome(sam, 'sam');
  const cable = await addCable(sam);
  await sam
    .getByRole('list', { name: 'Direct messages' })
    .getByRole('button', { name: 'Maya' })
    .last()
    .click();
  const edit = sam.getByLabel('Edit message');
  const write = async (text: string) => {
    await sam.keyboard.type(text);
    await sam.keyboard.press('Enter');
  };
  // `exact` is needed because a name otherwise matches as part of a longer one and regardless of
  // case, so `Edit message` would fit too.
  await sam.getByRole('textbox', { name: 'Message', exact: true }).click();
  await write('Kettle is on');
  await message(sam, 'Kettle is on').waitFor();
  await sam.keyboard.press('ArrowUp');
  await edit.waitFor();
  cable.freeze();
  await write(' now');
  // The edit is still waiting for the server, yet this text must become a message of its own. The
  // edit field has to stay at `Kettle is on now`.
  await write('Who wants tea?');
  // While a newer message is being sent, the arrow key does not open an older one for editing.
  await sam.keyboard.press('ArrowUp');
  await sam.keyboard.type('Or cake?');
  expect(await edit.inputValue()).toBe('Kettle is on now');
  cable.plugIn();
  await message(sam, 'Kettle is on now (edited)').waitFor();
  await message(sam, 'Who wants tea?').waitFor();
  await edit.waitFor({ state: 'detached' });
  await sam.keyboard.press('Enter');
  await message(sam, 'Or cake?').waitFor();

  // An edit that could not be saved shows the reason, and the arrow key returns to it.
  await sam.keyboard.press('ArrowUp');
  await edit.waitFor();
  await cable.unplug();
  await write(' With cream');
  await sam.getByText('Cannot reach the Quorvel server.').waitFor();
  await sam.keyboard.press('ArrowUp');
  await expect.poll(() => getFocusedLabel(sam)).toBe('Edit message');
  // The arrow key also returns to the edit after a click elsewhere.
  await sam.getByRole('textbox', { name: 'Message', exact: true }).click();
  await sam.keyboard.press('ArrowUp');
  await expect.poll(() => getFocusedLabel(sam)).toBe('Edit message');

  // An edit that was opened but not changed is ignored once there is a newer message.
  cable.plugIn();
  // Drops the failed edit, so that the next arrow key opens `Or cake?` afresh and it can be left
  // unchanged.
  await sam.keyboard.press('Escape');
  await sam.keyboard.press('ArrowUp');
  await edit.waitFor();
  await sam.getByRole('textbox', { name: 'Message', exact: true }).click();
  await write('With honey');
  await message(sam, 'With honey').waitFor();
  await sam.keyboard.press('ArrowUp');
  await expect.poll(() => edit.inputValue()).toBe('With honey');
});
