import { EMBED, MESSAGE, type MessageBase, POLL, REACTIONS } from '#contract/chat/messages.ts';
import { type Model, optional } from '#contract/model.ts';
import { validatePart } from '../records/validatePart.ts';

/** Some servers leave out fields that are null. */
const FIELDS = {
  content: 'text or empty',
  reactions: optional(REACTIONS),
  replyToId: optional('number'),
  replyToAuthor: 'name or null',
  replyToContent: optional('text'),
  forwardedFromName: 'name or null',
  poll: optional(POLL),
  attachmentUrl: optional('text'),
  attachmentName: 'name or null',
  attachmentType: optional('text'),
  attachmentSize: optional('number'),
} as const;
/** Fields that direct messages don't have. */
const CHANNEL_FIELDS: Readonly<Record<string, Model>> = {
  embed: optional(EMBED),
  authorName: 'name',
  authorDisplayName: 'name',
  authorAccentColor: 'color',
};

/**
 * Checks a message from the server, so that all other code can rely on its text and attachments. Removes an invalid poll or
 * card, but keeps the text. Returns a valid message unchanged.
 */
export function validateMessage<Sent extends MessageBase>(sent: Sent): Sent {
  const present = Object.entries(CHANNEL_FIELDS).filter(([name]) => sent[name as keyof Sent]);
  return validatePart(sent, { ...FIELDS, ...Object.fromEntries(present) }) as Sent;
}

/**
 * Checks a page of a history. Invalid messages become null, because the length of the page shows whether
 * there are older messages.
 */
export const validatePage = <Sent extends MessageBase>(sent: readonly Sent[]): readonly (Sent | null)[] =>
  sent.map(message => (validatePart(message, MESSAGE) === undefined ? null : validateMessage(message)));
