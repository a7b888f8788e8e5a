import type { OutgoingAttachment } from '#contract/chat/messages.ts';
import { retryAcrossConnections } from '#core/hub/retryUntilAnswered.ts';
import { getChats } from '#core/messages/baseConversation.ts';
import { useChat } from '#core/messages/chat.ts';
import type { ChatRef, Conversation, Message } from '#core/messages/conversation.ts';
import { Failure, UNREACHABLE_TEXT } from '#core/requests/failure.ts';
import { useAuth } from '#core/session/auth.ts';

/**
 * Returns the newest message's id, to tell a new message from older ones with the same text. Rejects if the conversation
 * can't be loaded.
 */
export async function loadNewestId(conversation: Conversation): Promise<number> {
  const { messages, isComplete } = conversation.state();
  const isUnknown = messages.length === 0 && !isComplete && (await conversation.open()) === false;
  if (isUnknown) throw new Failure('unsent', UNREACHABLE_TEXT);
  return conversation.state().messages.at(-1)?.id ?? 0;
}

/**
 * Loads the user's own messages back to the first one that `isOlder`. Rejects while offline: messages that are on their way can
 * still arrive until there is a new connection.
 */
export async function loadOwnMessages({ kind, id }: ChatRef, isOlder: (message: Message) => boolean) {
  if (!useChat.getState().connected) throw new Failure('unsent', UNREACHABLE_TEXT);
  const userId = useAuth.getState().user?.id;
  return (await getChats(kind).since(id, isOlder)).filter(({ authorId }) => authorId === userId);
}

type SentMessage = {
  readonly text: string;
  /** Only compared if it is known. */
  readonly attachment?: Pick<OutgoingAttachment, 'url'> | null;
};

/** True if a posted message is the one that was sent. */
export const isSameMessage = (
  { content, attachmentUrl }: Pick<Message, 'content' | 'attachmentUrl'>,
  { text, attachment }: SentMessage,
): boolean =>
  content === text && (attachment === undefined || (attachment?.url ?? null) === (attachmentUrl ?? null));

/**
 * Returns whether a message was posted although its response was lost. `after` is the newest message's id before it was sent.
 * Waits for the next connection.
 */
export const wasPosted = (chat: ChatRef, after: number, sent: SentMessage): Promise<boolean> =>
  retryAcrossConnections(async () =>
    (await loadOwnMessages(chat, ({ id }) => id <= after)).some(message => isSameMessage(message, sent)),
  );
