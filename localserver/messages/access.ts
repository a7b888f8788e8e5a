import type { PermissionName } from '#contract/places/roles.ts';
import { Refusal } from '../checks.ts';
import type { Database } from '../database.ts';
import { type Account, isBlockBetween } from '../people/accounts.ts';
import { accountById } from '../people/directory.ts';
import { channelFor } from '../places/membership.ts';
import { findMessage } from './store.ts';
import type { StoredConversation, StoredMessage } from './stored.ts';

/** The conversation, for the two people in it. */
export function conversationFor({ conversations }: Database, user: Account, id: string): StoredConversation {
  const conversation = conversations.get(id);
  if (!conversation?.people.includes(user.id)) throw new Refusal(404, 'That conversation does not exist.');
  return conversation;
}

export const otherThan = ({ people: [one, other] }: StoredConversation, userId: string) =>
  one === userId ? other : one;

/** The conversation, unless one of the two blocked the other. */
export function conversationToWriteIn(database: Database, user: Account, id: string): StoredConversation {
  const conversation = conversationFor(database, user, id);
  const other = accountById(database, otherThan(conversation, user.id));
  if (isBlockBetween(user, other)) throw new Refusal(403, "You can't message this person.");
  return conversation;
}

/** Lets the person do something in a channel or conversation. Of a conversation, blocked people only read. */
export function enter(database: Database, account: Account, chatId: string, permission: PermissionName) {
  if (!database.conversations.has(chatId)) channelFor(database, account, chatId, permission);
  else if (permission === 'ReadMessageHistory') conversationFor(database, account, chatId);
  else conversationToWriteIn(database, account, chatId);
}

/** The message, for people who can read it where it stands. */
export function messageFor(
  database: Database,
  account: Account,
  messageId: number,
  permission: PermissionName = 'ReadMessageHistory',
): StoredMessage {
  const message = findMessage(database, messageId);
  enter(database, account, message.chatId, permission);
  return message;
}
