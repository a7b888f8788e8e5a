import type { PermissionName } from '#contract/places/roles.ts';
import { Refusal } from '../checks.ts';
import type { Database } from '../database.ts';
import { type Account, isBlockBetween } from '../people/accounts.ts';
import { getAccount } from '../people/directory.ts';
import { getChannelFor } from '../places/membership.ts';
import { findMessage } from './store.ts';
import type { StoredConversation, StoredMessage } from './stored.ts';

/** Returns the conversation if this person is in it. */
export function getConversationFor(
  { conversations }: Database,
  user: Account,
  id: string,
): StoredConversation {
  const conversation = conversations.get(id);
  if (!conversation?.people.includes(user.id)) throw new Refusal(404, 'That conversation does not exist.');
  return conversation;
}

export const getOtherPersonId = ({ people: [one, other] }: StoredConversation, userId: string) =>
  one === userId ? other : one;

/** Returns the conversation. Rejects if one of the two people has blocked the other. */
export function getWritableConversation(database: Database, user: Account, id: string): StoredConversation {
  const conversation = getConversationFor(database, user, id);
  const other = getAccount(database, getOtherPersonId(conversation, user.id));
  if (isBlockBetween(user, other)) throw new Refusal(403, "You can't message this person.");
  return conversation;
}

/**
 * Checks that the person has this permission in a channel or conversation. After a block, conversations can only be read.
 */
export function requireChatAccess(
  database: Database,
  account: Account,
  chatId: string,
  permission: PermissionName,
) {
  if (!database.conversations.has(chatId)) getChannelFor(database, account, chatId, permission);
  else if (permission === 'ReadMessageHistory') getConversationFor(database, account, chatId);
  else getWritableConversation(database, account, chatId);
}

/** Returns the message if the person has this permission where it was posted. */
export function getMessageFor(
  database: Database,
  account: Account,
  messageId: number,
  permission: PermissionName = 'ReadMessageHistory',
): StoredMessage {
  const message = findMessage(database, messageId);
  requireChatAccess(database, account, message.chatId, permission);
  return message;
}
