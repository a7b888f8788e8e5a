/*
 * Runs the app on an emulated touch phone, often next to a desktop page of another person who
 * sends messages or sees the result. Each test opens its own pages from the shared app. No real
 * keyboard or rotation is involved: a lower viewport stands for an open keyboard, and a wide, low
 * one for landscape. Layout is then checked with measured boxes, which are polled where the page
 * may still be moving. Long presses and swipes go through a simulated finger, and plain taps
 * through Playwright.
 */
import { devices, type Locator, type Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { goToPorch, message, sendMessage, signInToHome, startApp } from './app.ts';

const app = startApp({ devices: true });

/** Simulates one finger on the screen. */
async function createFinger(page: Page) {
  // Playwright's own tap lifts the finger at once, so holding and dragging need raw touch events
  // from the DevTools protocol. The session belongs to one page, so a finger can't be used on
  // another.
  const devTools = await page.context().newCDPSession(page);
  // The points are the fingers that touch the screen, which is why `touchEnd` is sent without one.
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...touchPoints: { x: number; y: number }[]) =>
    devTools.send('Input.dispatchTouchEvent', { type, touchPoints });
  return {
    async swipe(from: number, to: number) {
      await touch('touchStart', { x: from, y: 400 });
      // Moves in steps of 20 pixels, in either direction, and stops when 20 or fewer are left. A
      // swipe from 100 to 380 sends 100, 120 and so on up to 340, and the last move after the rest
      // goes to 380.
      for (let x = from; Math.abs(to - x) > 20; x += Math.sign(to - from) * 20) {
        await touch('touchMove', { x, y: 400 });
      }
      // Rest before lifting the finger: otherwise the page keeps scrolling, and the next tap would only stop that.
      await page.waitForTimeout(200);
      await touch('touchMove', { x: to, y: 400 });
      await touch('touchEnd');
    },
    /** Presses and holds an element until the effect appears. */
    async longPress(on: Locator, effect: Locator) {
      // Measuring doesn't scroll, so the element must already be on the screen. The finger lands 5
      // pixels inside its upper left corner, not in its middle.
      const { x, y } = (await on.boundingBox()) ?? { x: 0, y: 0 };
      await touch('touchStart', { x: x + 5, y: y + 5 });
      // The finger stays down until the effect is visible, so no press duration has to be known
      // here.
      await effect.waitFor();
      await touch('touchEnd');
    },
  };
}

test('on a phone, the columns are drawers, a long press opens the actions of a message, and Back goes one step at a time', async () => {
  // The browser type is no option of a page's context, so it is taken out. The rest brings the
  // screen size, touch and user agent.
  const { defaultBrowserType: _, ...phone } = devices['Pixel 7'];
  const [sam, maya] = await Promise.all([app.openPorchAs('sam', phone), app.openPorchAs('maya')]);
  const finger = await createFinger(sam);

  // The second round needs the button for the drawer again, so choosing a channel must have
  // uncovered it. The loop ends in the-sofa, where the next message is written.
  for (const channel of ['kitchen-table', 'the-sofa']) {
    await sam.getByRole('button', { name: 'Open channels' }).tap();
    await sam.getByRole('button', { name: channel }).tap();
    await sam.getByRole('heading', { name: channel }).waitFor();
  }
  await sam.getByLabel('Message #the-sofa').tap();
  await sam.keyboard.type('On my way');
  await sam.getByRole('button', { name: 'Send' }).tap();
  await message(maya, 'On my way').waitFor();
  await maya.getByRole('img', { name: 'Online on phone' }).waitFor();

  const mine = message(sam, 'On my way');
  const party = mine.getByRole('button', { name: 'React 🎉' });
  await finger.longPress(mine.getByText('On my way'), party);
  // The button doesn't move away from the finger when a message arrives.
  const place = await party.boundingBox();
  // The position was measured with the finger already lifted, so from here on only the new message
  // could move the button.
  await sendMessage(maya, 'Bring bread');
  await message(sam, 'Bring bread').waitFor();
  expect(await party.boundingBox()).toEqual(place);
  await party.tap();
  // Checked on maya's page, so the reaction has reached the other person and carries sam's name.
  await message(maya, 'On my way').getByRole('button', { name: '🎉 Sam' }).waitFor();

  await sam.getByRole('button', { name: 'Show members' }).tap();
  await sam.getByRole('button', { name: 'Hide members' }).waitFor();
  // The same direction does two things: the first swipe closes the members, and the second, which
  // starts near the left edge, opens the channels. No button is tapped before kitchen-table, so
  // the second swipe alone must have made it reachable.
  await finger.swipe(100, 380);
  await sam.getByRole('button', { name: 'Show members' }).waitFor();
  await finger.swipe(20, 300);
  await sam.getByRole('button', { name: 'kitchen-table' }).tap();
  await sam.getByRole('heading', { name: 'kitchen-table' }).waitFor();

  // The browser's back button stays inside the app.
  await sam.getByRole('button', { name: 'Search messages' }).tap();
  await sam.getByRole('dialog', { name: 'Chat tools' }).waitFor();
  // The dialog needs a step of its own in the history. Without it, this would already leave the
  // channel, and the second `goBack` would go too far.
  await sam.goBack();
  await sam.getByRole('dialog', { name: 'Chat tools' }).waitFor({ state: 'detached' });
  await sam.goBack();
  await sam.getByRole('heading', { name: 'Home' }).waitFor();

  // Back goes one step at a time. An unsaved name is kept while other settings are open, and
  // discarded when the settings close.
  await sam.getByRole('button', { name: 'User Settings' }).tap();
  const profile = sam.getByRole('button', { name: 'Profile', exact: true });
  await profile.tap();
  await sam.getByLabel('Display name').fill('Sam of the soup');
  // Leaves only the profile, not the settings, so the same button can be tapped again without
  // opening the settings anew.
  await sam.goBack();
  await profile.tap();
  expect(await sam.getByLabel('Display name').inputValue()).toBe('Sam of the soup');
  await sam.goBack();
  // Waits until the list of settings is back. Otherwise the next step back could start before this
  // one has finished.
  await profile.waitFor();
  await sam.goBack();
  await sam.getByRole('dialog').waitFor({ state: 'detached' });
  await sam.getByRole('button', { name: 'User Settings' }).tap();
  await profile.tap();
  // The saved name is back, although the same field held the unsaved one before the settings
  // closed.
  expect(await sam.getByLabel('Display name').inputValue()).toBe('Sam');
});

test('the actions of a message stay reachable after turning the phone', async () => {
  const { defaultBrowserType: _, ...phone } = devices['Pixel 7'];
  const [sam, maya] = await Promise.all([app.openPorchAs('sam', phone), app.openPorchAs('maya')]);
  await sendMessage(maya, 'Soup is on');
  const soup = message(sam, 'Soup is on');
  const finger = await createFinger(sam);
  await finger.longPress(soup, sam.getByRole('button', { name: 'Reply', exact: true }));
  // Width and height change places while the actions are still open from the long press.
  await sam.setViewportSize({ width: phone.viewport.height, height: phone.viewport.width });
  // Gives the lower edge of the message list, as its top plus its height. It must be called after
  // turning, because the list has another height then.
  const end = async () => {
    const list = await sam.getByRole('log').boundingBox();
    return (list?.y ?? 0) + (list?.height ?? 0);
  };
  // Only the message is measured repeatedly. The edge is measured once, before the first attempt.
  await expect.poll(async () => (await soup.boundingBox())?.y).toBeLessThan(await end());
});

test('any reaction can be added to a direct message after a long press', async () => {
  const { defaultBrowserType: _, ...phone } = devices['Pixel 7'];
  const sam = await app.visit(phone);
  await signInToHome(sam, 'sam');
  await sam.getByRole('button', { name: /^Maya/ }).first().tap();
  await sam.getByRole('textbox', { name: 'Message', exact: true }).fill('Soup is on');
  await sam.getByRole('button', { name: 'Send', exact: true }).tap();
  const soup = message(sam, 'Soup is on');
  // Looked up inside the message, whereas the menu and the dialog that follow are looked up on the
  // whole page.
  const more = soup.getByRole('button', { name: 'More' });
  const finger = await createFinger(sam);
  await finger.longPress(soup.getByText('Soup is on'), more);
  await more.tap();
  await sam.getByRole('menuitem', { name: 'Add reaction' }).tap();
  await sam
    .getByRole('dialog', { name: 'Add reaction' })
    .getByRole('button', { name: 'hungry yum tasty' })
    .first()
    .tap();
  // One's own reaction is labelled "You", unlike on another person's page, where the name appears.
  // The actions must then close by themselves.
  await soup.getByRole('button', { name: '😋 You' }).waitFor();
  await more.waitFor({ state: 'detached' });
});

test('text typed in a dialog is readable above the keyboard', async () => {
  const { defaultBrowserType: _, ...phone } = devices['Pixel 7'];
  const sam = await app.openPorchAs('sam', phone);
  const finger = await createFinger(sam);
  // Any message will do, so the test takes the newest one in the channel that opens first.
  const words = sam.getByRole('article').last();
  const more = words.getByRole('button', { name: 'More' });
  await finger.longPress(words, more);
  await more.tap();
  await sam.getByRole('menuitem', { name: 'Report' }).tap();
  const note = sam.getByLabel('Anything else?');
  await note.tap();
  // The field is tapped before the screen shrinks, in the order in which a real keyboard would
  // open. Typing comes last, so the page has to keep the line in view at the reduced height.
  await sam.setViewportSize({ ...phone.viewport, height: 400 });
  await sam.keyboard.type('He did not ask me');
  // Finds the lower edge of the first line of text: the top of the field plus its padding plus one
  // line. With a top of 300, a padding of 10 and a line of 20, that is 330, and a dialog that ends
  // at 360 leaves a room of 30. Without an enclosing `.in`, the result is not positive for a line
  // on the screen, and the test fails.
  const room = await note.evaluate(field => {
    const { lineHeight, paddingTop } = getComputedStyle(field);
    const endOfLine = field.getBoundingClientRect().top + parseFloat(paddingTop) + parseFloat(lineHeight);
    return (field.closest('.in')?.getBoundingClientRect().bottom ?? 0) - endOfLine;
  });
  // The last 24 pixels of the dialog fade out, so the line must end above most of them.
  expect(room).toBeGreaterThan(20);
});

test('the newest message stays visible above the keyboard when answering unread messages', async () => {
  const { defaultBrowserType: _, ...phone } = devices['Pixel 7'];
  const [sam, maya] = await Promise.all([app.visit(phone), app.visit()]);
  await Promise.all([signInToHome(sam, 'sam'), signInToHome(maya, 'maya')]);
  const field = maya.getByRole('textbox', { name: 'Message', exact: true });
  const answer = sam.getByRole('textbox', { name: 'Message', exact: true });
  // Read the earlier messages first, so that the unread ones fit on one screen.
  await sam.getByRole('button', { name: /^Maya/ }).first().tap();
  await message(sam, 'blanket').waitFor();
  await sam.waitForTimeout(300);
  // Sam leaves the conversation before maya writes, so the 17 messages arrive while it is closed
  // and are unread when he returns.
  await sam.getByRole('button', { name: /^Back/ }).tap();
  await maya.getByRole('button', { name: /^Sam/ }).first().click();
  for (let number = 1; number <= 17; number += 1) {
    await field.fill(`Guest ${number}`);
    await field.press('Enter');
  }
  // The conversation is closed here, so this text appears outside it. Waiting for the last message
  // keeps sam from opening the chat while some are still on their way.
  await sam.getByText('Guest 17').waitFor();
  await sam.getByRole('button', { name: /^Maya/ }).first().tap();
  await message(sam, 'Guest 17').waitFor();
  await sam.waitForTimeout(300);
  const { width, height } = phone.viewport;
  // Turning the phone keeps the same messages visible.
  await sam.setViewportSize({ width: 740, height: width });
  await sam.waitForTimeout(300);
  // A part that has no box counts as 0, so the check for "Guest 2" fails both if the message is
  // above the screen and if it isn't shown at all.
  const topOf = async (part: Locator) => (await part.boundingBox())?.y ?? 0;
  expect(await topOf(message(sam, 'Guest 2'))).toBeGreaterThan(0);
  await sam.setViewportSize({ width, height });
  // The phone is upright again before the keyboard opens, which takes 300 pixels from the height.
  await answer.tap();
  await sam.setViewportSize({ width, height: height - 300 });
  // Compares upper edges: with the field at 450 and the message at 400, the difference is 50 and
  // the message starts above the field. Both are measured anew in each attempt, since both move
  // when the height changes.
  await expect
    .poll(async () => (await topOf(answer)) - (await topOf(message(sam, 'Guest 17'))))
    .toBeGreaterThan(0);
});

test('a message started on a phone in landscape can be continued in portrait', async () => {
  const { defaultBrowserType: _, ...phone } = devices['Pixel 7'];
  const sam = await app.openPorchAs('sam', phone);
  await sam.getByRole('button', { name: 'Open channels' }).tap();
  // The drawer is still open when the phone turns, and it must not cover the text field in the
  // wide layout.
  await sam.setViewportSize({ width: 844, height: 390 });
  const answer = sam.getByLabel('Message #the-sofa');
  await answer.tap();
  await sam.keyboard.type('On my ');
  await sam.setViewportSize(phone.viewport);
  // This button shows that the narrow layout is back, so the rest is typed after the change and
  // not during it.
  await sam.getByRole('button', { name: 'Open channels' }).waitFor();
  await sam.waitForTimeout(300);
  // The field isn't tapped again on purpose: both the text and the focus have to survive the
  // change of layout. If the field were replaced by a new one, "way" would be lost.
  await sam.keyboard.type('way');
  expect(await answer.inputValue()).toBe('On my way');
});

test('on a tablet, muting the microphone keeps a half-typed thread reply', async () => {
  const { defaultBrowserType: _, ...phone } = devices['Pixel 7'];
  // Keeps the touch settings of the phone but has the width of a tablet, where the thread and the
  // voice controls are used side by side.
  const sam = await app.openPorchAs('sam', { ...phone, viewport: { width: 1180, height: 820 } });
  await sam.getByRole('button', { name: /1 reply/ }).tap();
  const answer = sam.getByLabel('Reply in thread');
  await answer.tap();
  await sam.keyboard.type('On my ');
  await sam.getByRole('button', { name: 'Mute', exact: true }).first().tap();
  await sam.getByRole('button', { name: 'Unmute', exact: true }).first().waitFor();
  // Tapped again, because here only the text has to survive, not the focus.
  await answer.tap();
  await sam.keyboard.type('way');
  expect(await answer.inputValue()).toBe('On my way');
});

test('a picture uses the full height of a phone in landscape', async () => {
  const { defaultBrowserType: _, ...phone } = devices['Pixel 7'];
  const sam = await app.openPorchAs('sam', { ...phone, viewport: { width: 844, height: 390 } });
  await sam.getByRole('button', { name: 'Ines and Jonas on an orange sofa' }).tap();
  const picture = sam.getByRole('dialog').getByRole('img');
  // Of the 390 pixels, the picture must fill more than 350. It is polled because an image can
  // change its size once it has loaded.
  await expect.poll(async () => (await picture.boundingBox())?.height).toBeGreaterThan(350);
});

test('screenshots of a game and the trailer of a film are large enough on a phone in landscape', async () => {
  const { defaultBrowserType: _, ...phone } = devices['Pixel 7'];
  const sam = await app.openPorchAs('sam', { ...phone, viewport: { width: 844, height: 390 } });
  // The player gets an empty page, so the test doesn't depend on the network. The size of the
  // frame is set by the app and can still be measured.
  await sam.route(/youtube/, route => route.fulfill({ body: '' }));
  await sam.getByRole('button', { name: 'Games', exact: true }).tap();
  await sam
    .getByRole('button', { name: /^Kettle Kingdom/ })
    .first()
    .tap();
  await sam.getByRole('button', { name: 'Open screenshot 1' }).tap();
  const picture = sam.getByRole('figure').getByRole('img');
  await expect.poll(async () => (await picture.boundingBox())?.height).toBeGreaterThan(300);
  const { y, height } = (await picture.boundingBox()) ?? { y: 0, height: 0 };
  // Being large isn't enough: the lower edge must be on the screen too. A picture at 40 with a
  // height of 320 ends at 360 and passes, while one at 80 would end at 400 and fail.
  expect(y + height).toBeLessThanOrEqual(390);
  // One Escape closes one layer, first the picture and then the game below it. The navigation is
  // needed again afterwards.
  for (const _layer of ['picture', 'game']) await sam.keyboard.press('Escape');

  await sam.getByRole('button', { name: 'Watch', exact: true }).first().tap();
  await sam
    .getByRole('button', { name: /The Keeper’s Lamp/ })
    .first()
    .tap();
  await expect.poll(async () => (await sam.locator('iframe').boundingBox())?.width).toBeGreaterThan(400);
});

test('search results are readable on a phone in landscape', async () => {
  const { defaultBrowserType: _, ...phone } = devices['Pixel 7'];
  const sam = await app.openPorchAs('sam', { ...phone, viewport: { width: 844, height: 390 } });
  await sam.getByRole('button', { name: 'Search messages' }).tap();
  await sam.getByLabel('Search text').fill('soup');
  await sam.keyboard.press('Enter');
  const heightOfList = await sam
    .getByRole('button', { name: 'Jump', exact: true })
    .first()
    .evaluate(found => {
      // Climbs from a result to the nearest element that scrolls vertically, because that is the
      // list. Its `clientHeight` is the visible part, not the length of all results. If nothing
      // scrolls, the value is undefined and the check fails.
      let list: Element | null = found;
      while (list && getComputedStyle(list).overflowY !== 'auto') list = list.parentElement;
      return list?.clientHeight;
    });
  expect(heightOfList).toBeGreaterThan(200);

  // While the keyboard is open, the header is hidden, so the panel starts at the top.
  await sam.setViewportSize({ width: 844, height: 200 });
  // Only 200 pixels are left now, so a header above the panel would take a large part of them.
  const tools = sam.getByRole('dialog', { name: 'Chat tools' });
  await expect.poll(async () => (await tools.boundingBox())?.y).toBeLessThan(20);
});

test('sounds and people to invite can be tapped without the keyboard opening', async () => {
  const { defaultBrowserType: _, ...phone } = devices['Pixel 7'];
  const sam = await app.openPorchAs('sam', phone);
  await sam.getByRole('button', { name: 'Open channels' }).tap();
  await sam.getByRole('button', { name: /^Night Lounge/ }).tap();
  const controls = sam.getByRole('toolbar', { name: 'Voice controls' });
  await controls.getByRole('button', { name: 'More controls' }).tap();
  // Pairs the button that opens a dialog with a row that must appear in it.
  for (const [opener, row] of [
    ['Soundboard', 'One duck'],
    ['Invite friends to voice', 'Invite Maya'],
  ]) {
    await controls.getByRole('button', { name: opener }).tap();
    await sam.getByRole('dialog').getByRole('button', { name: row }).first().waitFor();
    // Checked only after the row is visible, when a field that takes the focus on opening would
    // already have it. On a phone, such a focus brings up the keyboard, which covers the rows.
    expect(await sam.locator('input:focus').count()).toBe(0);
    await sam.keyboard.press('Escape');
  }
});

test('the enlarged person in a voice channel stays large on a phone in landscape', async () => {
  const { defaultBrowserType: _, ...phone } = devices['Pixel 7'];
  const [sam, maya] = await Promise.all([app.openPorchAs('sam', phone), app.openPorchAs('maya')]);
  // Maya joins first, so that there is somebody for sam to enlarge.
  await maya.getByRole('button', { name: /^Night Lounge/ }).click();
  await sam.getByRole('button', { name: 'Open channels' }).tap();
  await sam.getByRole('button', { name: /^Night Lounge/ }).tap();
  const stage = sam.getByRole('region', { name: 'Night Lounge' });
  await stage.getByRole('button', { name: 'Maya' }).tap();
  // Wait for the enlarged view before turning, or the test could measure an ordinary tile in
  // landscape.
  await stage.getByRole('button', { name: 'Hide' }).waitFor();
  await sam.setViewportSize({ width: 844, height: 390 });
  const face = stage.getByRole('button', { name: 'Maya' });
  await expect.poll(async () => (await face.boundingBox())?.height).toBeGreaterThan(200);
});

test('the back button at Home does not end a call', async () => {
  const { defaultBrowserType: _, ...phone } = devices['Pixel 7'];
  const [sam, jonas] = await Promise.all([app.visit(phone), app.visit()]);
  await Promise.all([signInToHome(sam, 'sam'), signInToHome(jonas, 'jonas')]);
  const home = sam.getByRole('heading', { name: 'Home' });
  const jonasChat = sam.getByRole('button', { name: /^Jonas/ }).first();
  await jonasChat.tap();
  // Wait, because the page can't receive calls right after the start.
  await jonas.waitForTimeout(2_000);
  const field = sam.getByRole('textbox', { name: 'Message', exact: true });
  // Filling in the text also focuses the field. The later check therefore shows that the focus was
  // given up for the call, not that it was never there.
  await field.fill('I call you');
  await sam.getByRole('button', { name: 'Start voice call' }).click();
  await jonas.getByRole('button', { name: 'Accept', exact: true }).click();
  const call = sam.getByRole('region', { name: 'Call with Jonas' });
  await call.getByRole('button', { name: 'Leave call' }).waitFor();
  // The text field isn't focused, because the phone's keyboard would cover the call.
  expect(await field.evaluate(element => element.matches(':focus'))).toBe(false);
  // Go back twice quickly, while the page still handles the first step.
  await sam.evaluate(() => {
    // Both steps run in one script, so there is no round trip to the test between them in which
    // the page could catch up.
    history.back();
    history.back();
  });
  await home.waitFor();
  // The heading can appear before the history is in order. The next step back has to start from an
  // entry with a state, which the page must have put there again.
  await expect.poll(() => sam.evaluate(() => history.state !== null)).toBe(true);
  await sam.goBack();
  // The button can only be tapped if the call has survived all three steps back. Jonas then sees
  // sam leave now, not earlier.
  await call.getByRole('button', { name: 'Leave call' }).tap();
  await jonas.getByText('Sam left the call').waitFor();
});

async function writeWithPicture(page: Page) {
  // One zero byte is no readable image, but the name and the type are enough for the app to offer
  // a comment. The picture itself doesn't matter here, only the room that the form takes.
  const boat = { name: 'boat.png', mimeType: 'image/png', buffer: Buffer.of(0) };
  await page.locator('input[type="file"]').last().setInputFiles(boat);
  await page.getByRole('textbox', { name: 'Add a comment' }).tap();
  // Five times 48 characters make 240, which fill several lines on a narrow screen and make the
  // field grow.
  await page.keyboard.type('This is our boat, and we took it out on Sunday. '.repeat(5));
}

/**
 * Measured from the top of the screen and without scrolling, so a button pushed below the edge
 * gives more than the height of the viewport. Callers compare it with that height.
 */
const getSendButtonBottom = (page: Page): Promise<number> =>
  page
    .getByRole('button', { name: 'Send', exact: true })
    .evaluate(button => button.getBoundingClientRect().bottom);

test('the small window of a call does not cover the text field above the keyboard', async () => {
  const { defaultBrowserType: _, ...phone } = devices['Pixel 7'];
  const [sam, maya] = await Promise.all([app.visit(phone), app.visit()]);
  await Promise.all([signInToHome(sam, 'sam'), signInToHome(maya, 'maya')]);
  await maya.getByRole('button', { name: /^Sam/ }).first().click();
  await maya.getByRole('button', { name: 'Start voice call' }).click();
  await sam.getByRole('button', { name: 'Accept', exact: true }).tap();
  const call = sam.getByRole('region', { name: 'Call with Maya' });
  await call.getByRole('button', { name: 'Leave call' }).waitFor();

  // The open keyboard takes 220 of the 560 pixels.
  const showKeyboard = (isOpen: boolean) => sam.setViewportSize({ width: 360, height: isOpen ? 340 : 560 });
  const search = sam.getByRole('searchbox', { name: 'Find a conversation' });
  await showKeyboard(false);
  await search.tap();
  await showKeyboard(true);
  // A trial does all the checks before a tap, including that nothing covers the element, but
  // doesn't tap. If the window of the call lies over the field, it times out.
  await search.tap({ trial: true });

  await showKeyboard(false);
  await goToPorch(sam);
  const field = sam.getByRole('textbox', { name: /^Message #/ });
  // Move the window to the lower edge. Above an open keyboard, it would cover the text field there.
  await call.getByRole('button', { name: 'Move Call with Maya' }).focus();
  for (let step = 0; step < 8; step += 1) await sam.keyboard.press('Shift+ArrowDown');
  for (let step = 0; step < 2; step += 1) await sam.keyboard.press('Shift+ArrowLeft');
  // Remembered after the window has been moved and before the keyboard opens, so that it can be
  // compared with the position afterwards.
  const left = (await call.boundingBox())?.x;
  await field.focus();
  await showKeyboard(true);
  await sam.keyboard.type('Maya says hello');
  await field.tap({ trial: true });
  // The window moves up and stays on the same side.
  expect((await call.boundingBox())?.x).toBe(left);
  // The window doesn't cover a text field of several lines either.
  await sam.setViewportSize({ width: 360, height: 480 });
  // Adds 174 characters to the 15 already there, so the field has to grow towards the window.
  await sam.keyboard.type(' and asks who brings the soup'.repeat(6));
  await field.tap({ trial: true, timeout: 5_000 });
  await showKeyboard(true);

  await call.getByRole('button', { name: 'Open direct message' }).tap();
  await call.getByRole('toolbar', { name: 'Call controls' }).waitFor();
  await writeWithPicture(sam);
  // 340 is the height that remains above the open keyboard.
  expect(await getSendButtonBottom(sam)).toBeLessThan(340);
  // The call doesn't cover the chat's Back button either.
  await sam.getByRole('button', { name: /^Back/ }).tap({ trial: true, timeout: 5_000 });
});

test('a picture with a long comment can be sent above the keyboard of a small phone', async () => {
  const { defaultBrowserType: _, ...phone } = devices['Pixel 7'];
  // The screen is this low from the start, so the form has to fit without any resizing.
  const sam = await app.openPorchAs('sam', { ...phone, viewport: { width: 360, height: 330 } });
  await writeWithPicture(sam);
  expect(await getSendButtonBottom(sam)).toBeLessThan(330);
  // The long comment must not push the header away or cover it.
  await sam.getByRole('button', { name: 'Open channels' }).tap({ trial: true });
});
