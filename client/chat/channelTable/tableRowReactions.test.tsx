// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from 'vitest';
import type { TableRow } from '#contract/chat/channelTables.ts';
import { api } from '#core/requests/api.ts';
import { click, render, unmount } from '#core/testing/screen.ts';
import { TableRowReactions } from './TableRowReactions.tsx';

afterEach(unmount);

test('the response to a reaction does not close a picker opened for the next one', async () => {
  // The promise's callback runs at once and replaces this placeholder, so the test decides when
  // the server responds.
  let answer: (now: []) => void = () => undefined;
  const reacting = new Promise<[]>(resolve => {
    answer = resolve;
  });
  vi.spyOn(api, 'setTableRowReaction').mockReturnValue(reacting);
  const row = { id: 'soup', reactions: [{ emoji: '🍲', userIds: ['sam'] }] } as unknown as TableRow;
  render(() => <TableRowReactions channelId="menu" row={row} currentUserId="sam" usersById={new Map()} />);
  await click('🍲, 1 reactions');
  const add = document.querySelector<HTMLElement>('[aria-label="Add reaction"]');
  const isOpen = (expected: boolean) =>
    vi.waitFor(() => expect(add?.getAttribute('aria-expanded')).toBe(`${expected}`));
  // This click comes during the save and must be ignored. The picker is closed at this point
  // anyway, so the pause gives a wrongly opened one time to show up before the check.
  add?.click();
  await new Promise(resolve => setTimeout(resolve, 20));
  await isOpen(false);
  // Ends the save, after which the same button must open the picker and leave it open.
  answer([]);
  await click('Add reaction');
  await isOpen(true);
});
