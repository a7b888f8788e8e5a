import { isDealPost, mentions } from '#rules/mentions.ts';
import { hearHub } from '../../hub/hearHub.ts';
import { together } from '../../listeners.ts';
import { notify } from '../../notices/notify.ts';
import { mayCallUser } from '../../people/blocks.ts';
import { serverOfChannel } from '../../servers/serverLists.ts';
import { useServers } from '../../servers/servers.ts';
import { useAuth } from '../../session/auth.ts';
import { useSettings } from '../../settings/settings.ts';
import { slidingTimers } from '../../slidingTimers.ts';
import { sounds } from '../../sounds/sounds.ts';
import type { ChatParts } from '../chatState.ts';
import { hearChannelTyping } from '../typing.ts';
import { validMessage } from '../validMessage.ts';
import {
  activityNotice,
  botRoleNotice,
  messageNotice,
  reactionNotice,
  tableEntryNotice,
  type Where,
} from './channelNotices.ts';
import { hearReminders } from './reminders.ts';

const SEND_NOTICE_SHOWN_MS = 5_000;

/** What is said in server channels. Gives the function that ends it. */
export const hearChannelMessages = (chat: ChatParts): (() => void) =>
  together([
    hearMessages(chat),
    hearReminders(),
    hearActivityElsewhere(chat),
    hearChangesOfMessages(chat),
    hearChannelTyping(chat),
  ]);

const isMuted = (channelId: string) => useSettings.getState().mutedChannels.includes(channelId);

function whereIs(channelId: string, serverId: string | undefined): Where {
  const server = useServers.getState().servers.find(({ id }) => id === serverId);
  return { channelId, serverId, serverName: server?.name };
}

function hearMessages({ get, set, histories, isOpen, countUnread, readAlong }: ChatParts): () => void {
  const whereKnown = (channelId: string) => whereIs(channelId, serverOfChannel(channelId));

  const noticeShown = slidingTimers(SEND_NOTICE_SHOWN_MS);
  return hearHub({
    MessageReceived: sent => {
      const message = validMessage(sent);
      histories.append(message.channelId, message, isOpen(message.channelId));

      const { user } = useAuth.getState();
      if (!user || !mayCallUser(message.authorId)) return;

      const { channelId } = message;
      const mentioned = mentions(message.content, user);
      const isDeal = isDealPost(message);
      if (channelId === get().activeChannelId) {
        if (mentioned && !isDeal) sounds.mention();
        void readAlong(channelId, message.id);
        return;
      }
      if (isMuted(channelId) && !mentioned && !isDeal) return;
      countUnread(channelId);
      if (!isDeal) notify(messageNotice(message, whereKnown(channelId), mentioned));
    },
    MessageRejected: ({ channelId, reason }) => {
      set({ sendNotice: { channelId, text: reason, at: Date.now() } });
      noticeShown.restart('', () => set({ sendNotice: null }));
    },
    MessageReactionNotification: notice => {
      const isSeen = notice.channelId === get().activeChannelId;
      if (!useAuth.getState().user || !useSettings.getState().reactionNotifications || isSeen) return;
      notify(reactionNotice(notice, whereIs(notice.channelId, notice.serverId)));
    },
  });
}

/** What happened in channels that this connection need not listen to. */
function hearActivityElsewhere({ get, histories, isJoined, countUnread }: ChatParts): () => void {
  const isActive = (channelId: string) => channelId === get().activeChannelId;
  return hearHub({
    ServerActivity: ({ channelId, serverId }) => {
      if (isJoined(channelId) || isMuted(channelId)) return;
      // On its way to the screen, with the others that are loaded.
      const isSeen = isActive(channelId);
      if (!isSeen || !histories.hasNewest(channelId)) countUnread(channelId);
      if (!isSeen) notify(activityNotice(whereIs(channelId, serverId)));
    },
    ChannelTableEntryAdded: entry => {
      if (isActive(entry.channelId) || isMuted(entry.channelId)) return;
      countUnread(entry.channelId);
      notify(tableEntryNotice(entry));
    },
    BotRoleMention: alert => {
      if (useSettings.getState().botNotifications === 'off') return;
      if (isActive(alert.channelId)) sounds.mention();
      else notify(botRoleNotice(alert, whereIs(alert.channelId, alert.serverId)));
    },
  });
}

function hearChangesOfMessages({ histories, pins }: ChatParts): () => void {
  return hearHub({
    MessageEdited: message => histories.change(message.channelId, message.id, validMessage(message)),
    MessageDeleted: ({ channelId, messageId }) => histories.remove(channelId, messageId),
    ReactionsUpdated: ({ channelId, messageId, reactions }) =>
      histories.change(channelId, messageId, { reactions }),
    PollUpdated: ({ channelId, messageId, poll }) => histories.change(channelId, messageId, { poll }),
    MessagePinChanged: ({ channelId, messageId, isPinned }) => {
      histories.change(channelId, messageId, { isPinned });
      void pins.changed(channelId);
    },
  });
}
