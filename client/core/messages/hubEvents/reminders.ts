import { create } from 'zustand';
import type { ChannelMessage } from '#contract/chat/messages.ts';
import { type Check, record, text, validOr } from '#rules/checks.ts';
import { ignoreFailure } from '../../async.ts';
import { retryUntilAnswered } from '../../hub/retryUntilAnswered.ts';
import { subscribeHubEvents } from '../../hub/subscribeHubEvents.ts';
import { combineStops } from '../../listeners.ts';
import { notify } from '../../notifications/notify.ts';
import { notifyOtherWindows, subscribeOtherWindows } from '../../platform/otherWindows.ts';
import { api } from '../../requests/api.ts';
import { getSignedInUserId } from '../../requests/session/signedInUser.ts';
import { findServerOfChannel } from '../../servers/serverLists.ts';
import { saveOnPageEnd } from '../../session/saveOnPageEnd.ts';
import { consumeSaved, parseStored } from '../../storage/storage.ts';
import { channelChanges } from '../messageChanges.ts';
import { changeMessage } from '../messageLists.ts';
import { validateMessage, validatePage } from '../validateMessage.ts';
import { createReminderNotification } from './channelNotifications.ts';

/** Messages with a due reminder, until the user opens or dismisses it. */
export const useDueReminders = create<{ readonly messages: readonly ChannelMessage[] }>()(() => ({
  messages: [],
}));

const others = (messageId: number) =>
  useDueReminders.getState().messages.filter(({ id }) => id !== messageId);

const forget = (messageId: number): void => useDueReminders.setState({ messages: others(messageId) });

/** Removes a reminder in all windows, after the user has opened or dismissed it. */
export function dismissReminder(messageId: number): void {
  forget(messageId);
  notifyOtherWindows('reminderAnswered', messageId);
}

export const createDueNotification = (message: ChannelMessage) =>
  createReminderNotification(message, {
    channelId: message.channelId,
    serverId: findServerOfChannel(message.channelId),
  });

/** Loads the message again, because it may have been edited or deleted while offline. */
async function refreshReminder({ id, channelId }: ChannelMessage): Promise<void> {
  const thread = await channelChanges.load(() => retryUntilAnswered(() => api.thread(channelId, id)));
  const now = thread.filter(message => message.id === id).map(validateMessage);
  useDueReminders.setState(({ messages }) => ({
    messages: messages.flatMap(message => (message.id === id ? now : [message])),
  }));
}

const refreshAll = (): void => {
  for (const message of useDueReminders.getState().messages)
    void ignoreFailure(refreshReminder(message), 'the message is loaded again on reconnect');
};

const KEY = 'quorvel:dueReminders';
const messages: Check<readonly ChannelMessage[]> = value =>
  Array.isArray(value) ? validatePage<ChannelMessage>(value).filter(message => message !== null) : [];
const savedReminders = record({ userId: text(), messages });

/**
 * Restores the due reminders after a reload, and saves them for the next one. They are for this user only, and are deleted
 * when the user signs out. Returns a function that stops it.
 */
function restoreReminders(): () => void {
  const userId = getSignedInUserId();
  const saved = validOr(savedReminders, parseStored(consumeSaved(KEY)), null);
  if (saved?.userId === userId) useDueReminders.setState({ messages: saved.messages });
  refreshAll();
  const write = () => JSON.stringify({ userId, messages: useDueReminders.getState().messages });
  const { onChange, end } = saveOnPageEnd(KEY, write);
  // This runs on every change of any message, so only save when the list has changed.
  const onNew = useDueReminders.subscribe((now, before) => now.messages !== before.messages && onChange());
  return combineStops([end, onNew]);
}

/** Handles due reminders. The server sends each one only once. Returns a function that stops it. */
export const subscribeReminders = (): (() => void) =>
  combineStops([
    restoreReminders(),
    subscribeHubEvents({
      ReminderDue({ message: sent }) {
        const message = validateMessage(sent);
        useDueReminders.setState({ messages: [...others(message.id), message] });
        notify(createDueNotification(message));
      },
    }),
    subscribeOtherWindows('reminderAnswered', forget),
    channelChanges.subscribe(change =>
      useDueReminders.setState(({ messages }) => ({ messages: changeMessage(messages, change) })),
    ),
    channelChanges.subscribeMissedChanges(refreshAll),
    () => useDueReminders.setState({ messages: [] }),
  ]);
