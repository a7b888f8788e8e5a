/*
 * Reports who has seen which messages, and records that the user has seen some. Both handlers go
 * through `getSeenMessages`, which checks access to the chat and drops messages from elsewhere.
 * Receipts live in the `seenBy` set of each stored message.
 */
import type { messageEndpoints } from '#contract/chat/messages.ts';
import { list, number, record } from '#rules/checks.ts';
import type { Database } from '../database.ts';
import type { Account } from '../people/accounts.ts';
import { getAccount } from '../people/directory.ts';
import type { Handlers } from '../web/handlers.ts';
import { requireChatAccess } from './access.ts';
import type { StoredMessage } from './stored.ts';

const seenMessages = record({ messageIds: list(number, 100) });

/** Returns the messages with these ids, without those from other channels and conversations. */
function getSeenMessages(
  database: Database,
  user: Account,
  targetId: string,
  { messageIds }: { readonly messageIds: readonly number[] },
): StoredMessage[] {
  requireChatAccess(database, user, targetId, 'ReadMessageHistory');
  // Ids that no longer exist are skipped without an error, so one deleted message doesn't spoil
  // the whole request.
  return messageIds
    .map(id => database.messageById.get(id))
    .filter(message => message !== undefined)
    .filter(({ chatId }) => chatId === targetId);
}

export const receiptHandlers = {
  // Gives one entry per message and reader: a message seen by two people gives two, an unseen one
  // none.
  getReceipts: ({ database, user, path, body }) =>
    getSeenMessages(database, user, path.targetId, body(seenMessages)).flatMap(({ id: messageId, seenBy }) =>
      [...seenBy].map(userId => ({
        messageId,
        userId,
        displayName: getAccount(database, userId).profile.displayName,
      })),
    ),

  recordReceipts({ database, user, path, body }) {
    for (const { authorId, seenBy } of getSeenMessages(database, user, path.targetId, body(seenMessages))) {
      // This changes the stored message itself, so nothing has to be saved afterwards. Authors
      // don't count as readers of their own messages.
      if (authorId !== user.id) seenBy.add(user.id);
    }
  },
} satisfies Partial<Handlers<typeof messageEndpoints>>;
