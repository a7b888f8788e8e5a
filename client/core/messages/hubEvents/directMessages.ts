import { BUZZ_MIME } from '#contract/chat/direct.ts';
import { isSettledCall } from '#rules/isSettledCall.ts';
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

/** Notifications of one conversation are grouped. */
export const getConversationGroupKey = (conversationId: string) => `dm:${conversationId}`;

/** What is said in direct conversations. Gives the function that ends it. */
export const subscribeDirectMessages = (social: SocialParts): (() => void) =>
  combineStops([subscribeMessages(social), subscribeMessageChanges(social)]);

function subscribeMessages(social: SocialParts): () => void {
  const { get, take, bodyOf, typing, unread, isSeen, showsNewest } = social;
  const otherIn = (conversationId: string) =>
    conversationsNow().find(({ id }) => id === conversationId)?.user;
  return subscribeHubEvents({
    DirectMessageReceived: sent => {
      const message = take(sent.conversationId, sent, sent.conversationId === get().activeId);
      const { conversationId, attachmentType, systemType } = message;

      const isHere = isSeen(conversationId);
      if (canNotifyUser(message.authorId)) {
        const isMuted = useSettings.getState().mutedChannels.includes(conversationId);
        if (isHere && showsNewest(conversationId)) {
          void unread.readAlong(conversationId, message.id);
        } else if (!isMuted) {
          // A buzz and a call have notifications of their own.
          if (!isHere && attachmentType !== BUZZ_MIME && !systemType) {
            // The conversation may have begun with these words.
            const author = otherIn(conversationId) ?? friendsNow().find(({ id }) => id === message.authorId);
            const title = author?.displayName ?? 'New message';
            notify({
              title,
              body: getMessageBody(message),
              bodyNow: () => bodyOf(conversationId, message.id),
              kind: 'message',
              isMessage: true,
              target: { type: 'dm', conversationId },
              groupKey: getConversationGroupKey(conversationId),
              groupLabel: title,
            });
          }
          if (!isSettledCall(message)) unread.raise(conversationId);
        }
      }
    },
    // Only the other one's writing is told, and a new conversation is known only after its first words.
    DirectTyping({ conversationId }) {
      const writer = otherIn(conversationId);
      if (writer) typing(conversationId, writer.id);
    },
    DirectMessageReactionNotification: ({ conversationId, reactorName, emoji, preview }) => {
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
