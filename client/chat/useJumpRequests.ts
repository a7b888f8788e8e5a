import { useEffect } from 'react';
import { useChat } from '#core/messages/chat.ts';

/** The channel may still be opening when something asks for one of its messages. */
const JUMP_WAIT_MS = 150;

/** Follows requests from elsewhere, such as the pinned messages, to show a message of this channel. */
export function useJumpRequests(channelId: string, jumpTo: (messageId: number) => void): void {
  const messageId = useChat(({ jumpTarget }) =>
    jumpTarget?.channelId === channelId ? jumpTarget.messageId : null,
  );
  const loaded = useChat(({ messages }) => (messageId === null ? 0 : (messages[channelId]?.length ?? 0)));
  useEffect(() => {
    if (messageId === null || loaded === 0) return;
    const timer = setTimeout(() => {
      useChat.getState().setJumpTarget(null);
      jumpTo(messageId);
    }, JUMP_WAIT_MS);
    return () => clearTimeout(timer);
  }, [messageId, loaded, jumpTo]);
}
