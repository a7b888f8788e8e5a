import { create } from 'zustand';
import type { ChannelMessage } from '#contract/chat/messages.ts';
import { type Check, record, text, validOr } from '#rules/checks.ts';
import { ignoreFailure } from '../../async.ts';
import { hearHub } from '../../hub/hearHub.ts';
import { untilAnswered } from '../../hub/untilAnswered.ts';
import { together } from '../../listeners.ts';
import { notify } from '../../notifications/notify.ts';
import { hearOtherWindows, tellOtherWindows } from '../../platform/otherWindows.ts';
import { api } from '../../requests/api.ts';
import { signedInUserId } from '../../requests/session/signedInUser.ts';
import { serverOfChannel } from '../../servers/serverLists.ts';
import { keepForNextPage } from '../../session/keepForNextPage.ts';
import { parseStored, takeLeft } from '../../storage.ts';
import { channelChanges } from '../messageChanges.ts';
import { changeMessage } from '../messageLists.ts';
import { validMessage, validPage } from '../validMessage.ts';
import { reminderNotification } from './channelNotifications.ts';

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
  tellOtherWindows('reminderAnswered', messageId);
}

export const notificationOfReminder = (message: ChannelMessage) =>
  reminderNotification(message, {
    channelId: message.channelId,
    serverId: serverOfChannel(message.channelId),
  });

/** What was said may have been changed or deleted while the connection was away. */
async function lookAgain({ id, channelId }: ChannelMessage): Promise<void> {
  const thread = await channelChanges.load(() => untilAnswered(() => api.thread(channelId, id)));
  const now = thread.filter(message => message.id === id).map(validMessage);
  useDueReminders.setState(({ messages }) => ({
    messages: messages.flatMap(message => (message.id === id ? now : [message])),
  }));
}

const lookAtAllAgain = (): void => {
  for (const message of useDueReminders.getState().messages)
    void ignoreFailure(lookAgain(message), 'the next connection looks again');
};

const KEY = 'quorvel:dueReminders';
const messages: Check<readonly ChannelMessage[]> = value =>
  Array.isArray(value) ? validPage<ChannelMessage>(value).filter(message => message !== null) : [];
const keptReminders = record({ userId: text(), messages });

/** Keeps them over a reload, for this user only, until they sign out by themselves. Gives the function that ends it. */
function keepReminders(): () => void {
  const userId = signedInUserId();
  const kept = validOr(keptReminders, parseStored(takeLeft(KEY)), null);
  if (kept?.userId === userId) useDueReminders.setState({ messages: kept.messages });
  lookAtAllAgain();
  const write = () => JSON.stringify({ userId, messages: useDueReminders.getState().messages });
  const { onChange, end } = keepForNextPage(KEY, write);
  // They hear of each change of any message.
  const onNew = useDueReminders.subscribe((now, before) => now.messages !== before.messages && onChange());
  return together([end, onNew]);
}

/** The server tells of a reminder once, and then forgets it. Gives the function that ends it. */
export const hearReminders = (): (() => void) =>
  together([
    keepReminders(),
    hearHub({
      ReminderDue({ message: sent }) {
        const message = validMessage(sent);
        useDueReminders.setState({ messages: [...others(message.id), message] });
        notify(notificationOfReminder(message));
      },
    }),
    hearOtherWindows('reminderAnswered', forget),
    channelChanges.hear(change =>
      useDueReminders.setState(({ messages }) => ({ messages: changeMessage(messages, change) })),
    ),
    channelChanges.hearMissed(lookAtAllAgain),
    () => useDueReminders.setState({ messages: [] }),
  ]);
