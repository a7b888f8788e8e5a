import { createStore } from 'zustand';
import { together } from '../listeners.ts';
import { useChat } from './chat.ts';
import { chatIn } from './chatIn.ts';
import type { Conversation } from './conversation.ts';
import { useSocial } from './social.ts';
import { unreadAtOpening } from './unread/unreadAtOpening.ts';

/** A conversation of two. Select it in `useSocial` first: that is where what was unread is noted. */
export function directConversation(conversationId: string): Conversation {
  const social = useSocial.getState;
  const unreadIn = () => social().unread[conversationId] ?? 0;
  const known = Math.max(social().openUnread[conversationId] ?? 0, unreadIn());
  const unread = unreadAtOpening(known, unreadIn, useSocial.subscribe);
  const jump = createStore<{ readonly target: number | null }>()(() => ({ target: null }));
  const own = () => ({ refusal: '', jumpTarget: jump.getState().target });
  return {
    ...chatIn({ kind: 'direct', id: conversationId }, own),
    subscribe: onChange => together([useSocial, useChat, jump].map(store => store.subscribe(onChange))),
    unreadAtOpening: unread.count,
    open: () => unread.until(social().loadHistory(conversationId)),
    markUnread: messageId => social().markUnread(conversationId, messageId),
    tellTyping: () => void social().notifyTyping(conversationId),
    show: target => jump.setState({ target }),
    endJump: () => jump.setState({ target: null }),
  };
}
