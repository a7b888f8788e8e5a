import { expect, test } from 'vitest';
import { enlargeHousehold } from '../localserver/demoData/largeHousehold.ts';
import { arrive, startApp } from './app.ts';

const app = startApp({ more: enlargeHousehold });

test('a thousand conversations are a few rows, and the keyboard finds its way through them as through ten', async () => {
  const maya = await app.visit();
  await arrive(maya, 'maya');
  const list = maya.getByRole('list', { name: 'Direct messages' });
  const rows = list.getByRole('listitem');
  const focused = () =>
    list.locator(':focus').evaluate(({ ariaLabel, textContent }) => ariaLabel || textContent);
  const last = rows.last();
  await last.waitFor();
  expect(await rows.count()).toBeLessThan(60);
  expect(await last.getAttribute('aria-posinset')).toBe(await last.getAttribute('aria-setsize'));
  // The browser's own search looks there, too.
  expect(await list.textContent()).toContain('Lea Kerr 504');

  await list.getByRole('button', { name: 'Profile of Ben Brook 1', exact: true }).focus();
  await list.hover();
  await maya.mouse.wheel(0, 28_000);
  await list.getByText('Lea Kerr 504', { exact: true }).waitFor();
  expect(await focused()).toBe('Profile of Ben Brook 1');
  await maya.keyboard.press('Tab');
  await maya.keyboard.press('Tab');
  expect(await focused()).toBe('Profile of Cleo Cole 2');
});

test('whoever comes back from a conversation on a phone finds the list where it was', async () => {
  const maya = await app.visit({ viewport: { width: 390, height: 800 } });
  await arrive(maya, 'maya');
  const list = maya.getByRole('list', { name: 'Direct messages' });
  await list.hover();
  await maya.mouse.wheel(0, 28_000);
  const row = list.getByText('Lea Kerr 504', { exact: true });
  const place = async () => (await row.boundingBox())?.y;
  await row.waitFor();
  const before = await place();
  await row.click();
  await maya.getByRole('button', { name: /^Back/ }).click();
  expect(await place()).toBe(before);
});
