import { useChat } from './chat.ts';
import { type Conversation, NO_MESSAGES, NOBODY } from './conversation.ts';
import { unreadAtOpening } from './unreadAtOpening.ts';

/** Whoever writes tells so at most this often. */
const TYPING_NOTICE_MS = 2_500;

/** A text channel as a conversation. Make it before the channel is marked as read: it remembers what was unread. */
export function channelConversation(channelId: string): Conversation {
  const chat = useChat.getState;
  const unreadIn = () => chat().unread[channelId] ?? 0;
  const unread = unreadAtOpening(unreadIn(), unreadIn, useChat.subscribe);
  let toldTypingAt = Number.NEGATIVE_INFINITY;
  return {
    kind: 'channel',
    id: channelId,
    unreadAtOpening: unread.count,

    state() {
      const { connected, messages, historyComplete, typing, pinned, sendNotice, jumpTarget } = chat();
      return {
        connected,
        messages: messages[channelId] ?? NO_MESSAGES,
        isComplete: historyComplete[channelId] === true,
        typing: typing[channelId] ?? NOBODY,
        pinned: pinned[channelId] ?? null,
        refusal: sendNotice?.channelId === channelId ? sendNotice.text : '',
        jumpTarget: jumpTarget?.channelId === channelId ? jumpTarget.messageId : null,
      };
    },
    subscribe: onChange => useChat.subscribe(onChange),
    isCurrent: () => chat().isCurrent(channelId),
    hold: isHeld => chat().holdHistory(channelId, isHeld),
    open() {
      void chat().join(channelId);
      return unread.until(chat().loadHistory(channelId));
    },
    loadOlder: () => chat().loadOlder(channelId),

    send: (...message) => chat().send(channelId, ...message),
    forward: (...message) => chat().forward(channelId, ...message),
    edit: (...change) => chat().edit(...change),
    remove: messageId => chat().remove(channelId, messageId),
    react: (messageId, emoji, isMine) =>
      isMine ? chat().removeReaction(messageId, emoji) : chat().addReaction(messageId, emoji),

    pin: (...change) => chat().pin(...change),
    loadPins: () => chat().loadPins(channelId),
    markUnread: null,
    tellTyping() {
      const now = performance.now();
      if (now - toldTypingAt < TYPING_NOTICE_MS) return;
      toldTypingAt = now;
      void chat().notifyTyping(channelId);
    },
    show: messageId => chat().setJumpTarget({ channelId, messageId }),
    endJump() {
      // Another channel's is still to come.
      if (chat().jumpTarget?.channelId === channelId) chat().setJumpTarget(null);
    },
    polls: {
      create: (...poll) => chat().createPoll(channelId, ...poll),
      vote: (...vote) => chat().votePoll(...vote),
      addOption: (...option) => chat().addPollOption(...option),
      end: pollId => chat().endPoll(pollId),
      edit: (...change) => chat().editPoll(...change),
    },
  };
}
