import { isDealPost, mentions } from '#rules/text/mentions.ts';
import { slidingTimers } from '../../async.ts';
import { hearHub } from '../../hub/hearHub.ts';
import { together } from '../../listeners.ts';
import { notify, soundAlert } from '../../notifications/notify.ts';
import { mayCallUser } from '../../people/blocks.ts';
import { serverOfChannel } from '../../servers/serverLists.ts';
import { useServers } from '../../servers/servers.ts';
import { useAuth } from '../../session/auth.ts';
import { useSettings } from '../../settings/settings.ts';
import type { ChatParts } from '../chatState.ts';
import {
  activityNotification,
  botRoleNotification,
  messageNotification,
  reactionNotification,
  tableEntryNotification,
  type Where,
} from './channelNotifications.ts';
import { hearReminders } from './reminders.ts';

const SEND_NOTICE_SHOWN_MS = 5_000;

/** What is said in server channels. Gives the function that ends it. */
export const hearChannelMessages = (chat: ChatParts): (() => void) =>
  together([hearMessages(chat), hearReminders(), hearActivityElsewhere(chat), hearChangesOfMessages(chat)]);

const isMuted = (channelId: string) => useSettings.getState().mutedChannels.includes(channelId);

function whereIs(channelId: string, serverId: string | undefined): Where {
  const server = useServers.getState().servers.find(({ id }) => id === serverId);
  return { channelId, serverId, serverName: server?.name };
}

function hearMessages({ get, set, take, bodyOf, typing, isOpen, unread }: ChatParts): () => void {
  const whereKnown = (channelId: string) => whereIs(channelId, serverOfChannel(channelId));

  const noticeShown = slidingTimers(SEND_NOTICE_SHOWN_MS);
  return hearHub({
    MessageReceived: sent => {
      const message = take(sent.channelId, sent, isOpen(sent.channelId));

      const { user } = useAuth.getState();
      if (!user || !mayCallUser(message.authorId)) return;

      const { channelId } = message;
      const mentioned = mentions(message.content, user);
      const isDeal = isDealPost(message);
      if (channelId === get().activeId) {
        if (mentioned && !isDeal) soundAlert('mention');
        void unread.readAlong(channelId, message.id);
        return;
      }
      if (isMuted(channelId) && !mentioned && !isDeal) return;
      unread.raise(channelId);
      if (isDeal) return;
      const bodyNow = () => bodyOf(channelId, message.id);
      notify({ ...messageNotification(message, whereKnown(channelId), mentioned), bodyNow });
    },
    UserTyping: ({ channelId, userId }) => typing(channelId, userId),
    MessageRejected: ({ channelId, reason }) => {
      set({ sendNotice: { channelId, text: reason, at: Date.now() } });
      noticeShown.restart('', () => set({ sendNotice: null }));
    },
    MessageReactionNotification: notice => {
      const isSeen = notice.channelId === get().activeId;
      if (!useAuth.getState().user || !useSettings.getState().reactionNotifications || isSeen) return;
      notify(reactionNotification(notice, whereIs(notice.channelId, notice.serverId)));
    },
  });
}

/** What happened in channels that this connection need not listen to. */
function hearActivityElsewhere({ get, showsNewest, isJoined, unread }: ChatParts): () => void {
  const isActive = (channelId: string) => channelId === get().activeId;
  return hearHub({
    ServerActivity: ({ channelId, serverId }) => {
      if (isJoined(channelId) || isMuted(channelId)) return;
      // The open channel will load and show it.
      const isSeen = isActive(channelId);
      if (!isSeen || !showsNewest(channelId)) unread.raise(channelId);
      if (!isSeen) notify(activityNotification(whereIs(channelId, serverId)));
    },
    ChannelTableEntryAdded: entry => {
      if (isActive(entry.channelId) || isMuted(entry.channelId)) return;
      unread.raise(entry.channelId);
      notify(tableEntryNotification(entry));
    },
    BotRoleMention: alert => {
      if (useSettings.getState().botNotifications === 'off') return;
      if (isActive(alert.channelId)) soundAlert('mention');
      else notify(botRoleNotification(alert, whereIs(alert.channelId, alert.serverId)));
    },
  });
}

function hearChangesOfMessages({ histories, change, changePin }: ChatParts): () => void {
  return hearHub({
    MessageEdited: message => change(message.channelId, message),
    MessageDeleted: ({ channelId, messageId }) => histories.remove(channelId, messageId),
    ReactionsUpdated: ({ channelId, messageId, reactions }) =>
      histories.change(channelId, messageId, { reactions }),
    PollUpdated: ({ channelId, messageId, poll }) => histories.change(channelId, messageId, { poll }),
    MessagePinChanged: ({ channelId, messageId, isPinned }) => changePin(channelId, messageId, isPinned),
  });
}
