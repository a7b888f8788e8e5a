import { expect, test } from 'vitest';
import { countUnreadByServer, countUnreadTotal } from './unreadSums.ts';

const unread = { sofa: 3, kitchen: 4, roses: 5, deals: 20, quiet: 0, elsewhere: 1 };
const channelServer = { sofa: 'house', kitchen: 'house', roses: 'garden', deals: 'garden', quiet: 'barn' };

test('a server counts its channels, except muted ones', () => {
  expect(countUnreadByServer(unread, channelServer, ['deals', 'kitchen'])).toEqual({ house: 3, garden: 5 });
});

test('the total also counts channels of unknown servers, and what waits at home', () => {
  expect(countUnreadTotal(unread, ['deals'], 3)).toBe(3 + 4 + 5 + 1 + 3);
});
