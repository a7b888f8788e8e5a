import type { ReceiptKeeper } from '#chat/receipts/trackReceipts.ts';
import type { LoungeSession } from '../session/loungeSession.ts';

/**
 * Loads and sends read receipts of a 3D room over the room's own connection. Does nothing while that connection is down.
 */
export function createRoomReceipts({ connection }: Pick<LoungeSession, 'connection'>): ReceiptKeeper {
  const isUp = () => connection.state === 'Connected';
  return {
    load: async ids => (isUp() ? connection.invoke('GetRoomReceipts', ids) : null),
    async record(ids) {
      if (!isUp()) return null;
      await connection.invoke('MarkRoomMessagesSeen', ids);
      return true;
    },
    recorded: new Set(),
  };
}
