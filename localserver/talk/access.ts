import type { PermissionName } from '#contract/places/roles.ts';
import { Refusal } from '../checks.ts';
import type { Account, House, StoredConversation, StoredMessage } from '../house.ts';
import { accountById } from '../people/directory.ts';
import { channelFor } from '../places/membership.ts';
import { findMessage } from './store.ts';

/** The conversation, for the two people in it. */
export function conversationFor({ conversations }: House, user: Account, id: string): StoredConversation {
  const conversation = conversations.get(id);
  if (!conversation?.people.includes(user.id)) throw new Refusal(404, 'That conversation does not exist.');
  return conversation;
}

export const otherThan = ({ people: [one, other] }: StoredConversation, userId: string) =>
  one === userId ? other : one;

/** The conversation, unless one of the two blocked the other. */
export function conversationToWriteIn(house: House, user: Account, id: string): StoredConversation {
  const conversation = conversationFor(house, user, id);
  const other = accountById(house, otherThan(conversation, user.id));
  if (user.blocked.has(other.id) || other.blocked.has(user.id)) {
    throw new Refusal(403, 'You cannot write to this person.');
  }
  return conversation;
}

/** Lets the person do something in a channel or conversation. Of a conversation, blocked people only read. */
export function enter(house: House, account: Account, placeId: string, permission: PermissionName) {
  if (!house.conversations.has(placeId)) channelFor(house, account, placeId, permission);
  else if (permission === 'ReadMessageHistory') conversationFor(house, account, placeId);
  else conversationToWriteIn(house, account, placeId);
}

/** The message, for people who can read it where it stands. */
export function messageFor(
  house: House,
  account: Account,
  messageId: number,
  permission: PermissionName = 'ReadMessageHistory',
): StoredMessage {
  const message = findMessage(house, messageId);
  enter(house, account, message.placeId, permission);
  return message;
}
