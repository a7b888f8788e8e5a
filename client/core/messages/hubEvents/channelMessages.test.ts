// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { ChannelMessage } from '#contract/chat/messages.ts';
import type { User } from '#contract/people/session.ts';
import { getHub, stopHub } from '../../hub/chatHub.ts';
import { api } from '../../requests/api.ts';
import { useAuth } from '../../session/auth.ts';
import { useSettings } from '../../settings/settings.ts';
import { desktopNotifications } from '../../testing/desktopNotifications.ts';
import { captureHandlers } from '../../testing/hubEvents.ts';
import { useChat } from '../chat.ts';
import { createChats } from '../chats.ts';
import { channelChanges } from '../messageChanges.ts';
import { subscribeChannelMessages } from './channelMessages.ts';
import { dismissReminder, useDueReminders } from './reminders.ts';

let emit: ReturnType<typeof captureHandlers>;
const state = () => useChat.getState();
/**
 * Titles of the notifications in the order they were shown.
 */
let shown: string[];
let leavePage: () => void;

beforeEach(() => {
  vi.useFakeTimers();
  emit = captureHandlers(getHub());
  const store = { get: useChat.getState, set: useChat.setState };
  const chats = createChats({
    ...store,
    // The server has no messages, so whatever a list contains came from an emitted event.
    request: async () => [],
    requestPins: async () => [],
    sendReadMark: async () => undefined,
    onNewestLoaded: () => undefined,
    changes: channelChanges,
    hasThreads: true,
  });
  leavePage = subscribeChannelMessages({
    ...chats,
    ...store,
    // Only 'films' counts as joined. `ServerActivity` is therefore ignored for 'films' but handled
    // for 'garden'.
    isJoined: channelId => channelId === 'films',
    isOpen: () => false,
  });
  shown = [];
  globalThis.quorvel = { notifications: { show: ({ title }) => shown.push(title ?? '') } };
  window.dispatchEvent(new Event('blur'));
});
afterEach(async () => {
  leavePage();
  await stopHub();
  vi.useRealTimers();
  vi.restoreAllMocks();
  // The settings store outlives a test. Without the reset, `notifyMentionsOnly` or switched-off
  // bot notifications would carry over into the next one.
  useSettings.getState().reset();
  globalThis.quorvel = undefined;
});

test('shows a refusal for five seconds, and a second one for five more', () => {
  emit('MessageRejected', { channelId: 'films', reason: 'Slow mode' });
  vi.advanceTimersByTime(3_000);
  emit('MessageRejected', { channelId: 'films', reason: 'Still slow mode' });
  // The clock is now at 7.9 seconds, past the 5 seconds of the first refusal. The second one, at 3
  // seconds, restarted the wait, so the notice goes at 8 seconds.
  vi.advanceTimersByTime(4_900);
  expect(state().sendNotice?.text).toBe('Still slow mode');
  vi.advanceTimersByTime(100);
  expect(state().sendNotice).toBeNull();
});

test('ignores the activity event of a joined channel, but not new entries in its table', () => {
  const films = { serverId: 'home', channelId: 'films' };
  // A joined channel receives the message itself, so counting this event as well would count the
  // message twice.
  emit('ServerActivity', films);
  expect([state().unread, shown]).toEqual([{}, []]);
  // Table entries have no such second event, so they count in joined channels too. With
  // `serverName` null, the title ends with the channel.
  emit('ChannelTableEntryAdded', {
    ...films,
    channelName: 'films',
    serverName: null,
    authorName: 'Sam',
    entryTitle: null,
  });
  expect([state().unread, shown]).toEqual([{ films: 1 }, ['Sam added an entry · films']]);
});

test('drops the pending notifications of a channel that is marked as read', () => {
  vi.spyOn(api, 'history').mockResolvedValue([]);
  // The first event is shown at once, and the other two are held back. They would be due within
  // the 4 seconds below.
  for (let count = 0; count < 3; count += 1)
    emit('ServerActivity', { serverId: 'home', channelId: 'garden' });
  // Advancing the fake clock is synchronous, so no awaited step of this call can finish before it.
  // The pending notifications must be dropped in the part that runs immediately.
  void state().markChannelAsRead('garden');
  vi.advanceTimersByTime(4_000);
  expect(shown).toEqual(['New message']);
});

test('shows a reminder even if the user only wants mentions, and keeps it until the user dismisses it', () => {
  // The reminder's text mentions nobody, so this setting would be a reason to hide it if reminders
  // were treated like messages.
  useSettings.getState().update({ notifyMentionsOnly: true });
  const message = {
    id: 7,
    channelId: 'films',
    authorDisplayName: 'Sam',
    content: 'The tickets',
    attachmentUrl: null,
  };
  emit('ReminderDue', { message: message as ChannelMessage });
  expect(shown).toEqual(['Reminder from Sam']);
  // Reads the store on each call, so the same function shows the state before and after the
  // dismissal.
  const due = () => useDueReminders.getState().messages.map(({ content }) => content);
  expect(due()).toEqual(['The tickets']);
  dismissReminder(7);
  expect(due()).toEqual([]);
});

test('shows a delayed notification with the edited text, and none for a deleted message', () => {
  // `MessageReceived` adds the message but stops before notifying if nobody is signed in.
  useAuth.setState({ user: { id: 'maya', userName: 'maya', displayName: 'Maya' } as User });
  const notifications = desktopNotifications();
  const receive = (id: number, content: string) => {
    const message = { id, channelId: 'films', authorId: 'sam', authorDisplayName: 'Sam', content };
    return { ...message, attachmentUrl: null } as ChannelMessage;
  };
  emit('MessageReceived', receive(1, 'Soup?'));
  emit('MessageReceived', receive(2, 'The key is under the pot'));
  // Message 2 is deleted while its notification waits, so its body can no longer be found and
  // nothing is shown for it.
  emit('MessageDeleted', { channelId: 'films', messageId: 2 });
  vi.advanceTimersByTime(4_000);
  emit('MessageReceived', receive(3, 'Pie?'));
  emit('MessageReceived', receive(4, 'At sevn'));
  // Message 4 waits behind message 3, which was shown at once. Its body is looked up only when it
  // is due, so the corrected text appears.
  emit('MessageEdited', receive(4, 'At seven'));
  vi.advanceTimersByTime(4_000);
  expect(notifications).toEqual(['Sam: Soup?', 'Sam: Pie?', 'Sam: At seven']);
});

test('shows alerts about free games according to the bot setting', () => {
  const alert = { serverId: 'home', channelId: 'games', roleName: 'Epic', source: 'epic', content: 'Portal' };
  emit('BotRoleMention', alert);
  // The repeated alert adds no second title, even after the waiting time.
  emit('BotRoleMention', alert);
  vi.advanceTimersByTime(4_000);
  expect(shown).toEqual(['Free Games · Epic']);
  useSettings.getState().update({ botNotifications: 'off' });
  // With the setting off, the handler returns before it notifies, so the count stays at 1.
  emit('BotRoleMention', alert);
  vi.advanceTimersByTime(4_000);
  expect(shown).toHaveLength(1);
});
