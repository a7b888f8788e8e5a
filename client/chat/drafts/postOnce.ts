import type { OutgoingAttachment } from '#contract/chat/messages.ts';
import { getHub, waitForConnection } from '#core/hub/chatHub.ts';
import { retryUntilAnswered } from '#core/hub/retryUntilAnswered.ts';
import { getChats } from '#core/messages/baseConversation.ts';
import { useChat } from '#core/messages/chat.ts';
import type { Conversation } from '#core/messages/conversation.ts';
import { getMediaUrl } from '#core/platform/origins.ts';
import { Failure, getFailureKind, isRefused, UNREACHABLE_TEXT } from '#core/requests/failure.ts';
import { useAuth } from '#core/session/auth.ts';
import type { OutboxMessage } from './drafts.ts';

type SentMessage = Pick<OutboxMessage, 'conversation' | 'text' | 'replyTo'> & {
  readonly attachment: OutgoingAttachment | null;
};

/**
 * Posts a message exactly once. If the connection is lost, waits for the next one, and only sends the message again if it has
 * not arrived.
 */
export async function postOnce(message: SentMessage): Promise<void> {
  const { conversation, text, replyTo, attachment } = message;
  const hub = getHub();
  const newestId = await retryUntilAnswered(() => loadNewestId(conversation));
  for (;;) {
    const { connectionId } = hub;
    try {
      return await conversation.send(text, attachment, replyTo?.id);
    } catch (failure) {
      if (isRefused(failure)) throw failure;
      if (getFailureKind(failure) === 'unknown') {
        if (await retryUntilAnswered(() => wasPosted(message, newestId))) return;
        // The connection is fine, so the server has failed, and trying again would not help.
        if (hub.connectionId === connectionId) throw failure;
      }
      if (hub.state !== 'Connected') await waitForConnection();
      // The user has signed out.
      if (getHub() !== hub) throw failure;
    }
  }
}

/** Returns the newest message's id, to tell a new message from older ones with the same text. */
async function loadNewestId(conversation: Conversation): Promise<number> {
  const { messages, isComplete } = conversation.state();
  const isUnknown = messages.length === 0 && !isComplete && (await conversation.open()) === false;
  if (isUnknown) throw new Failure('unsent', UNREACHABLE_TEXT);
  return conversation.state().messages.at(-1)?.id ?? 0;
}

/** Returns whether the message is among those after `newestId`. */
async function wasPosted(
  { conversation, text, attachment }: SentMessage,
  newestId: number,
): Promise<boolean> {
  // While offline, the message can still be on its way.
  if (!useChat.getState().connected) throw new Failure('unsent', UNREACHABLE_TEXT);
  const userId = useAuth.getState().user?.id;
  const messages = await getChats(conversation.kind).since(conversation.id, newestId);
  return messages.some(
    ({ authorId, content, attachmentUrl }) =>
      authorId === userId &&
      content === text &&
      getMediaUrl(attachmentUrl ?? '') === getMediaUrl(attachment?.url ?? ''),
  );
}
