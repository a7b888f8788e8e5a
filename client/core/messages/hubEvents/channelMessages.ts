/*
 * Turns the events of server channels into list changes, unread counts, sounds and notifications.
 * A received message is added to its list first. Sender, active channel, muting, mentions and deal
 * posts then decide, in that order of checks, whether it is handled as visible, counted as unread
 * or announced. Activity in channels that aren't joined takes a shorter path without the message
 * itself, while edits, deletions, reactions, polls and pins are only passed on to the chat. The
 * subscriptions are stopped together.
 */
import { isDealPost, isMentioned } from '#rules/text/mentions.ts';
import { debounce } from '../../async.ts';
import { subscribeHubEvents } from '../../hub/subscribeHubEvents.ts';
import { combineStops } from '../../listeners.ts';
import { notify } from '../../notifications/notify.ts';
import { canNotifyUser } from '../../people/blocks.ts';
import { findServerOfChannel } from '../../servers/serverLists.ts';
import { useServers } from '../../servers/servers.ts';
import { useAuth } from '../../session/auth.ts';
import { useSettings } from '../../settings/settings.ts';
import { sounds } from '../../sounds/sounds.ts';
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

/** Handles the events of server channels. Returns a function that stops it. */
export const subscribeChannelMessages = (chat: ChatParts): (() => void) =>
  combineStops([
    subscribeMessages(chat),
    subscribeReminders(),
    subscribeOtherActivity(chat),
    subscribeMessageChanges(chat),
  ]);

/**
 * Reads the settings for each event, so muting a channel takes effect without subscribing again.
 */
const isMuted = (channelId: string) => useSettings.getState().mutedChannels.includes(channelId);

/**
 * An unknown server leaves `serverName` undefined, and the notification is then built without it.
 */
function getContext(channelId: string, serverId: string | undefined): MessageContext {
  const server = useServers.getState().servers.find(({ id }) => id === serverId);
  return { channelId, serverId, serverName: server?.name };
}

function subscribeMessages({
  get,
  set,
  addMessage,
  findBody,
  showTyping,
  isOpen,
  unread,
}: ChatParts): () => void {
  const findContext = (channelId: string) => getContext(channelId, findServerOfChannel(channelId));

  // All refusals share this timer, and a new one restarts it: after refusals at 0 and 3 seconds,
  // the notice is hidden at 8.
  const hideNotice = debounce(() => set({ sendNotice: null }), SEND_NOTICE_SHOWN_MS);
  return subscribeHubEvents({
    MessageReceived: sent => {
      // Comes before all checks, so that messages from muted channels or blocked people still
      // reach the list, and `findBody` can find the message later.
      const message = addMessage(sent.channelId, sent, isOpen(sent.channelId));

      const { user } = useAuth.getState();
      if (!user || !canNotifyUser(message.authorId)) return;

      const { channelId } = message;
      const mentioned = isMentioned(message.content, user);
      const isDeal = isDealPost(message);
      // The active channel is handled before muting is checked, so a mention there makes a sound
      // even if the channel is muted.
      if (channelId === get().activeId) {
        if (mentioned && !isDeal) sounds.mention();
        void unread.handleVisibleMessage(channelId, message.id);
        return;
      }
      // Mentions and deal posts get past muting. A deal post is then counted as unread, but the
      // next check keeps it from being announced.
      if (isMuted(channelId) && !mentioned && !isDeal) return;
      unread.addUnread(channelId);
      if (isDeal) return;
      // Looked up when a delayed notification is shown, not now: if 'At sevn' is edited to 'At
      // seven' in the meantime, the new text appears.
      const getCurrentBody = () => findBody(channelId, message.id);
      notify({ ...createMessageNotification(message, findContext(channelId), mentioned), getCurrentBody });
    },
    UserTyping: ({ channelId, userId }) => showTyping(channelId, userId),
    MessageRejected: ({ channelId, reason }) => {
      set({ sendNotice: { channelId, text: reason } });
      hideNotice();
    },
    MessageReactionNotification: notice => {
      const isSeen = notice.channelId === get().activeId;
      if (!useAuth.getState().user || !useSettings.getState().reactionNotifications || isSeen) return;
      notify(createReactionNotification(notice, getContext(notice.channelId, notice.serverId)));
    },
  });
}

/** Handles events that also arrive for channels this connection hasn't joined. */
function subscribeOtherActivity({
  get,
  getNewestId,
  isNewestVisible,
  isJoined,
  unread,
}: ChatParts): () => void {
  // The active channel can change between events, so it is read anew each time.
  const isActive = (channelId: string) => channelId === get().activeId;
  return subscribeHubEvents({
    ServerActivity: ({ channelId, serverId }) => {
      // Joined channels get `MessageReceived` for the same message, which would otherwise be
      // counted twice.
      if (isJoined(channelId) || isMuted(channelId)) return;
      // The open channel loads and shows the message itself.
      const isSeen = isActive(channelId);
      // The active channel is counted only while its newest messages are out of view. Other
      // channels are always counted here.
      if (!isSeen || !isNewestVisible(channelId)) unread.addUnread(channelId);
      if (!isSeen) notify(createActivityNotification(getContext(channelId, serverId)));
    },
    ChannelTableEntryAdded: entry => {
      const { channelId } = entry;
      // An entry brings no message id, so the newest loaded message stands for what the user has
      // seen.
      if (isActive(channelId)) void unread.handleVisibleMessage(channelId, getNewestId(channelId));
      else if (!isMuted(channelId)) {
        // Unlike `ServerActivity`, this isn't skipped for joined channels, because no message
        // event reports the entry.
        unread.addUnread(channelId);
        notify(createTableEntryNotification(entry));
      }
    },
    BotRoleMention: alert => {
      // Switching bot notifications off also silences the sound in the active channel.
      if (useSettings.getState().botNotifications === 'off') return;
      if (isActive(alert.channelId)) sounds.mention();
      else notify(createBotRoleNotification(alert, getContext(alert.channelId, alert.serverId)));
    },
  });
}

function subscribeMessageChanges({ histories, change, changePin }: ChatParts): () => void {
  return subscribeHubEvents({
    MessageEdited: message => change(message.channelId, message),
    // Takes effect even if the list isn't loaded: the change is also reported to pages still
    // loading, which may contain the deleted message.
    MessageDeleted: ({ channelId, messageId }) => histories.remove(channelId, messageId),
    // Passes only the changed field, whereas an edit brings the whole message.
    ReactionsUpdated: ({ channelId, messageId, reactions }) =>
      histories.change(channelId, messageId, { reactions }),
    PollUpdated: ({ channelId, messageId, poll }) => histories.change(channelId, messageId, { poll }),
    MessagePinChanged: ({ channelId, messageId, isPinned }) => changePin(channelId, messageId, isPinned),
  });
}
