import { MESSAGE, type MessageBase, REACTIONS } from '#contract/talk/messages.ts';
import { validPart } from '../validPart.ts';

/**
 * A message as it comes from the server, so that all that work with it can rely on its text and its reactions. A valid one
 * is given back as it is.
 */
export function validMessage<Sent extends MessageBase>(sent: Sent): Sent {
  const content: unknown = sent.content;
  const reactions = (validPart(sent.reactions, REACTIONS) ?? []) as Sent['reactions'];
  if (typeof content === 'string' && reactions === sent.reactions) return sent;
  return { ...sent, content: typeof content === 'string' ? content : '', reactions };
}

/** The same for a page of a history. It keeps its length, which tells whether there is more: null for what is no message. */
export const validPage = <Sent extends MessageBase>(sent: readonly Sent[]): readonly (Sent | null)[] =>
  sent.map(message => (validPart(message, MESSAGE) === undefined ? null : validMessage(message)));
