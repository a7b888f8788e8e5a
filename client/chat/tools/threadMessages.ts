import type { Message } from '#core/messages/conversation.ts';

/**
 * A thread in its order: what the server has given, with the answers that the channel knows by now, which are never older.
 * Until then there is the message that all of them answer.
 */
export function threadMessages(
  root: Message,
  loaded: readonly Message[] | null,
  inChannel: readonly Message[],
): readonly Message[] {
  const live = inChannel.filter(({ id, replyToId }) => replyToId === root.id || id === root.id);
  const byId = new Map([...(loaded ?? [root]), ...live].map(message => [message.id, message]));
  return [...byId.values()].sort((one, other) => one.id - other.id);
}
