import type { Message } from '#core/messages/conversation.ts';

/** A thread in its order: what the server has given, with what the channel knows by now, which is never older. */
export function threadMessages(
  rootId: number,
  loaded: readonly Message[],
  inChannel: readonly Message[],
): readonly Message[] {
  const live = inChannel.filter(({ id, replyToId }) => replyToId === rootId || id === rootId);
  const byId = new Map([...loaded, ...live].map(message => [message.id, message]));
  return [...byId.values()].sort((one, other) => one.id - other.id);
}
