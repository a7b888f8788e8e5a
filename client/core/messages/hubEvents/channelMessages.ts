import { isDealPost, isMentioned } from '#rules/text/mentions.ts';
import { createIdleTimers } from '../../async.ts';
import { subscribeHubEvents } from '../../hub/subscribeHubEvents.ts';
import { combineStops } from '../../listeners.ts';
import { notify, playAlert } from '../../notifications/notify.ts';
import { canNotifyUser } from '../../people/blocks.ts';
import { findServerOfChannel } from '../../servers/serverLists.ts';
import { useServers } from '../../servers/servers.ts';
import { useAuth } from '../../session/auth.ts';
import { useSettings } from '../../settings/settings.ts';
import type { ChatParts } from '../chatState.ts';
import {
  createActivityNotification,
  createBotRoleNotification,
  createMessageNotification,
  createReactionNotification,
  createTableEntryNotification,
  type MessageContext,
} from './channelNotifications.ts';
import { subscribeReminders } from './reminders.ts';

const SEND_NOTICE_SHOWN_MS = 5_000;

/** What is said in server channels. Gives the function that ends it. */
export const subscribeChannelMessages = (chat: ChatParts): (() => void) =>
  combineStops([
    subscribeMessages(chat),
    subscribeReminders(),
    hearActivityElsewhere(chat),
    subscribeMessageChanges(chat),
  ]);

const isMuted = (channelId: string) => useSettings.getState().mutedChannels.includes(channelId);

function whereIs(channelId: string, serverId: string | undefined): MessageContext {
  const server = useServers.getState().servers.find(({ id }) => id === serverId);
  return { channelId, serverId, serverName: server?.name };
}

function subscribeMessages({ get, set, take, bodyOf, typing, isOpen, unread }: ChatParts): () => void {
  const whereKnown = (channelId: string) => whereIs(channelId, findServerOfChannel(channelId));

  const noticeShown = createIdleTimers(SEND_NOTICE_SHOWN_MS);
  return subscribeHubEvents({
    MessageReceived: sent => {
      const message = take(sent.channelId, sent, isOpen(sent.channelId));

      const { user } = useAuth.getState();
      if (!user || !canNotifyUser(message.authorId)) return;

      const { channelId } = message;
      const mentioned = isMentioned(message.content, user);
      const isDeal = isDealPost(message);
      if (channelId === get().activeId) {
        if (mentioned && !isDeal) playAlert('mention');
        void unread.readAlong(channelId, message.id);
        return;
      }
      if (isMuted(channelId) && !mentioned && !isDeal) return;
      unread.raise(channelId);
      if (isDeal) return;
      const bodyNow = () => bodyOf(channelId, message.id);
      notify({ ...createMessageNotification(message, whereKnown(channelId), mentioned), bodyNow });
    },
    UserTyping: ({ channelId, userId }) => typing(channelId, userId),
    MessageRejected: ({ channelId, reason }) => {
      set({ sendNotice: { channelId, text: reason, at: Date.now() } });
      noticeShown.restart('', () => set({ sendNotice: null }));
    },
    MessageReactionNotification: notice => {
      const isSeen = notice.channelId === get().activeId;
      if (!useAuth.getState().user || !useSettings.getState().reactionNotifications || isSeen) return;
      notify(createReactionNotification(notice, whereIs(notice.channelId, notice.serverId)));
    },
  });
}

/** What happened in channels that this connection need not listen to. */
function hearActivityElsewhere({ get, showsNewest, isJoined, unread }: ChatParts): () => void {
  const isActive = (channelId: string) => channelId === get().activeId;
  return subscribeHubEvents({
    ServerActivity: ({ channelId, serverId }) => {
      if (isJoined(channelId) || isMuted(channelId)) return;
      // The open channel will load and show it.
      const isSeen = isActive(channelId);
      if (!isSeen || !showsNewest(channelId)) unread.raise(channelId);
      if (!isSeen) notify(createActivityNotification(whereIs(channelId, serverId)));
    },
    ChannelTableEntryAdded: entry => {
      if (isActive(entry.channelId) || isMuted(entry.channelId)) return;
      unread.raise(entry.channelId);
      notify(createTableEntryNotification(entry));
    },
    BotRoleMention: alert => {
      if (useSettings.getState().botNotifications === 'off') return;
      if (isActive(alert.channelId)) playAlert('mention');
      else notify(createBotRoleNotification(alert, whereIs(alert.channelId, alert.serverId)));
    },
  });
}

function subscribeMessageChanges({ histories, change, changePin }: ChatParts): () => void {
  return subscribeHubEvents({
    MessageEdited: message => change(message.channelId, message),
    MessageDeleted: ({ channelId, messageId }) => histories.remove(channelId, messageId),
    ReactionsUpdated: ({ channelId, messageId, reactions }) =>
      histories.change(channelId, messageId, { reactions }),
    PollUpdated: ({ channelId, messageId, poll }) => histories.change(channelId, messageId, { poll }),
    MessagePinChanged: ({ channelId, messageId, isPinned }) => changePin(channelId, messageId, isPinned),
  });
}
