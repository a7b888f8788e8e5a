import { EMBED, MESSAGE, type MessageBase, POLL, REACTIONS } from '#contract/chat/messages.ts';
import { type Model, optional } from '#contract/model.ts';
import { validatePart } from '../records/validatePart.ts';

const SAID = { content: 'text or empty', reactions: optional(REACTIONS) } as const;
const BESIDE: Readonly<Record<string, Model>> = {
  poll: optional(POLL),
  embed: optional(EMBED),
  authorName: 'name',
  authorDisplayName: 'name',
  authorAccentColor: 'color',
  replyToAuthor: 'name',
  forwardedFromName: 'name',
  attachmentName: 'name',
};

/**
 * A message as it comes from the server, so that all that work with it can rely on its text and on what hangs on it. An
 * invalid poll or card is left out, and the text stays. A valid message is given back as it is.
 */
export function validateMessage<Sent extends MessageBase>(sent: Sent): Sent {
  const beside = Object.entries(BESIDE).filter(([name]) => sent[name as keyof Sent]);
  return validatePart(sent, { ...SAID, ...Object.fromEntries(beside) }) as Sent;
}

/** The same for a page of a history. It keeps its length, which tells whether there is more: null for what is no message. */
export const validatePage = <Sent extends MessageBase>(sent: readonly Sent[]): readonly (Sent | null)[] =>
  sent.map(message => (validatePart(message, MESSAGE) === undefined ? null : validateMessage(message)));
