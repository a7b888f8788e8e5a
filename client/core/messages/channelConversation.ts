import { useChat } from './chat.ts';
import { chatIn } from './chatIn.ts';
import type { Conversation } from './conversation.ts';

/** While somebody writes, others are told at most this often. */
const TYPING_NOTICE_MS = 2_500;

/** A text channel as a conversation. */
export function getChannelConversation(channelId: string): Conversation {
  const chat = useChat.getState;
  let toldTypingAt = Number.NEGATIVE_INFINITY;
  const common = chatIn({ kind: 'channel', id: channelId }, () => {
    const { sendNotice, jumpTarget } = chat();
    return {
      refusal: sendNotice?.channelId === channelId ? sendNotice.text : '',
      jumpTarget: jumpTarget?.channelId === channelId ? jumpTarget.messageId : null,
    };
  });
  return {
    ...common,
    subscribe: onChange => useChat.subscribe(onChange),
    open() {
      void chat().join(channelId);
      return chat().loadHistory(channelId);
    },
    markUnread: null,
    sendTyping() {
      const now = performance.now();
      if (now - toldTypingAt < TYPING_NOTICE_MS) return;
      toldTypingAt = now;
      void chat().notifyTyping(channelId);
    },
    show: messageId => chat().setJumpTarget({ channelId, messageId }),
    endJump() {
      // A jump to another channel stays.
      if (chat().jumpTarget?.channelId === channelId) chat().setJumpTarget(null);
    },
    polls: { ...common.polls, edit: (...change) => chat().editPoll(...change) },
  };
}
