/*
 * Feeds the server's events about direct conversations into the social state, and decides which of
 * them notify the user. One subscription handles new messages, typing and reactions to the user's
 * messages; the other applies later changes to messages that are already stored. A new message is
 * stored first. Then whether its author may notify, whether the conversation is on screen and
 * whether it is muted decide between marking it as seen, notifying and counting it as unread.
 */
import { BUZZ_MIME } from '#contract/chat/direct.ts';
import { getMessageBody } from '#rules/text/messagePreview.ts';
import { subscribeHubEvents } from '../../hub/subscribeHubEvents.ts';
import { combineStops } from '../../listeners.ts';
import { notify } from '../../notifications/notify.ts';
import { canNotifyUser } from '../../people/blocks.ts';
import { friendsNow } from '../../people/friends.ts';
import { useAuth } from '../../session/auth.ts';
import { useSettings } from '../../settings/settings.ts';
import { conversationsNow } from '../conversations.ts';
import type { SocialParts } from '../socialState.ts';
import { countsAsUnread } from '../unread/countsAsUnread.ts';

/** Notifications with the same key are grouped. */
export const getConversationGroupKey = (conversationId: string) => `dm:${conversationId}`;

/** Handles the events of direct conversations. Returns a function that stops it. */
export const subscribeDirectMessages = (social: SocialParts): (() => void) =>
  combineStops([subscribeMessages(social), subscribeMessageChanges(social)]);

function subscribeMessages(social: SocialParts): () => void {
  const { get, addMessage, findBody, showTyping, unread, isSeen, isNewestVisible } = social;
  // Looks in the current list on each call, so a conversation that was added after subscribing is
  // found. The result is undefined while it isn't listed.
  const getOther = (conversationId: string) =>
    conversationsNow().find(({ id }) => id === conversationId)?.user;
  return subscribeHubEvents({
    DirectMessageReceived: sent => {
      // Storing comes before the checks below, so a message whose author may not notify is still
      // added to the history. The code after this uses the returned message, not the one that was
      // sent.
      const message = addMessage(sent.conversationId, sent, sent.conversationId === get().activeId);
      const { conversationId, attachmentType, systemType } = message;

      const isVisible = isSeen(conversationId);
      if (canNotifyUser(message.authorId)) {
        const isMuted = useSettings.getState().mutedChannels.includes(conversationId);
        // Three outcomes: if the newest message is in view, the new one goes to the unread
        // handling without a notification. If the conversation is on screen but scrolled up, it
        // can only count as unread. If it isn't on screen, it can do both. Muting rules out the
        // last two.
        if (isVisible && isNewestVisible(conversationId)) {
          void unread.handleVisibleMessage(conversationId, message.id);
        } else if (!isMuted) {
          // Buzzes and calls have their own notifications.
          if (!isVisible && attachmentType !== BUZZ_MIME && !systemType) {
            // This may be the first message of a new conversation, which isn't in the list yet.
            const author = getOther(conversationId) ?? friendsNow().find(({ id }) => id === message.authorId);
            const title = author?.displayName ?? 'New message';
            notify({
              title,
              body: getMessageBody(message),
              // Looks the text up by id when called, so it can differ from the body above if the
              // message has changed since.
              getCurrentBody: () => findBody(conversationId, message.id),
              kind: 'message',
              isMessage: true,
              target: { type: 'dm', conversationId },
              groupKey: getConversationGroupKey(conversationId),
              groupLabel: title,
            });
          }
          // Outside the condition above, so buzzes and system messages can still count as unread
          // although they aren't notified here.
          if (countsAsUnread(message)) unread.addUnread(conversationId);
        }
      }
    },
    // This event doesn't name anyone, because only the other person can be typing. A new conversation is in the list
    // only after its first message.
    DirectTyping({ conversationId }) {
      const writer = getOther(conversationId);
      if (writer) showTyping(conversationId, writer.id);
    },
    DirectMessageReactionNotification: ({ conversationId, reactorName, emoji, preview }) => {
      // Nothing is shown when signed out, when reaction notifications are turned off, or while the
      // conversation is on screen.
      if (!useAuth.getState().user || !useSettings.getState().reactionNotifications || isSeen(conversationId))
        return;
      notify({
        title: `${reactorName} reacted ${emoji}`,
        body: preview || 'Reacted to your message',
        kind: 'notify',
        target: { type: 'dm', conversationId },
      });
    },
  });
}

/**
 * An edit carries the whole message and goes through the shared change function. Reactions and
 * polls replace just their own field, so the rest of the stored message stays as it is.
 */
function subscribeMessageChanges(social: SocialParts): () => void {
  const { histories, change, changePin } = social;
  return subscribeHubEvents({
    DirectMessageEdited: message => change(message.conversationId, message),
    DirectMessageDeleted: ({ conversationId, messageId }) => histories.remove(conversationId, messageId),
    DirectReactionsUpdated: ({ conversationId, messageId, reactions }) =>
      histories.change(conversationId, messageId, { reactions }),
    DirectPollUpdated: ({ conversationId, messageId, poll }) =>
      histories.change(conversationId, messageId, { poll }),
    DirectPinChanged: ({ conversationId, messageId, isPinned }) =>
      changePin(conversationId, messageId, isPinned),
  });
}
