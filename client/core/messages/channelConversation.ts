/*
 * Completes the shared conversation base with what differs for a channel, reading and writing the
 * chat store by channel id. Refusals and jump targets that belong to another channel are hidden,
 * so they never show up in this conversation.
 */
import { createBaseConversation } from './baseConversation.ts';
import { useChat } from './chat.ts';
import type { Conversation } from './conversation.ts';

/** Throttles the notifications to others while the user is typing. */
const TYPING_INTERVAL_MS = 2_500;

export function getChannelConversation(channelId: string): Conversation {
  const chat = useChat.getState;
  // Negative infinity lets the first call through. Starting at 0 would swallow typing in the first
  // 2.5 seconds of the page, because `performance.now()` counts from its load.
  let typingSentAt = Number.NEGATIVE_INFINITY;
  const base = createBaseConversation({ kind: 'channel', id: channelId }, () => {
    const { sendNotice, jumpTarget } = chat();
    return {
      refusal: sendNotice?.channelId === channelId ? sendNotice.text : '',
      jumpTarget: jumpTarget?.channelId === channelId ? jumpTarget.messageId : null,
    };
  });
  return {
    ...base,
    subscribe: onChange => useChat.subscribe(onChange),
    open() {
      void chat().join(channelId);
      return chat().loadHistory(channelId);
    },
    markUnread: null,
    sendTyping() {
      const now = performance.now();
      if (now - typingSentAt < TYPING_INTERVAL_MS) return;
      typingSentAt = now;
      void chat().notifyTyping(channelId);
    },
    show: messageId => chat().setJumpTarget({ channelId, messageId }),
    endJump() {
      // A pending jump to another channel must not be dropped.
      if (chat().jumpTarget?.channelId === channelId) chat().setJumpTarget(null);
    },
    polls: { ...base.polls, edit: (...change) => chat().editPoll(...change) },
  };
}
