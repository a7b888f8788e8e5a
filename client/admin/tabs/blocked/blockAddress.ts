import { makeOnce } from '#core/requests/makeOnce.ts';
import { adminApi } from '../../adminApi.ts';

/** Of two blocks of one address, the second would outlive the first. */
export const blockAddress = makeOnce(
  (session: string, address: string, reason: string, days: number | null) => ({
    list: () => adminApi.adminBlockedAddresses(session),
    // The server may write it as a range.
    isIt: ({ range }) => range === address || range.startsWith(`${address}/`),
    send: () => adminApi.adminBlockAddress(session, address, reason, days),
  }),
);
