import type { ReceiptKeeper } from '#chat/receipts/trackReceipts.ts';
import type { LoungeSession } from '../session/loungeSession.ts';

/** Who has read what in a 3D room, which its own connection tells. Rests while there is none. */
export function receiptsOfRoom({ connection }: Pick<LoungeSession, 'connection'>): ReceiptKeeper {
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
