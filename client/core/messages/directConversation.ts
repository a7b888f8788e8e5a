import { createStore } from 'zustand';
import { useChat } from './chat.ts';
import { type Conversation, NO_MESSAGES, NOBODY } from './conversation.ts';
import { useSocial } from './social.ts';
import { unreadAtOpening } from './unreadAtOpening.ts';

/** A conversation of two. Select it in `useSocial` first: that is where what was unread is noted. */
export function directConversation(conversationId: string, otherId: string): Conversation {
  const social = useSocial.getState;
  const otherTypes = [otherId];
  const unreadIn = () => social().unread[conversationId] ?? 0;
  const known = Math.max(social().openUnread[conversationId] ?? 0, unreadIn());
  const unread = unreadAtOpening(known, unreadIn, useSocial.subscribe);
  const jump = createStore<{ readonly target: number | null }>()(() => ({ target: null }));
  return {
    kind: 'direct',
    id: conversationId,
    unreadAtOpening: unread.count,

    state() {
      const { dmMessages, dmHistoryComplete, dmTyping, dmPinned } = social();
      return {
        connected: useChat.getState().connected,
        messages: dmMessages[conversationId] ?? NO_MESSAGES,
        isComplete: dmHistoryComplete[conversationId] === true,
        typing: dmTyping[conversationId] ? otherTypes : NOBODY,
        pinned: dmPinned[conversationId] ?? null,
        refusal: '',
        jumpTarget: jump.getState().target,
      };
    },
    subscribe(onChange) {
      const ends = [useSocial, useChat, jump].map(store => store.subscribe(onChange));
      return () => {
        for (const end of ends) end();
      };
    },
    isCurrent: () => social().isDmCurrent(conversationId),
    hold: isHeld => social().holdDmHistory(conversationId, isHeld),
    open: () => unread.until(social().loadDmHistory(conversationId)),
    loadOlder: () => social().loadOlderDm(conversationId),

    send: (...message) => social().sendDm(conversationId, ...message),
    forward: (...message) => social().forwardDm(conversationId, ...message),
    edit: (...change) => social().editDm(...change),
    remove: messageId => social().deleteDm(conversationId, messageId),
    react: (messageId, emoji, isMine) => social().toggleDmReaction(messageId, emoji, isMine),

    pin: (...change) => social().pinDm(...change),
    loadPins: () => social().loadDmPins(conversationId),
    markUnread: messageId => social().markDmUnread(conversationId, messageId),
    tellTyping: () => void social().notifyDmTyping(conversationId),
    show: target => jump.setState({ target }),
    endJump: () => jump.setState({ target: null }),
    polls: {
      create: (...poll) => social().createDmPoll(conversationId, ...poll),
      vote: (...vote) => social().voteDmPoll(...vote),
      addOption: (...option) => social().addDmPollOption(...option),
      end: pollId => social().endDmPoll(pollId),
      edit: null,
    },
  };
}
