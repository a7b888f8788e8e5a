import { messageOf } from '#core/messageOf.ts';
import { useChat } from '#core/messages/chat.ts';

/** What to show when something could not be sent: the server's own words where there are any. */
export function errorText(error: unknown, otherwise: string): string {
  if (!useChat.getState().connected) return 'Cannot reach the Quorvel server.';
  return messageOf(error, otherwise);
}
