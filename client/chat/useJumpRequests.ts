import { useEffect } from 'react';
import { useConversation, useConversationState } from './conversationContext.ts';

/** The conversation may still be opening when something asks for one of its messages. */
const JUMP_WAIT_MS = 150;

/** Follows requests from elsewhere, such as the pinned messages, to show a message of this conversation. */
export function useJumpRequests(jumpTo: (messageId: number) => void): void {
  const { endJump } = useConversation();
  const messageId = useConversationState(({ jumpTarget }) => jumpTarget);
  const loaded = useConversationState(({ messages }) => (messageId === null ? 0 : messages.length));
  useEffect(() => {
    if (messageId === null || loaded === 0) return;
    const timer = setTimeout(() => {
      endJump();
      jumpTo(messageId);
    }, JUMP_WAIT_MS);
    return () => clearTimeout(timer);
  }, [messageId, loaded, jumpTo, endJump]);
}
