/*
 * Keeps the messages whose reminder is due in a store, and notifies the user as each one arrives.
 * An event is validated, stored and then notified; dismissing removes the message by its id.
 * Stopping the subscription also empties the store.
 */
import { create } from 'zustand';
import type { ChannelMessage } from '#contract/chat/messages.ts';
import { subscribeHubEvents } from '../../hub/subscribeHubEvents.ts';
import { combineStops } from '../../listeners.ts';
import { notify } from '../../notifications/notify.ts';
import { findServerOfChannel } from '../../servers/serverLists.ts';
import { validateMessage } from '../validateMessage.ts';
import { createReminderNotification } from './channelNotifications.ts';

/** Messages with a due reminder, until the user opens or dismisses it. */
export const useDueReminders = create<{ readonly messages: readonly ChannelMessage[] }>()(() => ({
  messages: [],
}));

/**
 * Builds a new array and leaves the stored one unchanged.
 */
const others = (messageId: number) =>
  useDueReminders.getState().messages.filter(({ id }) => id !== messageId);

export const dismissReminder = (messageId: number): void =>
  useDueReminders.setState({ messages: others(messageId) });

export const createDueNotification = (message: ChannelMessage) =>
  createReminderNotification(message, {
    channelId: message.channelId,
    serverId: findServerOfChannel(message.channelId),
  });

/** Handles due reminders. The server sends each one only once. Returns a function that stops it. */
export const subscribeReminders = (): (() => void) =>
  combineStops([
    subscribeHubEvents({
      ReminderDue({ message: sent }) {
        const message = validateMessage(sent);
        // Removing an earlier copy first keeps each message in the list once. A repeated reminder
        // moves its message to the end.
        useDueReminders.setState({ messages: [...others(message.id), message] });
        notify(createDueNotification(message));
      },
    }),
    () => useDueReminders.setState({ messages: [] }),
  ]);
