import { messagePreview } from '#rules/messagePreview.ts';
import type { ChatHub } from '../../hub/chatHub.ts';
import { isChatVisible } from '../../notices/focus.ts';
import { notify } from '../../notices/notify.ts';
import { useAuth } from '../../session/auth.ts';
import { useSettings } from '../../settings/settings.ts';
import type { SocialParts } from '../socialState.ts';
import { typingTimers } from '../typingTimers.ts';

/** What is said in direct conversations. */
export function hearDirectMessages(hub: ChatHub, social: SocialParts): void {
  hearMessages(hub, social);
  hearChangesOfMessages(hub, social);
  hearTyping(hub, social);
}

function hearMessages(hub: ChatHub, social: SocialParts): void {
  const { get, histories, isSeen, countUnread, reloadConversations } = social;

  hub.on('DirectMessageReceived', message => {
    const { conversationId, content, attachmentType, attachmentUrl, systemType } = message;
    const isActive = conversationId === get().activeConvoId;
    histories.append(conversationId, message, isActive);

    if (message.authorId !== useAuth.getState().user?.id) {
      const isMuted = useSettings.getState().mutedChannels.includes(conversationId);
      if (isSeen(conversationId)) {
        void get().markRead(conversationId);
      } else if (!isMuted) {
        // A buzz and a call speak for themselves.
        if (attachmentType !== 'application/quorvel.buzz' && !systemType) {
          const other = get().conversations.find(({ id }) => id === conversationId)?.user;
          const title = other?.displayName ?? 'New message';
          notify({
            title,
            body: messagePreview(content, attachmentUrl !== null),
            kind: 'message',
            target: { type: 'dm', conversationId },
            groupKey: `dm:${conversationId}`,
            groupLabel: title,
          });
        }
        if (!isActive || !isChatVisible()) countUnread(conversationId);
      }
    }
    void reloadConversations();
  });

  hub.on('DirectMessageReactionNotification', ({ conversationId, reactorName, emoji, preview }) => {
    if (!useAuth.getState().user || !useSettings.getState().reactionNotifications || isSeen(conversationId))
      return;
    notify({
      title: `${reactorName} reacted ${emoji}`,
      body: preview || 'Reacted to your message',
      kind: 'notify',
      target: { type: 'dm', conversationId },
    });
  });
}

function hearChangesOfMessages(hub: ChatHub, { get, histories, showBackground }: SocialParts): void {
  hub.on('DirectMessageEdited', message => histories.change(message.conversationId, message.id, message));
  hub.on('DirectMessageDeleted', ({ conversationId, messageId }) =>
    histories.remove(conversationId, messageId),
  );
  hub.on('DirectReactionsUpdated', ({ conversationId, messageId, reactions }) =>
    histories.change(conversationId, messageId, { reactions }),
  );
  hub.on('DirectPollUpdated', ({ conversationId, messageId, poll }) =>
    histories.change(conversationId, messageId, { poll }),
  );
  hub.on('DirectPinChanged', ({ conversationId, messageId, isPinned }) => {
    histories.change(conversationId, messageId, { isPinned });
    if (get().dmPinned[conversationId]) void get().loadDmPins(conversationId);
  });
  hub.on('ConversationUpdated', ({ conversationId, backgroundUrl }) =>
    showBackground(conversationId, backgroundUrl),
  );
}

function hearTyping(hub: ChatHub, { get, set }: SocialParts): void {
  const shown = typingTimers();
  const show = (conversationId: string, isTyping: boolean) => {
    if (isTyping !== (get().dmTyping[conversationId] ?? false)) {
      set({ dmTyping: { ...get().dmTyping, [conversationId]: isTyping } });
    }
  };

  hub.on('DirectTyping', ({ conversationId }) => {
    show(conversationId, true);
    shown.restart(conversationId, () => show(conversationId, false));
  });
  hub.on('DirectMessageReceived', ({ conversationId, authorId }) => {
    if (authorId === useAuth.getState().user?.id) return;
    shown.cancel(conversationId);
    show(conversationId, false);
  });
}
