import type { Message } from '#core/messages/conversation.ts';

/**
 * A thread in its order: what the server has given, with the answers that the channel knows by now, which are never older.
 * The message that all of them answer is always there.
 */
export function threadMessages(
  root: Message,
  loaded: readonly Message[],
  inChannel: readonly Message[],
): readonly Message[] {
  const live = inChannel.filter(({ id, replyToId }) => replyToId === root.id || id === root.id);
  const byId = new Map([root, ...loaded, ...live].map(message => [message.id, message]));
  return [...byId.values()].sort((one, other) => one.id - other.id);
}
