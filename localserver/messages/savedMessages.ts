/*
 * Manages saved messages and reminders. Access is checked when a message is saved or a reminder is
 * set, and again whenever it is shown or sent, since messages can be deleted and rights can change
 * in between.
 */
import { randomUUID } from 'node:crypto';
import type { ChannelMessage } from '#contract/chat/messages.ts';
import type { accountEndpoints } from '#contract/people/account.ts';
import { number, record } from '#rules/checks.ts';
import { minutesAhead, Refusal } from '../checks.ts';
import type { Database } from '../database.ts';
import type { Account } from '../people/accounts.ts';
import { getAccount } from '../people/directory.ts';
import type { Handlers } from '../web/handlers.ts';
import { getMessageFor } from './access.ts';
import { toChannelMessage } from './records.ts';

/** Returns a list that contains the message, or an empty list if it was deleted or the person can no longer read it. */
function findReadableMessage(database: Database, user: Account, messageId: number): ChannelMessage[] {
  try {
    return [toChannelMessage(database, getMessageFor(database, user, messageId))];
  } catch (failure) {
    // Only a refusal means that the message is unreadable. Other errors are real failures and are
    // passed on.
    if (failure instanceof Refusal) return [];
    throw failure;
  }
}

const isConnected = ({ hub }: Database, userId: string) =>
  [...hub.connections].some(one => one.userId === userId && one.isLive);

/** Sends reminders that are due. Reminders for people who are offline wait until they connect. */
export function remindOfDueMessages(database: Database, now: number) {
  for (const [id, { userId, messageId, remindAt }] of database.reminders) {
    // A reminder that is skipped stays in the map, so a later call tries it again.
    if (Date.parse(remindAt) > now || !isConnected(database, userId)) continue;
    // Deleted before the message is looked up, so a reminder for an unreadable message disappears
    // instead of coming back on every call. Deleting from a Map while looping over it is allowed.
    database.reminders.delete(id);
    for (const message of findReadableMessage(database, getAccount(database, userId), messageId)) {
      database.hub.sendToPeople([userId], 'ReminderDue', { message });
    }
  }
}

/**
 * Keeps the map's keys, because a reminder doesn't contain its own id.
 */
const getReminders = ({ reminders }: Database, { id }: Account) =>
  [...reminders].filter(([, { userId }]) => userId === id);

export const savedMessageHandlers = {
  // Newest saved first, as a Set keeps the order of adding. Unreadable messages are left out of
  // the answer but stay in the set.
  savedMessages: ({ database, user }) =>
    [...user.saved].reverse().flatMap(id => findReadableMessage(database, user, id)),

  saveMessage({ database, user, path }) {
    user.saved.add(getMessageFor(database, user, Number(path.messageId)).id);
  },

  unsaveMessage({ user, path }) {
    // Works without an access check, so people can also remove messages they can no longer read.
    user.saved.delete(Number(path.messageId));
  },

  reminders: ({ database, user }) =>
    getReminders(database, user).flatMap(([id, { messageId, remindAt }]) =>
      findReadableMessage(database, user, messageId).map(message => ({ id, remindAt, message })),
    ),

  addReminder({ database, user, body }) {
    const given = body(record({ messageId: number, minutes: minutesAhead }));
    const { id: messageId } = getMessageFor(database, user, given.messageId);
    const remindAt = new Date(Date.now() + given.minutes * 60_000).toISOString();
    database.reminders.set(randomUUID(), { userId: user.id, messageId, remindAt });
  },

  deleteReminder({ database, user, path }) {
    // Unknown ids and other people's reminders are ignored without an error.
    if (database.reminders.get(path.reminderId)?.userId === user.id)
      database.reminders.delete(path.reminderId);
  },
} satisfies Partial<Handlers<typeof accountEndpoints>>;
