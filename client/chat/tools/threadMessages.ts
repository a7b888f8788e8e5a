import type { Message } from '#core/messages/conversation.ts';

/** Returns a thread in order. Prefers the channel's versions of messages, which are never older than the loaded ones. */
export function getThreadMessages(
  rootId: number,
  loaded: readonly Message[],
  inChannel: readonly Message[],
): readonly Message[] {
  const live = inChannel.filter(({ id, replyToId }) => replyToId === rootId || id === rootId);
  const byId = new Map([...loaded, ...live].map(message => [message.id, message]));
  return [...byId.values()].sort((one, other) => one.id - other.id);
}
