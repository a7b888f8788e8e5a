import { devices, type Locator, type Page } from 'playwright-core';
import { expect, test } from 'vitest';
import type { ServerMember } from '#contract/places/servers.ts';
import { signIn } from '../localserver/testPerson.ts';
import {
  choose,
  clickOldPosition,
  goToPorch,
  isClickReceived,
  message,
  pause,
  sendMessage,
  signInToHome,
  signInToPorch,
  startApp,
} from './app.ts';
import { getLiveDevices, joinFireplace, watchDevices } from './devices.ts';

const app = startApp({ devices: true });

type SecondPress = {
  /** Time since the first press, in milliseconds. */
  readonly after?: number;
  readonly byFinger?: boolean;
};

/**
 * Presses twice in the same position. The second press waits for `next`, but the page sees exactly `after` milliseconds
 * between them, however slow the machine is.
 */
async function pressTwice(
  control: Locator,
  next: () => Promise<unknown>,
  { after = 150, byFinger }: SecondPress = {},
) {
  await control.hover();
  const { x = 0, y = 0, width = 0, height = 0 } = (await control.boundingBox()) ?? {};
  const at = { x: x + width / 2, y: y + height / 2 };
  const browser = await control.page().context().newCDPSession(control.page());
  const startedAt = Date.now() / 1_000;
  const press = async (clickCount: number, timestamp: number) => {
    const mouse = { ...at, button: 'left', clickCount, timestamp } as const;
    if (byFinger) {
      await browser.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: [at], timestamp });
      await browser.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [], timestamp });
    } else {
      await browser.send('Input.dispatchMouseEvent', { ...mouse, type: 'mousePressed' });
      await browser.send('Input.dispatchMouseEvent', { ...mouse, type: 'mouseReleased' });
    }
  };
  await press(1, startedAt);
  await next();
  await press(2, startedAt + after / 1_000);
  await browser.detach();
}

/** Holds a repeating key for about half a second. */
async function holdKey(page: Page, key: string) {
  for (let time = 0; time < 16; time += 1) await page.keyboard.down(key);
  await page.keyboard.up(key);
}

const button = (place: Page | Locator, name: string) => place.getByRole('button', { name, exact: true });

test('rows and buttons can be clicked right up to their edges', async () => {
  const sam = await app.visit();
  await signInToHome(sam, 'sam');
  const rows = sam.getByRole('list', { name: 'Direct messages' }).getByRole('listitem');
  for (const name of ['Kofi', 'Priya']) {
    const row = rows.filter({ hasText: name });
    await row.waitFor();
    await pause(sam);
    // Click above the name.
    await row.click({ position: { x: 150, y: 4 }, delay: 60 });
    await row.locator('[aria-current="true"]').waitFor();
  }
  const porch = sam.getByRole('button', { name: /^The Back Porch/ });
  await porch.click({ position: { x: 22, y: 0 }, delay: 60 });
  await sam.getByRole('log', { name: 'Messages in #the-sofa' }).waitFor();
});

test('a double click never confirms a question that it has just opened', async () => {
  const person = await signIn(app.server, 'maya');
  const servers: { id: string; name: string }[] = (await person.request('GET', '/api/servers')).body;
  const porch = servers.find(({ name }) => name === 'The Back Porch');
  const plan = {
    name: 'Soup at the lake',
    locationType: 'External',
    externalLocation: 'The lake',
    startTime: new Date(Date.now() + 60_000).toISOString(),
    frequency: 'DoesNotRepeat',
  };
  const event = (await person.request('POST', `/api/servers/${porch?.id}/events`, plan)).body;
  await person.request('POST', `/api/events/${event.id}/start`);

  const maya = await app.openPorchAs('maya');
  await pressTwice(button(maya, 'User Settings'), () => button(maya, 'Log out').waitFor());
  await maya.keyboard.press('Escape');

  const cancel = button(maya, 'Cancel');
  const pressForQuestion = async (name: string, after?: number) => {
    await pressTwice(button(maya, name), () => cancel.waitFor(), { after });
    await cancel.click();
    await button(maya, name).waitFor();
  };
  await button(maya, 'Server settings').click();
  const pages = maya.getByRole('navigation', { name: 'Server settings' });
  await button(pages, 'Moderation').click();
  await pressForQuestion('Ban Noor', 130);
  await pressForQuestion('Ban Noor', 340);
  await button(pages, 'Members').click();
  await pressForQuestion('Remove Noor');
  await button(pages, 'Roles').click();
  await maya.getByRole('button', { name: /^Porch keepers/ }).click();
  await maya.getByRole('tab', { name: 'Manage Members' }).click();
  await pressTwice(button(maya, 'Add: Noor'), () => button(maya, 'Assigned: Noor').waitFor());
  const members: ServerMember[] = (await person.request('GET', `/api/servers/${porch?.id}/members`)).body;
  expect(members.find(({ userName }) => userName === 'noor')?.roles?.map(({ name }) => name)).toContain(
    'Porch keepers',
  );
  await button(pages, 'Channels & Categories').click();
  await pressTwice(button(maya, 'Delete channel').first(), () => cancel.waitFor());
  // Use the keyboard: the button is where the second click was, and the page would ignore a third one right after it.
  await cancel.press('Enter');
  await maya.keyboard.press('Escape');
  await maya.getByTitle('Events').click();
  await maya
    .getByRole('dialog')
    .getByRole('button', { name: /Soup at the lake/ })
    .click();
  await pressForQuestion('End Event');
  await maya.keyboard.press('Escape');
  await maya.keyboard.press('Escape');

  await maya.getByRole('textbox', { name: /^Message #/ }).fill('Kettle on');
  await button(maya, 'Send later').click();
  await maya.getByRole('button', { name: /^Tomorrow at 9 AM/ }).click();
  const edit = button(maya, 'Edit scheduled message: Kettle on');
  await edit.click();
  await pressTwice(button(maya, 'Cancel editing'), () => edit.waitFor());
  await edit.click();

  await joinFireplace(maya);
  const voice = maya.getByRole('toolbar', { name: 'Voice controls' });
  await button(voice, 'Soundboard').click();
  await pressForQuestion('Delete Drum roll');
  await maya.keyboard.press('Escape');

  // A double click on a toggle button switches it on and off again.
  for (const [place, first, second] of [
    [voice, 'Mute', 'Unmute'],
    [maya.getByRole('complementary', { name: 'Channels' }), 'Mute channel', 'Unmute channel'],
  ] as const) {
    await pressTwice(button(place, first).first(), () => button(place, second).waitFor());
    await button(place, second).waitFor({ state: 'detached' });
  }
});

/** Sends three messages and points at the second one after all have arrived. */
async function pointAtMiddleMessage(sam: Page, texts: readonly [string, string, string]) {
  for (const text of texts) {
    await sendMessage(sam, text);
    await message(sam, text).waitFor();
  }
  await message(sam, texts[1]).hover();
}

test('a click never adds a reaction to a message that has just moved under the mouse', async () => {
  const sam = await app.openPorchAs('sam');
  await pointAtMiddleMessage(sam, ['Soup?', 'Soup.', 'Bread!']);
  const like = button(sam, 'React 👍');
  await like.hover();
  const { x, y } = (await like.boundingBox()) ?? { x: 0, y: 0 };
  await sam.keyboard.type('And butter');
  await sam.keyboard.press('Enter');
  await message(sam, 'And butter').waitFor();
  const now = Date.now() / 1_000;
  const at = { x: x + 9, y: y + 26 };
  // The page sees the mouse move right after the message arrives, however slow the machine is.
  const browser = await sam.context().newCDPSession(sam);
  await browser.send('Input.dispatchMouseEvent', { ...at, type: 'mouseMoved', timestamp: now });
  await browser.detach();
  await message(sam, 'Bread!').getByRole('button', { name: 'React 👍' }).waitFor();
  expect(await isClickReceived(sam, at, now)).toBe(false);
  // Wait, because this click would count as the second one of a double click.
  await sam.waitForTimeout(600);
  await sam.mouse.move(at.x, at.y);
  await sam.mouse.down();
  await sam.mouse.up();
  await message(sam, 'Bread!').getByRole('button', { name: /^👍/ }).waitFor();
});

test('does not ignore deliberate clicks in quick succession', async () => {
  const maya = await app.visit();
  await maya.addInitScript(() => {
    const stop = Event.prototype.stopImmediatePropagation;
    // Ignored clicks are the only ones stopped like this.
    Event.prototype.stopImmediatePropagation = function (this: Event) {
      if (this.type === 'click') console.error('Ignored:', this.target);
      stop.call(this);
    };
  });
  const ignored: string[] = [];
  maya.on('console', line => line.text().startsWith('Ignored:') && ignored.push(line.text()));
  await maya.reload();
  await signInToPorch(maya, 'maya');
  const press = (control: Locator) => control.click({ delay: 60 });

  const theo = await signIn(app.server, 'theo');
  const [porch] = (await theo.request('GET', '/api/servers')).body;
  const [sofa] = (await theo.request('GET', `/api/servers/${porch.id}/channels`)).body;
  const write = async (text: string) => {
    await theo.hub.invoke('SendMessage', sofa.id, text, null, null);
    await message(maya, text).waitFor();
  };
  for (const text of ['Tea?', 'Milk?', 'Sugar?', 'Honey?']) await write(text);
  await message(maya, 'Honey?').hover();
  const row = await message(maya, 'Honey?').boundingBox();
  const like = await button(maya, 'React 👍').boundingBox();
  await maya.mouse.move(0, 0);
  await write('Or lemon?');
  // Wait until Maya has had time to see where the rows are.
  await maya.waitForTimeout(500);
  for (const text of ['Honey?', 'Sugar?', 'Milk?', 'Tea?']) {
    // Move straight up from one message's buttons to the next, which appear right under the mouse.
    await message(maya, text).hover({ position: { x: (like?.x ?? 0) - (row?.x ?? 0) + 9, y: 4 } });
    await button(message(maya, text), 'React 👍').click();
    await message(maya, text).getByRole('button', { name: /^👍/ }).waitFor();
    // Wait, because the new reaction has moved the rows.
    await pause(maya);
  }
  await choose(maya, 'Tea?', 'Pin');

  await press(button(maya, 'User Settings'));
  await press(button(maya, 'Notifications'));
  const switches = maya.getByRole('dialog').getByRole('switch');
  for (const place of [0, 1, 2, 2, 1, 0]) await press(switches.nth(place));
  await maya.keyboard.press('Escape');
  for (const name of ['Mute', 'Unmute', 'Mute', 'Unmute']) await press(button(maya, name).first());
  for (const name of ['Threads', 'Pinned messages', 'Search messages']) await press(button(maya, name));
  expect(ignored).toEqual([]);
});

test('the buttons of a message stay visible while the mouse moves towards them', async () => {
  const sam = await app.openPorchAs('sam');
  await pointAtMiddleMessage(sam, ['Rice?', 'Rice.', 'Beans!']);
  const row = await message(sam, 'Rice.').boundingBox();
  const like = await button(sam, 'React 👍').boundingBox();
  // The mouse passes over the previous message, which the buttons cover.
  await sam.mouse.move((like?.x ?? 0) + 9, (row?.y ?? 0) - 6, { steps: 20 });
  await pause(sam);
  await sam.mouse.down();
  await sam.mouse.up();
  await message(sam, 'Rice.').getByRole('button', { name: /^👍/ }).waitFor();
});

test('the buttons of a message never cover a link', async () => {
  const sam = await app.openPorchAs('sam', { viewport: { width: 800, height: 800 } });
  const texts = [1, 2, 3].map(number => `https://a.example/${'soup-'.repeat(15)}${number}`);
  for (const text of texts) await sendMessage(sam, text);
  const [, second = '', third = ''] = texts;
  await message(sam, third).hover();
  const opening = sam.waitForEvent('popup');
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

test('a double tap on "Next" goes only one step forward', async () => {
  const { defaultBrowserType: _, ...phone } = devices['Pixel 7'];
  const maya = await app.openPorchAs('maya', phone);
  await button(maya, 'Open channels').tap();
  await maya.getByTitle('Events').tap();
  await button(maya, 'Create Event').tap();
  await maya.getByRole('radio', { name: 'Somewhere Else' }).tap();
  await maya.getByRole('textbox', { name: 'location' }).fill('The attic');
  await button(maya, 'Next').tap();
  await maya.getByLabel('Topic').fill('Counting stars');
  const preview = maya.getByText("Here's a preview of your event.");
  await pressTwice(button(maya, 'Next'), () => preview.waitFor(), { byFinger: true });
  await button(maya, 'Back').tap();
  await maya.getByLabel('Topic').waitFor();
});

test('a click does nothing on a row that has just moved under the mouse', async () => {
  const sam = await app.visit();
  await signInToHome(sam, 'sam');
  const { request } = await signIn(app.server, 'sam');
  const conversations: { id: string; user: { userName: string; displayName: string } }[] = (
    await request('GET', '/api/dms')
  ).body;
  const [first, second, last] = [conversations[0], conversations[1], conversations.at(-1)];
  const maya = await signIn(app.server, 'maya');
  const named = async (path: string, name: string) =>
    (await request('GET', path)).body.find((item: { name: string }) => item.name === name).id;
  const porch = await named('/api/servers', 'The Back Porch');
  const sofa = await named(`/api/servers/${porch}/channels`, 'the-sofa');
  const fireplace = await named(`/api/servers/${porch}/channels`, 'Fireplace');

  const friends = async () => {
    await sam.getByRole('button', { name: /^Friends,/ }).press('Enter');
    await sam.getByRole('radio', { name: /^All/ }).click();
  };
  const server = () => sam.getByRole('button', { name: /^The Back Porch/ }).press('Enter');
  const direct = sam.getByRole('list', { name: 'Direct messages' });
  const recent = sam.getByRole('region', { name: 'Recent messages' });
  const people = sam.getByRole('tabpanel', { name: 'People' });
  const channels = sam.getByRole('complementary', { name: 'Channels' });
  const rowIn = (list: Locator, text = '') => list.getByRole('listitem').filter({ hasText: text });
  const tools = sam.getByLabel('Chat tools').first();
  const found = tools.getByRole('article').filter({ hasText: 'Now the rice' });
  const deleteNewest = async () => {
    const { body } = await request('GET', `/api/channels/${sofa}/messages`);
    await maya.hub.invoke('DeleteMessage', sofa, body.at(-1).id);
  };
  const table = `/api/channels/${await named(`/api/servers/${porch}/channels`, 'film-shelf')}/table/`;
  const moves: readonly [what: string, row: Locator, by: () => Promise<unknown>, open?: typeof friends][] = [
    [
      'a conversation, moved by a message in another',
      rowIn(direct, first?.user.displayName),
      async () => {
        const { hub } = await signIn(app.server, last?.user.userName ?? '');
        await hub.invoke('SendDirectMessage', last?.id ?? '', 'Are you up?', null, null);
      },
    ],
    [
      'a conversation at Home, moved by a message in another',
      rowIn(recent, first?.user.displayName),
      async () => {
        const { hub } = await signIn(app.server, second?.user.userName ?? '');
        await hub.invoke('SendDirectMessage', second?.id ?? '', 'Are you up?', null, null);
      },
      () => recent.scrollIntoViewIfNeeded(),
    ],
    [
      'a friend, moved by another who comes online',
      sam.getByRole('listitem').filter({ has: button(sam, 'Message Wren') }),
      () => signIn(app.server, 'otis'),
      friends,
    ],
    [
      'a member, moved by another who comes online',
      rowIn(people, 'Sam'),
      () => signIn(app.server, 'priya'),
      server,
    ],
    [
      'a pinned message, moved by a new pin',
      sam.getByLabel('Chat tools').getByRole('article').filter({ hasText: 'behind the radiator' }),
      async () => {
        const { body } = await request('GET', `/api/channels/${sofa}/messages`);
        await maya.hub.invoke('PinMessage', body[0].id, true);
      },
      () => button(sam, 'Pinned messages').click(),
    ],
    [
      'a saved message, moved when the author deletes another',
      found,
      deleteNewest,
      async () => {
        for (const what of ['leeks', 'rice', 'salt', 'pepper'])
          await maya.hub.invoke('SendMessage', sofa, `Now the ${what}`, null, null);
        const { body } = await request('GET', `/api/channels/${sofa}/messages`);
        for (const { id } of body.slice(-4)) await request('PUT', `/api/me/saved/${id}`);
        await tools.getByRole('tab', { name: 'Saved and reminders' }).click();
      },
    ],
    [
      'a search result, moved when the author deletes another',
      found,
      deleteNewest,
      async () => {
        await tools.getByRole('tab', { name: 'Search' }).click();
        await tools.getByLabel('Search text').fill('Now the');
        await sam.keyboard.press('Enter');
      },
    ],
    [
      'an entry of a table, moved when someone deletes another',
      sam.getByRole('row', { name: /^Bread/ }),
      async () => {
        const { rows } = (await request('GET', table)).body;
        await maya.request('DELETE', `${table}rows/${rows[0].id}?revision=${rows[0].revision}`);
      },
      async () => {
        await tools.press('Escape');
        await rowIn(channels, 'film-shelf').getByRole('button').first().click();
      },
    ],
    [
      'a voice channel, moved by a new text channel',
      rowIn(channels, 'Game table'),
      () => maya.request('POST', `/api/servers/${porch}/channels`, { name: 'pantry', type: 'Text' }),
    ],
    [
      'a person in a voice channel, moved when someone leaves',
      button(sam.getByRole('region', { name: 'Fireplace' }), 'Kofi'),
      () => maya.hub.invoke('LeaveVoice', fireplace),
      async () => {
        await joinFireplace(sam);
        const others = await Promise.all(['kofi', 'jonas', 'priya'].map(name => signIn(app.server, name)));
        for (const { hub } of [maya, ...others]) await hub.invoke('JoinVoice', fireplace);
      },
    ],
  ];
  for (const [what, row, by, open] of moves) {
    await open?.();
    await row.waitFor();
    // Moves during the first second after a list has opened don't block clicks. On a busy machine, that second starts a bit
    // later than the rows appear.
    await sam.waitForTimeout(1_500);
    expect([what, await clickOldPosition(row, by)]).toEqual([what, [false, true]]);
  }

  // Making the window shorter moves the people, too. Wait until the page accepts clicks on them again.
  await sam.setViewportSize({ width: 1440, height: 600 });
  await sam.waitForTimeout(1_000);
  const stage = sam.getByRole('region', { name: 'Fireplace' });
  const kofi = await button(stage, 'Kofi').boundingBox();
  const now = Date.now() / 1_000;
  await button(stage, 'Mute').click();
  await button(stage, 'Unmute').waitFor();
  await sam.waitForTimeout(100);
  expect(await isClickReceived(sam, { x: (kofi?.x ?? 0) + 5, y: (kofi?.y ?? 0) + 5 }, now)).toBe(true);
});

test('holding a key down presses a button only once', async () => {
  const maya = await app.visit();
  const sent: string[] = [];
  maya.on('websocket', socket => socket.on('framesent', ({ payload }) => sent.push(`${payload}`)));
  await signInToHome(maya, 'maya');
  await button(maya, 'Friends').click();
  await button(maya, 'More for Otis').focus();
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
  await maya.getByRole('dialog').getByRole('listitem').filter({ hasText: 'attic' }).waitFor();
  await maya.keyboard.press('Escape');

  // Wait, because the new channel has moved the voice channels down.
  await pause(maya);
  await joinFireplace(maya);
  const voice = maya.getByRole('toolbar', { name: 'Voice controls' });
  await button(voice, 'Mute').focus();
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
  const type = (text: string) => sam.keyboard.type(text, { delay: 60 });

  await field.click();
  await type('Leek soup');
  // By the second click, the button is disabled.
  await button(sam, 'Send').dblclick();
  const soup = message(sam, 'Leek soup').getByText('Leek soup');
  await soup.hover();
  await button(sam, 'More').click();
  await sam.getByRole('menuitem', { name: 'Copy text' }).click();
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

test('typing continues after a click on a switch, or when the edited message is deleted', async () => {
  const maya = await app.openPorchAs('maya');
  await joinFireplace(maya);
  await maya.getByRole('button', { name: /^the-sofa/ }).click();
  const field = maya.getByLabel('Message #the-sofa');
  await field.click();
  await maya.keyboard.type('Soup');
  const sidebar = maya.getByRole('complementary', { name: 'Channels' });
  await button(sidebar, 'Mute').click();
  await maya.keyboard.type(' is ready');
  expect(await field.inputValue()).toBe('Soup is ready');
  await button(sidebar, 'Unmute').waitFor();

  await button(maya, 'Create a poll').click();
  const question = maya.getByRole('textbox', { name: 'Question' });
  await question.click();
  await maya.keyboard.type('Soup');
  await maya.getByText('Allow anyone to add options').click();
  await maya.keyboard.type(' or stew');
  expect(await question.inputValue()).toBe('Soup or stew');
  expect(await maya.getByRole('checkbox', { name: 'Allow anyone to add options' }).isChecked()).toBe(true);
  await maya.keyboard.press('Escape');

  await field.click();
  await maya.keyboard.press('Enter');
  const id = Number(await message(maya, 'Soup is ready').getAttribute('data-mid'));
  await choose(maya, 'Soup is ready', 'Edit');
  await maya.getByLabel('Edit message').waitFor();
  await maya.keyboard.type(' and');
  await (await signIn(app.server, 'maya')).hub.invoke('DeleteMessage', '', id);
  await maya.getByText('The message you were editing was deleted.').waitFor();
  await maya.keyboard.type(' hot');
  expect(await field.inputValue()).toBe('Soup is ready and hot');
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
  await sam.keyboard.press('Enter');
  await pause(sam);
  expect(invites).toEqual([]);
  await sam.keyboard.press('Escape');
  await sam.keyboard.type(' is ready');
  expect(await field.inputValue()).toBe('Soup is ready');
});
