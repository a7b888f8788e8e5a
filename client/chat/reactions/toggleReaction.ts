import { ignoreFailure } from '#core/async.ts';
import { useChat } from '#core/messages/chat.ts';
import { burstReaction } from './burst.ts';

/** Gives a reaction, with a burst from what was pressed, or takes the user's own back. */
export function toggleReaction(messageId: number, emoji: string, isMine: boolean, pressed: Element): void {
  const { addReaction, removeReaction } = useChat.getState();
  if (!isMine) burstReaction(emoji, pressed);
  const change = isMine ? removeReaction : addReaction;
  ignoreFailure(change(messageId, emoji), 'the reactions shown are the ones the server knows');
}
