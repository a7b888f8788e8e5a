/*
 * Checks that a reader keeps their place, selection, draft and unread marks while messages arrive,
 * disappear or are jumped to. The reader uses a browser page, while a second person often acts
 * through a direct connection to the server, which sends dozens of messages without a page.
 * Cutting the cable of a page creates a gap that it has to catch up on after reconnecting. The
 * tests share one app, so they use distinct texts, and those that count unread messages create a
 * channel of their own. Direct connections are stopped at the end of the test that opened them.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { signIn } from '../localserver/testPerson.ts';
import { choose, message, sendMessage, signInToPorch, startApp } from './app.ts';
import { addCable } from './cable.ts';

const app = startApp();

test('a deleted message disappears for everyone, even from an open thread and after being offline', async () => {
  const sam = await app.visit();
  // The cable is added before signing in, so that it is in place when the page makes its
  // connections.
  const cable = await addCable(sam);
  const [maya] = await Promise.all([app.openPorchAs('maya'), signInToPorch(sam, 'sam')]);
  await sendMessage(sam, 'The gift is ||a telescope||');
  await choose(maya, 'The gift is', 'Open thread');
  const thread = maya.getByRole('dialog', { name: /Thread/ });
  // Reveal the spoiler, so that its text is really on Maya's page and its later absence means
  // something.
  await thread.getByRole('button', { name: 'Spoiler — click to reveal' }).click();
  await thread.getByText('a telescope').waitFor();
  await maya.getByPlaceholder('Reply as Maya…').fill('She can read this!');
  await maya.keyboard.press('Enter');
  await message(sam, 'She can read this!').waitFor();

  await cable.unplug();
  // Wait until the page has noticed the loss, so that the deletion below is truly made offline and
  // has to be kept until the cable is back.
  await sam.getByText('Reconnecting to Quorvel…').waitFor();
  const gift = sam.getByRole('article').filter({ hasText: 'The gift is' }).first();
  await gift.hover();
  await sam.getByRole('button', { name: 'More', exact: true }).click();
  await sam.getByRole('menuitem', { name: 'Delete' }).click();
  cable.plugIn();
  await thread.getByText('Original message was deleted').waitFor();
  // The text must vanish from the whole page, not just from the thread, whereas the reply below it
  // stays.
  await expect.poll(() => maya.getByText('a telescope').count()).toBe(0);
  await thread.getByText('She can read this!').waitFor();
});

/**
 * Expects a single match: with two results, or with 'Jump to Present' also on the page, Playwright
 * would refuse the click.
 */
const jump = (page: Page) => page.getByRole('button', { name: 'Jump' }).click();

/** Signs in as Theo, who can send many messages quickly to the-sofa. */
async function signInTheo() {
  // Looks up the ids by name, because the hub takes the id of a channel. The tests that call this
  // stop theo.hub themselves when they are done.
  const theo = await signIn(app.server, 'theo');
  const { body: servers } = await theo.request('GET', '/api/servers');
  const porch = servers.find(({ name }: { name: string }) => name === 'The Back Porch').id;
  const { body: channels } = await theo.request('GET', `/api/servers/${porch}/channels`);
  const sofa = channels.find(({ name }: { name: string }) => name === 'the-sofa').id;
  const send = (text: string, replyTo: number | null = null) =>
    theo.hub.invoke('SendMessage', sofa, text, null, replyTo);
  return { theo, send };
}

test('a message that is being edited stays visible, however many messages arrive', async () => {
  const { theo, send } = await signInTheo();
  const sam = await app.visit();
  const cable = await addCable(sam);
  await signInToPorch(sam, 'sam');
  await sendMessage(sam, 'Bring soup');
  await message(sam, 'Bring soup').waitFor();
  await choose(sam, 'Bring soup', 'Edit');
  const edit = sam.getByLabel('Edit message');
  await edit.fill('Bring soup and bread');
  // A field without a box, for example because it was removed, gives -1 and counts as out of view.
  const isInView = async () => ((await edit.boundingBox())?.y ?? -1) > 0;

  await cable.unplug();
  // Each message is awaited before the next is sent, which keeps them in order. These 80 reach the
  // page as a gap to fill, and the 20 further down arrive live.
  for (let number = 1; number <= 80; number += 1) await send(`Away ${number}`);
  cable.plugIn();
  await message(sam, 'Away 80').waitFor();
  for (let number = 1; number <= 20; number += 1) await send(`Back ${number}`);
  await message(sam, 'Back 20').waitFor();
  expect([await isInView(), await edit.inputValue()]).toEqual([true, 'Bring soup and bread']);
  // Saving ends the edit, so nothing holds the list in place any more and it must go to the newest
  // message.
  await edit.press('Enter');
  await expect
    .poll(async () => (await message(sam, 'Back 20').boundingBox())?.y ?? Number.POSITIVE_INFINITY)
    .toBeLessThan(900);
  await theo.hub.stop();
});

test('messages that arrive while the mouse button is down disturb neither a selection nor a click', async () => {
  const { theo, send } = await signInTheo();
  const sam = await app.openPorchAs('sam');
  await sendMessage(sam, 'Soup at eight');
  await message(sam, 'Soup at eight').waitFor();
  const text = await message(sam, 'Soup at eight').getByText('Soup at eight').boundingBox();
  // Ten pixels below the top of the text is inside its line, so the drag starts right before the
  // first letter.
  const { x, y } = { x: text?.x ?? 0, y: (text?.y ?? 0) + 10 };
  await sam.mouse.move(x, y);
  await sam.mouse.down();
  await sam.mouse.move(x + 60, y);
  for (const more of ['Who cooks?', 'Not me']) await send(more);
  await message(sam, 'Not me').waitFor();
  // The drag goes on past the end of the short text. Had the list scrolled meanwhile, the mouse
  // would now be over another row and the selection would differ.
  await sam.mouse.move(x + 300, y);
  expect(await sam.evaluate(() => `${getSelection()}`)).toBe('Soup at eight');
  await sam.mouse.up();
  // Once the button is up, the list may scroll to the new messages. A message without a box counts
  // as 900 and keeps the poll waiting.
  await expect.poll(async () => (await message(sam, 'Not me').boundingBox())?.y ?? 900).toBeLessThan(800);

  // Open the channel with an unread message, so that there is a line above the first new one.
  await sam.getByRole('button', { name: /^Friends & Direct Messages/ }).click();
  // Wait until the channel is closed, or the next message could be read on arrival and leave no
  // mark.
  await sam.getByRole('log', { name: 'Messages in #the-sofa' }).waitFor({ state: 'detached' });
  const porch = sam.getByRole('button', { name: /^The Back Porch/ });
  const unread = () => porch.getAttribute('aria-label');
  const before = await unread();
  await send('You do');
  // The label of the server changes when the unread message is known. Opening the channel before
  // that could leave out the 'NEW' line.
  await expect.poll(unread).not.toBe(before);
  await porch.click();
  await sam.getByText('NEW', { exact: true }).waitFor();
  await message(sam, 'You do').hover();
  await sam.getByRole('button', { name: 'React 👍' }).hover();
  await sam.mouse.down();
  for (const more of ['Soon', 'Sooner']) await send(more);
  await message(sam, 'Sooner').waitFor();
  // A browser sends a click to a button if the mouse goes down and up on it. If the rows had moved
  // in between, the reaction would be lost.
  await sam.mouse.up();
  await message(sam, 'You do').getByRole('button', { name: /^👍/ }).waitFor();
  await theo.hub.stop();
});

test('a click on a quote scrolls smoothly to the quoted message', async () => {
  const { theo, send } = await signInTheo();
  // The quoted message is number 30 of 50, so 20 others separate it from the end and the click has
  // a distance to scroll.
  for (let number = 1; number <= 50; number += 1)
    await send(number === 30 ? 'Where is the ladle?' : `Drawer ${number}`);
  const sam = await app.openPorchAs('sam');
  // The id of the quoted message is read from the page, where its element carries it as an
  // attribute.
  await send('In the pot', Number(await message(sam, 'Where is the ladle?').getAttribute('data-mid')));
  await message(sam, 'In the pot').waitFor();
  await sam.emulateMedia({ reducedMotion: 'no-preference' });
  // The set lives in the page and the handle refers to it, so the listener can go on filling it
  // while the test reads its size.
  const passed = await sam.getByRole('log').evaluateHandle(list => {
    const tops = new Set<number>();
    list.addEventListener('scroll', () => tops.add(list.scrollTop));
    return tops;
  });
  await message(sam, 'In the pot').getByText('Where is the ladle?').click();
  // An immediate jump would give a single position. More than two different ones show that the
  // list passed through places in between.
  await expect.poll(() => passed.evaluate(tops => tops.size)).toBeGreaterThan(2);
  await theo.hub.stop();
});

test('jumps to a search result, however old it is', async () => {
  const { theo, send } = await signInTheo();
  const maya = await app.visit();
  await send('Where it all began');
  // These are sent before Maya signs in, so the first message lies 1,100 lines above the end where
  // she starts.
  for (let number = 1; number <= 1_100; number += 1) await send(`Line ${number}`);
  await signInToPorch(maya, 'maya');
  await message(maya, 'Line 1100').waitFor();

  await maya.getByRole('button', { name: 'Search messages' }).click();
  const search = maya.getByPlaceholder('Search messages…');
  await search.fill('where it all began');
  await search.press('Enter');
  await jump(maya);
  await expect
    .poll(async () => (await message(maya, 'Where it all began').boundingBox())?.y ?? -1, { timeout: 30_000 })
    .toBeGreaterThan(0);
  await theo.hub.stop();
});

test('marks a channel as read when its end is visible, even after a jump or when the last messages are deleted', async () => {
  // The phone is a second session of Maya, which creates the channel without opening it in her
  // browser.
  const [theo, phone] = await Promise.all([signIn(app.server, 'theo'), signIn(app.server, 'maya')]);
  const { body: servers } = await theo.request('GET', '/api/servers');
  const porch = servers.find(({ name }: { name: string }) => name === 'The Back Porch').id;
  const nook = { name: 'nook', type: 'Text', categoryId: null };
  const { id } = (await phone.request('POST', `/api/servers/${porch}/channels`, nook)).body;
  const send = (text: string, replyTo: number | null = null) =>
    theo.hub.invoke('SendMessage', id, text, null, replyTo);
  const getMessages = async () => (await theo.request('GET', `/api/channels/${id}/messages`)).body;
  await send('Who brings soup?');
  // There is just one message so far, so the first entry is the question being answered.
  await send('Me', (await getMessages())[0].id);
  for (let number = 1; number <= 10; number += 1) await send(`Guest ${number}`);

  const maya = await app.openPorchAs('maya');
  const row = maya.getByRole('button', { name: /^nook/ });
  await row.click();
  const toPresent = maya.getByRole('button', { name: 'Jump to Present' });
  // The quoted message is near enough that the end of the channel stays visible. So the next
  // message must count as read although she has jumped.
  await message(maya, 'Me').getByText('Who brings soup?').click();
  await send('After the jump');
  await message(maya, 'After the jump').waitFor();
  expect([await toPresent.count(), await row.innerText()]).toEqual([0, 'nook']);

  for (let number = 11; number <= 40; number += 1) await send(`Guest ${number}`);
  await message(maya, 'Guest 40').hover();
  // Scrolls up by 150 pixels, which moves the end out of view. The wheel acts where the mouse is,
  // hence the hover before it.
  await maya.mouse.wheel(0, -150);
  await toPresent.waitFor();
  // Removes guests 33 to 40. The list gets shorter, so its end comes into view without any
  // scrolling by Maya.
  for (const guest of (await getMessages()).slice(-8)) await theo.hub.invoke('DeleteMessage', id, guest.id);
  await toPresent.waitFor({ state: 'detached' });
  await send('After the party');
  await message(maya, 'After the party').waitFor();
  expect(await row.innerText()).toBe('nook');
  await theo.hub.stop();
  await phone.hub.stop();
});

test('a channel that opens at an older message stays unread until its end is visible', async () => {
  const [theo, phone] = await Promise.all([signIn(app.server, 'theo'), signIn(app.server, 'maya')]);
  const { body: servers } = await theo.request('GET', '/api/servers');
  const porch = servers.find(({ name }: { name: string }) => name === 'The Back Porch').id;
  const attic = { name: 'attic', type: 'Text', categoryId: null };
  const { id } = (await phone.request('POST', `/api/servers/${porch}/channels`, attic)).body;
  const send = (text: string) => theo.hub.invoke('SendMessage', id, text, null, null);
  // Asks the server for the count, since the row shows just what the page believes. A channel that
  // is not listed has nothing unread.
  const onServer = async () => (await phone.request('GET', '/api/me/unread')).body.channels[id] ?? 0;
  await send('The zither is up there');
  for (let number = 1; number <= 40; number += 1) await send(`Box ${number}`);

  const maya = await app.openPorchAs('maya');
  const row = maya.getByRole('button', { name: /^attic/ });
  const sofa = maya.getByRole('button', { name: /^the-sofa/ });
  const toPresent = maya.getByRole('button', { name: 'Jump to Present' });
  await row.click();
  // Reading everything first sets the count to 0, so that the 40 messages sent next are exactly
  // the unread ones.
  await expect.poll(onServer).toBe(0);
  await sofa.click();

  // Open the channel at its first unread message, with more below than fit on the screen.
  for (let number = 41; number <= 80; number += 1) await send(`Box ${number}`);
  await row.click();
  await toPresent.waitFor();
  await sofa.click();
  await maya.getByRole('log', { name: /the-sofa/ }).waitFor();
  // Boxes 41 to 80 are still unread after the visit: the server says 40, and the row shortens that
  // to '9+'.
  expect([await row.innerText(), await onServer()]).toEqual([expect.stringContaining('9+'), 40]);
  await row.click();
  await toPresent.click();
  await expect.poll(onServer).toBe(0);
  expect(await row.innerText()).toBe('attic');
  // Leave the channel first, so that the next message stays unread and the count becomes 1.
  await sofa.click();

  // Open the channel at an old message, from the search.
  await send('The roof leaks');
  await maya.getByRole('button', { name: 'Search messages' }).click();
  const search = maya.getByPlaceholder('Search messages…');
  await search.fill('zither');
  await search.press('Enter');
  await jump(maya);
  await toPresent.waitFor();
  expect([await row.innerText(), await onServer()]).toEqual([expect.stringContaining('1'), 1]);
  await theo.hub.stop();
  await phone.hub.stop();
});

test('a jump to a deal that is hidden by the chosen category shows the deal', async () => {
  const maya = await app.visit();
  // Adds a deal to the first message of each list that the server returns. This must be set up
  // before signing in, when the page may start loading messages.
  await maya.route(/\/messages$/, async route => {
    const [first, ...others] = await (await route.fetch()).json();
    const embed = { category: 'loot', title: 'A free hat' };
    await route.fulfill({ json: [{ ...first, embed }, ...others] });
  });
  await signInToPorch(maya, 'maya');
  await maya.getByRole('button', { name: 'bot-corner' }).click();
  await choose(maya, 'A free hat', 'Pin message');
  await maya.getByRole('tab', { name: /Games/ }).click();
  // Make sure that the category really hides the deal, or the jump would prove nothing.
  await expect.poll(() => maya.getByText('A free hat').count()).toBe(0);
  await maya.getByRole('button', { name: 'Pinned messages' }).click();
  await jump(maya);
  await maya.getByText('A free hat').waitFor();
});
