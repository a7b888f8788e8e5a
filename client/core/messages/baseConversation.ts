import { useChat } from './chat.ts';
import type { ChatsActions, ChatsData } from './chats.ts';
import {
  type ChatRef,
  type Conversation,
  type ConversationState,
  type Message,
  NO_MESSAGES,
  NO_USER_IDS,
} from './conversation.ts';
import { useSocial } from './social.ts';

type Chats = ChatsData<Message> & ChatsActions<Message> & { readonly activeId: string | null };

/** Returns the state of the store for all channels, or for all direct conversations. */
export const getChats = (kind: ChatRef['kind']): Chats =>
  (kind === 'channel' ? useChat : useSocial).getState();

type SpecificParts = 'subscribe' | 'open' | 'markUnread' | 'sendTyping' | 'show' | 'endJump';

/**
 * Creates the part of a `Conversation` that channels and direct conversations have in common. `getSpecificState`
 * returns the part of the state that differs.
 */
export function createBaseConversation(
  { kind, id }: ChatRef,
  getSpecificState: () => Pick<ConversationState, 'refusal' | 'jumpTarget'>,
): Omit<Conversation, SpecificParts> {
  const chats = () => getChats(kind);
  return {
    kind,
    id,
    state() {
      const { messages, historyComplete, typing, pinned } = chats();
      const { connected, ready, isCounted } = useChat.getState();
      return {
        connected,
        // After a lost connection, the unread count may include messages that aren't loaded yet, so
        // it is treated as unknown.
        isCounted: isCounted && (connected || !ready),
        messages: messages[id] ?? NO_MESSAGES,
        isComplete: historyComplete[id] === true,
        typing: typing[id] ?? NO_USER_IDS,
        pinned: pinned[id] ?? null,
        ...getSpecificState(),
      };
    },
    unread: () => chats().unread[id] ?? 0,
    isCurrent: () => chats().isCurrent(id),
    hasNewest: () => chats().hasNewest(id),
    keepLoaded: isKept => chats().keepLoaded(id, isKept),
    markEndVisible: () => chats().markEndVisible(id),
    loadOlder: () => chats().loadOlder(id),
    loadPins: () => chats().loadPins(id),

    send: (...message) => chats().send(id, ...message),
    forward: (...message) => chats().forward(id, ...message),
    edit: (...change) => chats().edit(...change),
    remove: messageId => chats().remove(id, messageId),
    react: (...reaction) => chats().react(...reaction),
    pin: (...change) => chats().pin(...change),
    polls: {
      create: (...poll) => chats().createPoll(id, ...poll),
      vote: (...vote) => chats().votePoll(...vote),
      addOption: (...option) => chats().addPollOption(...option),
      end: pollId => chats().endPoll(pollId),
      edit: null,
    },
  };
}
