import type { MessageBase, Reaction } from '#contract/talk/messages.ts';

const isRecord = (value: unknown): value is Readonly<Record<string, unknown>> =>
  typeof value === 'object' && value !== null;

const isReaction = (value: unknown): value is Reaction =>
  isRecord(value) && typeof value.emoji === 'string' && Array.isArray(value.userIds);

/** The reactions that can be shown. */
export const soundReactions = (sent: unknown): readonly Reaction[] =>
  Array.isArray(sent) ? (sent.every(isReaction) ? sent : sent.filter(isReaction)) : [];

/**
 * A message as it comes from the server, so that all that work with it can rely on its text and its reactions. Null for
 * what is no message. A sound one is given back as it is.
 */
export function soundMessage<Sent extends MessageBase>(sent: Sent): Sent | null {
  const given: unknown = sent;
  if (!isRecord(given) || !Number.isInteger(given.id) || typeof given.authorId !== 'string') return null;
  const reactions = soundReactions(given.reactions);
  if (typeof given.content === 'string' && reactions === given.reactions) return sent;
  return { ...sent, content: typeof given.content === 'string' ? given.content : '', reactions };
}

/** The messages of a page, without what is none. */
export const soundMessages = <Sent extends MessageBase>(sent: readonly Sent[]): readonly Sent[] =>
  Array.isArray(sent) ? sent.map(soundMessage).filter(message => message !== null) : [];
