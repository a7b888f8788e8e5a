import type { Conversation } from '#core/messages/conversation.ts';
import { burstReaction } from './burst.ts';

type Pressed = { readonly messageId: number; readonly emoji: string; readonly isMine: boolean };

/** Gives a reaction, with a burst from what was pressed, or takes the user's own back. */
export function toggleReaction(
  { react }: Conversation,
  { messageId, emoji, isMine }: Pressed,
  button: Element,
): void {
  if (!isMine) burstReaction(emoji, button);
  void react(messageId, emoji, isMine);
}
