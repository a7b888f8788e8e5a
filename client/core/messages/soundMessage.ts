import { MESSAGE, type MessageBase, REACTIONS } from '#contract/talk/messages.ts';
import { soundPart } from '../soundPart.ts';

/**
 * A message as it comes from the server, so that all that work with it can rely on its text and its reactions. A sound one
 * is given back as it is.
 */
export function soundMessage<Sent extends MessageBase>(sent: Sent): Sent {
  const content: unknown = sent.content;
  const reactions = (soundPart(sent.reactions, REACTIONS) ?? []) as Sent['reactions'];
  if (typeof content === 'string' && reactions === sent.reactions) return sent;
  return { ...sent, content: typeof content === 'string' ? content : '', reactions };
}

/** The same for a page of a history. It keeps its length, which tells whether there is more: null for what is no message. */
export const soundPage = <Sent extends MessageBase>(sent: readonly Sent[]): readonly (Sent | null)[] =>
  sent.map(message => (soundPart(message, MESSAGE) === undefined ? null : soundMessage(message)));
