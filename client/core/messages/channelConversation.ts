import { useChat } from './chat.ts';
import { chatIn } from './chatIn.ts';
import type { Conversation } from './conversation.ts';
import { unreadAtOpening } from './unread/unreadAtOpening.ts';

/** While somebody writes, others are told at most this often. */
const TYPING_NOTICE_MS = 2_500;

/** A text channel as a conversation. Make it before the channel is marked as read: it remembers what was unread. */
export function channelConversation(channelId: string): Conversation {
  const chat = useChat.getState;
  const unreadIn = () => chat().unread[channelId] ?? 0;
  const unread = unreadAtOpening(unreadIn(), unreadIn, useChat.subscribe);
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
    unreadAtOpening: unread.count,
    open() {
      void chat().join(channelId);
      return unread.until(chat().loadHistory(channelId));
    },
    markUnread: null,
    tellTyping() {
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
