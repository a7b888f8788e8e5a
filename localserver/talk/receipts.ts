/*
 * Reports and records who has seen which messages. Both handlers go through messagesSeen, which
 * checks access to the place and picks out the stored messages; the receipts live in each
 * message's own seenBy set.
 */
import type { messageEndpoints } from '#contract/talk/messages.ts';
import { list, number, record } from '../checks.ts';
import type { Account, House, StoredMessage } from '../house.ts';
import { accountById } from '../people/directory.ts';
import type { Handlers } from '../web/handlers.ts';
import { enter } from './access.ts';

const seenMessages = record({ messageIds: list(number, 100) });

/** Those of the named messages that stand in this channel or conversation. */
function messagesSeen(
  house: House,
  user: Account,
  targetId: string,
  { messageIds }: { readonly messageIds: readonly number[] },
): StoredMessage[] {
  enter(house, user, targetId, 'ReadMessageHistory');
  // Unknown ids are dropped silently, and so are messages from elsewhere. The placeId test matters
  // because access was checked for targetId alone: naming a message of another channel must not
  // reveal who saw it.
  return messageIds
    .map(id => house.messageById.get(id))
    .filter(message => message !== undefined)
    .filter(({ placeId }) => placeId === targetId);
}

export const receiptHandlers = {
  // Gives one row for each message and reader: two messages seen by three and zero people make
  // three rows.
  getReceipts: ({ house, user, path, body }) =>
    messagesSeen(house, user, path.targetId, body(seenMessages)).flatMap(({ id: messageId, seenBy }) =>
      [...seenBy].map(userId => ({
        messageId,
        userId,
        displayName: accountById(house, userId).profile.displayName,
      })),
    ),

  recordReceipts({ house, user, path, body }) {
    // seenBy is the stored set itself, so adding to it is the whole update, and reporting a
    // message twice changes nothing. Authors don't count as readers of their own messages.
    for (const { authorId, seenBy } of messagesSeen(house, user, path.targetId, body(seenMessages))) {
      if (authorId !== user.id) seenBy.add(user.id);
    }
  },
} satisfies Partial<Handlers<typeof messageEndpoints>>;
