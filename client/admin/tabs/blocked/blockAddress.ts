import { makeOnce } from '#core/requests/makeOnce.ts';
import { adminApi } from '../../adminApi.ts';

/**
 * Blocks an address only once, even if a response is lost. If there were two blocks, removing one would leave the other.
 */
export const blockAddress = makeOnce(
  (session: string, address: string, reason: string, days: number | null) => ({
    list: () => adminApi.adminBlockedAddresses(session),
    // The server may save the address as a range.
    isCreatedItem: ({ range }) => range === address || range.startsWith(`${address}/`),
    send: () => adminApi.adminBlockAddress(session, address, reason, days),
  }),
);
