import { EMBED, MESSAGE, type MessageBase, POLL, REACTIONS } from '#contract/chat/messages.ts';
import { type Model, optional } from '#contract/model.ts';
import { validatePart } from '../records/validatePart.ts';

const ALWAYS_PRESENT = { content: 'text or empty', reactions: optional(REACTIONS) } as const;
const OPTIONAL: Readonly<Record<string, Model>> = {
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
 * Checks a message from the server, so that all other code can rely on its text and attachments. Removes an invalid poll or
 * card, but keeps the text. Returns a valid message unchanged.
 */
export function validateMessage<Sent extends MessageBase>(sent: Sent): Sent {
  const present = Object.entries(OPTIONAL).filter(([name]) => sent[name as keyof Sent]);
  return validatePart(sent, { ...ALWAYS_PRESENT, ...Object.fromEntries(present) }) as Sent;
}

/**
 * Checks a page of a history. Invalid messages become null, because the length of the page shows whether
 * there are older messages.
 */
export const validatePage = <Sent extends MessageBase>(sent: readonly Sent[]): readonly (Sent | null)[] =>
  sent.map(message => (validatePart(message, MESSAGE) === undefined ? null : validateMessage(message)));
