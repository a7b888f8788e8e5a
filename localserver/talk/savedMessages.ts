/*
 * Lets people save messages and set reminders for them, and delivers the reminders once they are
 * due. Saved ids sit on the account, reminders in house.reminders under random ids. Both hold only
 * message ids, so stillReadable looks the message up and checks access again each time one is
 * shown or sent.
 */
import { randomUUID } from 'node:crypto';
import type { accountEndpoints } from '#contract/people/account.ts';
import type { ChannelMessage } from '#contract/talk/messages.ts';
import { number, Refusal, record } from '../checks.ts';
import type { Account, House } from '../house.ts';
import { accountById } from '../people/directory.ts';
import type { Handlers } from '../web/handlers.ts';
import { messageFor } from './access.ts';
import { channelMessage } from './records.ts';

/** The message, or nothing when it was deleted or the person may not read it any more. */
function stillReadable(house: House, user: Account, messageId: number): ChannelMessage[] {
  // Returns a list of one or none, so that callers can drop unreadable messages with flatMap or a
  // loop.
  try {
    return [channelMessage(house, messageFor(house, user, messageId))];
  } catch (failure) {
    // Only a refusal means "not readable"; any other error is passed on rather than hidden as a
    // missing message.
    if (failure instanceof Refusal) return [];
    throw failure;
  }
}

const isConnected = ({ hub }: House, userId: string) =>
  [...hub.connections].some(one => one.userId === userId);

/** A reminder waits until its person is there to see it. */
export function remindOfDueMessages(house: House, now: number) {
  for (const [id, { userId, messageId, remindAt }] of house.reminders) {
    // A due reminder of someone who is offline stays in the map and is tried again on the next
    // call.
    if (Date.parse(remindAt) > now || !isConnected(house, userId)) continue;
    // Deleted before the message is looked up, so a reminder for an unreadable message goes too
    // instead of coming up on each call. Deleting from a Map while looping over it is allowed.
    house.reminders.delete(id);
    for (const message of stillReadable(house, accountById(house, userId), messageId)) {
      house.hub.tellPeople([userId], 'ReminderDue', { message });
    }
  }
}

const ownReminders = ({ reminders }: House, { id }: Account) =>
  [...reminders].filter(([, { userId }]) => userId === id);

export const savedMessageHandlers = {
  // A Set keeps the order of insertion, so reversing it puts the latest saved first. Saving a
  // message again doesn't move it.
  savedMessages: ({ house, user }) => [...user.saved].reverse().flatMap(id => stillReadable(house, user, id)),

  saveMessage({ house, user, path }) {
    user.saved.add(messageFor(house, user, Number(path.messageId)).id);
  },

  unsaveMessage({ user, path }) {
    // Needs no access check, so people can also remove messages that they can't read any more.
    user.saved.delete(Number(path.messageId));
  },

  reminders: ({ house, user }) =>
    ownReminders(house, user).flatMap(([id, { messageId, remindAt }]) =>
      stillReadable(house, user, messageId).map(message => ({ id, remindAt, message })),
    ),

  addReminder({ house, user, body }) {
    const given = body(record({ messageId: number, minutes: number }));
    const { id: messageId } = messageFor(house, user, given.messageId);
    // For 30 minutes this adds 30 * 60000 = 1800000 ms to the current time.
    const remindAt = new Date(Date.now() + given.minutes * 60_000).toISOString();
    house.reminders.set(randomUUID(), { userId: user.id, messageId, remindAt });
  },

  deleteReminder({ house, user, path }) {
    // Someone else's reminder, or an unknown id, is left alone without an error.
    if (house.reminders.get(path.reminderId)?.userId === user.id) house.reminders.delete(path.reminderId);
  },
} satisfies Partial<Handlers<typeof accountEndpoints>>;
