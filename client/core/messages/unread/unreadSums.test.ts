/*
 * Checks both sums on one set of counts that includes an empty channel and one without a server.
 */
import { expect, test } from 'vitest';
import { countUnreadByServer, countUnreadTotal } from './unreadSums.ts';

const unread = { sofa: 3, kitchen: 4, roses: 5, deals: 20, quiet: 0, elsewhere: 1 };
const channelServer = { sofa: 'house', kitchen: 'house', roses: 'garden', deals: 'garden', quiet: 'barn' };

test('adds up the unread messages of each server, without muted channels', () => {
  // Muting leaves 3 for `house` and 5 for `garden`; `barn` is missing because its only channel has
  // 0.
  expect(countUnreadByServer(unread, channelServer, ['deals', 'kitchen'])).toEqual({ house: 3, garden: 5 });
});

test('includes channels of unknown servers and the count of the home view in the total', () => {
  expect(countUnreadTotal(unread, ['deals'], 3)).toBe(3 + 4 + 5 + 1 + 3);
});
