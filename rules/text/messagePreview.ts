import { DEN_INVITE_MIME, VOICE_INVITE_MIME } from '#contract/chat/direct.ts';
import type { MessageBase } from '#contract/chat/messages.ts';
import { cutText } from './cutText.ts';

const MAX_LENGTH = 140;

/** Hides spoilers in previews, which don't render markup. */
export const coverSpoilers = (text: string): string => text.replace(/\|\|[\s\S]+?\|\|/g, '▒▒▒▒▒');

/** Shortens a text to a single line for a notification. */
export function messagePreview(text: string, hasAttachment: boolean): string {
  const line = coverSpoilers(text).replace(/\s+/g, ' ').trim();
  if (line === '') return hasAttachment ? '📎 Sent an attachment' : 'New message';
  return line.length <= MAX_LENGTH ? line : `${cutText(line, MAX_LENGTH - 1)}…`;
}

const INVITES: readonly (string | null)[] = [DEN_INVITE_MIME, VOICE_INVITE_MIME];

type PreviewedMessage = Pick<
  MessageBase,
  'content' | 'poll' | 'systemType' | 'attachmentUrl' | 'attachmentName' | 'attachmentType'
>;

/** Returns the body of the notification for a message. */
export function getMessageBody(message: PreviewedMessage): string {
  const { content, poll, systemType, attachmentUrl, attachmentName, attachmentType } = message;
  if (systemType === 'join') return 'Joined the server';
  if (poll) return messagePreview(`📊 ${poll.question}`, false);
  const isInvite = attachmentName && INVITES.includes(attachmentType);
  return messagePreview(isInvite ? `Invited you to ${attachmentName}` : content, attachmentUrl !== null);
}
