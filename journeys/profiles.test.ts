/*
 * Follows what Sam and Theo see of each other on profile cards, from hovering and messages to
 * notes, blocking and friendship. Their two pages are opened once and shared, so the tests depend
 * on their order and on how each one leaves the pages: cards get closed, and Theo returns to the
 * porch. A change made on one page, or directly at the server, is awaited on the other person's
 * page. The phone test is the exception and opens a page of its own.
 */
import type { Page } from 'playwright-core';
import { beforeAll, expect, test } from 'vitest';
import { signIn as signInElsewhere } from '../localserver/testPerson.ts';
import { goToPorch, message, startApp } from './app.ts';

const app = startApp();
let sam: Page;
let theo: Page;
beforeAll(async () => {
  [sam, theo] = await Promise.all([app.openPorchAs('sam'), app.openPorchAs('theo')]);
});

/**
 * Limited to the people list, because the names above messages are buttons too.
 */
const member = (page: Page, name: string) =>
  page.getByRole('tabpanel', { name: 'People' }).getByRole('button', { name });
const hoverCard = (page: Page) => page.getByRole('tooltip');

/**
 * Returns a locator without waiting for the card. The caller's first action on it does the
 * waiting.
 */
async function openCard(page: Page, name: string) {
  await member(page, name).click();
  return page.getByRole('dialog', { name });
}

async function choose(page: Page, name: string, action: string) {
  await member(page, name).click({ button: 'right' });
  await page.getByRole('menuitem', { name: action }).click();
}

test('shows a profile card when the mouse rests on a person, but not when it only passes over them', async () => {
  // The mouse leaves Kofi at once, so his card must not appear beside Noor's; the count of 1
  // checks that.
  await member(sam, 'Kofi').hover();
  await member(sam, 'Noor').hover();
  await hoverCard(sam).getByText('@noor').waitFor();
  expect(await hoverCard(sam).count()).toBe(1);
  await sam.getByRole('textbox', { name: 'Message #the-sofa' }).hover();
  await hoverCard(sam).waitFor({ state: 'detached' });

  await sam.getByRole('article').getByRole('button', { name: 'Kofi' }).last().click();
  const card = sam.getByRole('dialog', { name: 'Kofi' });
  await card.getByText('Slow Tide').first().waitFor();
  await card.getByRole('tab', { name: 'Activity' }).click();
  await card.getByText('No recent game activity.').waitFor();
  await sam.mouse.click(5, 500);
  await card.waitFor({ state: 'detached' });
});

test('after a message from a profile card, typing continues in the conversation', async () => {
  let release: () => void = () => undefined;
  // The promise runs its function immediately, so release is already the real one when the test
  // calls it.
  const released = new Promise<void>(resolve => {
    release = resolve;
  });
  // Holds back the request for the conversation, so that typing can go on before the conversation
  // exists. Once released, later requests pass without delay.
  await theo.route('**/api/dms', async route => {
    await released;
    await route.continue();
  });
  const card = await openCard(theo, 'Ines');
  await card.getByRole('textbox', { name: 'Message Ines' }).click();
  await theo.keyboard.type('Hi there');
  await theo.keyboard.press('Enter');
  await theo.keyboard.type('We have ');
  release();
  // These 27 characters take about half a second, so the change from the card to the conversation
  // can happen in the middle of them. The '!' follows when the card is surely gone.
  await theo.keyboard.type('soup, and bread, and a fire', { delay: 20 });
  await card.waitFor({ state: 'detached' });
  await theo.keyboard.type('!');
  await theo.getByRole('log').getByRole('article').filter({ hasText: 'Hi there' }).waitFor();
  expect(await theo.getByRole('textbox', { name: /^Message/ }).inputValue()).toBe(
    'We have soup, and bread, and a fire!',
  );
  await goToPorch(theo);
});

test('profile changes are visible to others immediately', async () => {
  // The card is open before anything changes, so it has to update itself while Sam is looking at
  // it.
  const theosCard = await openCard(sam, 'Theo');
  await theosCard.getByText('Reading The offside rule').waitFor();
  // A second session of Theo without a browser page, so that the changes come from elsewhere.
  const theosPhone = await signInElsewhere(app.server, 'theo');
  await theosPhone.request('PATCH', '/api/me', { badgeText: 'Ladder on loan' });
  await theosPhone.request('PUT', '/api/profiles/me', {
    bannerPreset: null,
    themeSongUrl: 'javascript:alert(1)',
    themeSongTitle: 'Trap',
    nowType: 'playing',
    nowText: 'the spoons',
    mood: 'sleepy',
  });
  await theosPhone.hub.stop();
  await theosCard.getByText('Playing the spoons').waitFor();
  await theosCard.getByText('Ladder on loan').waitFor();
  await theosCard.getByRole('img', { name: 'Mood: Sleepy' }).waitFor();
  // Wait for the title first, or the count of 0 could be taken before the song has arrived. An
  // address with the javascript scheme must not become a link.
  await theosCard.getByText('Trap').waitFor();
  expect(await theosCard.getByRole('link').count()).toBe(0);

  await theosCard.getByLabel('Sticky note text').fill('Bring the ladder back');
  await theosCard.getByRole('button', { name: 'mint note' }).click();
  await theosCard.getByRole('button', { name: 'Stick it' }).click();
  await theosCard.getByText('Bring the ladder back').waitFor();
  await sam.keyboard.press('Escape');

  await theo.getByTitle('Edit profile').click();
  const ownCard = theo.getByRole('dialog', { name: 'Theo' });
  const note = ownCard.getByRole('listitem').filter({ hasText: 'Bring the ladder back' });
  await note.getByRole('button', { name: 'Remove note' }).click();
  await note.waitFor({ state: 'detached' });
  await ownCard.getByRole('button', { name: 'Online' }).click();
  await theo.getByRole('menuitemradio', { name: 'Busy' }).click();
  await member(sam, 'Theo').getByRole('img', { name: 'Busy' }).waitFor();
  await theo.keyboard.press('Escape');
});

test('two people block, unblock and befriend each other again', async () => {
  // The settings tell people to right-click a name, so this must also work for the names above messages.
  await sam.getByRole('article').getByRole('button', { name: 'Theo' }).last().click({ button: 'right' });
  await sam.getByRole('menuitem', { name: 'Block' }).click();
  // The menu offers this entry once the block has taken effect, so the click also waits for that.
  await choose(sam, 'Theo', 'Unblock');

  const theosCard = await openCard(sam, 'Theo');
  await theosCard.getByRole('button', { name: 'Add Friend' }).click();
  const samsCard = await openCard(theo, 'Sam');
  // Both cards stay open from here on, and each has to follow what the other person does.
  await samsCard.getByRole('button', { name: 'Accept friend request' }).waitFor();
  // Wait each time: two quick clicks count as one.
  await sam.waitForTimeout(1_000);
  await theosCard.getByRole('button', { name: 'Request pending — Cancel' }).click();
  // Sam's cancelled request turns Theo's 'Accept friend request' back into 'Add Friend'. Now the
  // roles are swapped: Theo asks and Sam accepts.
  await samsCard.getByRole('button', { name: 'Add Friend' }).click();
  await samsCard.getByRole('button', { name: 'Request pending — Cancel' }).waitFor();

  await sam.waitForTimeout(1_000);
  await theosCard.getByRole('button', { name: 'Accept friend request' }).click();
  // The field for sticky notes serves as the sign of friendship, and it must return on both sides.
  await theosCard.getByLabel('Sticky note text').waitFor();
  await samsCard.getByLabel('Sticky note text').waitFor();

  await theosCard.getByLabel('Message Theo').fill('Pancakes to make up?');
  await sam.keyboard.press('Enter');
  await theosCard.waitFor({ state: 'detached' });
  await message(sam, 'Pancakes to make up?').waitFor();
});

test('on a phone, the profile card opens at the bottom and closes with a tap outside', async () => {
  const maya = await app.openPorchAs('maya', {
    viewport: { width: 390, height: 844 },
    hasTouch: true,
    isMobile: true,
  });
  await maya.getByRole('article').getByRole('button', { name: 'Kofi' }).last().tap();
  const card = maya.getByRole('dialog', { name: 'Kofi' });
  await card.getByText('Slow Tide').first().waitFor();
  const box = await card.boundingBox();
  // The card has to span the whole width, from 0 to 390. Without a box, left would be undefined
  // and the comparison would fail.
  expect({ left: box?.x, right: (box?.x ?? 0) + (box?.width ?? 0) }).toEqual({ left: 0, right: 390 });
  // This point is near the top of the screen, above a card that sits at the bottom.
  await maya.touchscreen.tap(195, 20);
  await card.waitFor({ state: 'detached' });
});
