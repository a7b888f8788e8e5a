import { BUZZ_MIME } from '#contract/talk/direct.ts';
import { isSettledCall } from '#rules/isSettledCall.ts';
import { messagePreview } from '#rules/messagePreview.ts';
import { hearHub } from '../../hub/hearHub.ts';
import { together } from '../../listeners.ts';
import { shownConversation } from '../../notices/focus.ts';
import { notify } from '../../notices/notify.ts';
import { mayCallUser } from '../../people/blocks.ts';
import { useAuth } from '../../session/auth.ts';
import { useSettings } from '../../settings/settings.ts';
import type { SocialParts } from '../socialState.ts';
import { hearDirectTyping } from '../typing.ts';
import { validMessage } from '../validMessage.ts';

/** What is said in one conversation is told together. */
export const groupOfConversation = (conversationId: string) => `dm:${conversationId}`;

/** What is said in direct conversations. Gives the function that ends it. */
export const hearDirectMessages = (social: SocialParts): (() => void) =>
  together([hearMessages(social), hearChangesOfMessages(social), hearDirectTyping(social)]);

function hearMessages(social: SocialParts): () => void {
  const { get, histories, isSeen, countUnread, readAlong, reloadConversations } = social;
  return hearHub({
    DirectMessageReceived: sent => {
      const message = validMessage(sent);
      const { conversationId, content, attachmentType, attachmentUrl, systemType } = message;
      const isActive = conversationId === get().activeConvoId;
      histories.append(conversationId, message, isActive);

      if (mayCallUser(message.authorId)) {
        const isMuted = useSettings.getState().mutedChannels.includes(conversationId);
        if (isSeen(conversationId)) {
          void readAlong(conversationId, message.id);
        } else if (!isMuted) {
          // A buzz and a call speak for themselves.
          if (attachmentType !== BUZZ_MIME && !systemType) {
            const other = get().conversations.find(({ id }) => id === conversationId)?.user;
            const title = other?.displayName ?? 'New message';
            notify({
              title,
              body: messagePreview(content, attachmentUrl !== null),
              kind: 'message',
              isMessage: true,
              target: { type: 'dm', conversationId },
              groupKey: groupOfConversation(conversationId),
              groupLabel: title,
            });
          }
          if (conversationId !== shownConversation() && !isSettledCall(message)) countUnread(conversationId);
        }
      }
      void reloadConversations();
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

function hearChangesOfMessages(social: SocialParts): () => void {
  const { get, histories, pins, showBackground, reloadConversations } = social;
  /** The list of conversations quotes the newest message of each. */
  const isQuoted = (conversationId: string, messageId: number) =>
    messageId >= (get().dmMessages[conversationId]?.at(-1)?.id ?? 0);
  return hearHub({
    DirectMessageEdited: message => {
      histories.change(message.conversationId, message.id, validMessage(message));
      if (isQuoted(message.conversationId, message.id)) void reloadConversations();
    },
    DirectMessageDeleted: ({ conversationId, messageId }) => {
      const wasQuoted = isQuoted(conversationId, messageId);
      histories.remove(conversationId, messageId);
      if (wasQuoted) void reloadConversations();
    },
    DirectReactionsUpdated: ({ conversationId, messageId, reactions }) =>
      histories.change(conversationId, messageId, { reactions }),
    DirectPollUpdated: ({ conversationId, messageId, poll }) =>
      histories.change(conversationId, messageId, { poll }),
    DirectPinChanged: ({ conversationId, messageId, isPinned }) => {
      histories.change(conversationId, messageId, { isPinned });
      void pins.changed(conversationId);
    },
    ConversationUpdated: ({ conversationId, backgroundUrl }) => showBackground(conversationId, backgroundUrl),
  });
}
