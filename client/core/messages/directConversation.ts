/*
 * Adapts one direct conversation to the interface of the message views: loading, unread marks and
 * typing go to the social store, while the jump target stays in a store of its own.
 */
import { createStore } from 'zustand';
import { combineStops } from '../listeners.ts';
import { createBaseConversation } from './baseConversation.ts';
import { useChat } from './chat.ts';
import type { Conversation } from './conversation.ts';
import { useSocial } from './social.ts';

export function getDirectConversation(conversationId: string): Conversation {
  const social = useSocial.getState;
  // Each call creates a new store, so a jump reaches only views that use the same returned object.
  const jump = createStore<{ readonly target: number | null }>()(() => ({ target: null }));
  return {
    ...createBaseConversation({ kind: 'direct', id: conversationId }, () => ({
      refusal: '',
      jumpTarget: jump.getState().target,
    })),
    // `jump` is included because `show` and `endJump` change no other store.
    subscribe: onChange => combineStops([useSocial, useChat, jump].map(store => store.subscribe(onChange))),
    open: () => social().loadHistory(conversationId),
    markUnread: messageId => social().markUnread(conversationId, messageId),
    sendTyping: () => void social().notifyTyping(conversationId),
    show: target => jump.setState({ target }),
    endJump: () => jump.setState({ target: null }),
  };
}
