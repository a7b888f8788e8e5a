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

/** The messages of which the user wanted to be reminded by now, until each was opened or dismissed. */
export const useDueReminders = create<{ readonly messages: readonly ChannelMessage[] }>()(() => ({
  messages: [],
}));

const others = (messageId: number) =>
  useDueReminders.getState().messages.filter(({ id }) => id !== messageId);

const forget = (messageId: number): void => useDueReminders.setState({ messages: others(messageId) });

/** It was opened or dismissed, for every window. */
export function dismissReminder(messageId: number): void {
  forget(messageId);
  notifyOtherWindows('reminderAnswered', messageId);
}

export const createDueNotification = (message: ChannelMessage) =>
  createReminderNotification(message, {
    channelId: message.channelId,
    serverId: findServerOfChannel(message.channelId),
  });

/** What was said may have been changed or deleted while the connection was away. */
async function checkAgain({ id, channelId }: ChannelMessage): Promise<void> {
  const thread = await channelChanges.load(() => retryUntilAnswered(() => api.thread(channelId, id)));
  const now = thread.filter(message => message.id === id).map(validateMessage);
  useDueReminders.setState(({ messages }) => ({
    messages: messages.flatMap(message => (message.id === id ? now : [message])),
  }));
}

const lookAtAllAgain = (): void => {
  for (const message of useDueReminders.getState().messages)
    void ignoreFailure(checkAgain(message), 'the next connection looks again');
};

const KEY = 'quorvel:dueReminders';
const messages: Check<readonly ChannelMessage[]> = value =>
  Array.isArray(value) ? validatePage<ChannelMessage>(value).filter(message => message !== null) : [];
const keptReminders = record({ userId: text(), messages });

/** Keeps them over a reload, for this user only, until they sign out by themselves. Gives the function that ends it. */
function keepReminders(): () => void {
  const userId = getSignedInUserId();
  const kept = validOr(keptReminders, parseStored(consumeSaved(KEY)), null);
  if (kept?.userId === userId) useDueReminders.setState({ messages: kept.messages });
  lookAtAllAgain();
  const write = () => JSON.stringify({ userId, messages: useDueReminders.getState().messages });
  const { onChange, end } = saveOnPageEnd(KEY, write);
  // They hear of each change of any message.
  const onNew = useDueReminders.subscribe((now, before) => now.messages !== before.messages && onChange());
  return combineStops([end, onNew]);
}

/** The server tells of a reminder once, and then forgets it. Gives the function that ends it. */
export const subscribeReminders = (): (() => void) =>
  combineStops([
    keepReminders(),
    subscribeHubEvents({
      ReminderDue({ message: sent }) {
        const message = validateMessage(sent);
        useDueReminders.setState({ messages: [...others(message.id), message] });
        notify(createDueNotification(message));
      },
    }),
    subscribeOtherWindows('reminderAnswered', forget),
    channelChanges.hear(change =>
      useDueReminders.setState(({ messages }) => ({ messages: changeMessage(messages, change) })),
    ),
    channelChanges.subscribeMissedChanges(lookAtAllAgain),
    () => useDueReminders.setState({ messages: [] }),
  ]);
