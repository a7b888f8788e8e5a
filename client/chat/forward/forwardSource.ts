/*
 * Turns a message into the source that the forward dialog needs, and describes such a source in
 * one line. `getQuote` goes through both steps, so a reply and the dialog describe the same
 * attachment in the same words.
 */
import type { Message } from '#core/messages/conversation.ts';
import type { ForwardSource } from '#core/navigation/screens.ts';
import { cutText } from '#rules/text/cutText.ts';
import { coverSpoilers } from '#rules/text/messagePreview.ts';

/** False for polls, buzzes and invites, which only make sense where they were posted. */
export const canForward = ({ poll, attachmentType }: Pick<Message, 'poll' | 'attachmentType'>): boolean =>
  !poll && !attachmentType?.startsWith('application/quorvel.');

export function createForwardSource(message: Message, authorName: string): ForwardSource {
  const { content, attachmentUrl: url, attachmentName, attachmentType, attachmentSize } = message;
  const type = attachmentType ?? '';
  // Without a URL there is no attachment, whatever the other fields contain, and the result below
  // becomes null.
  const attachment = url && {
    url,
    name: attachmentName || 'attachment',
    type,
    size: attachmentSize ?? 0,
    alt: message.attachmentAlt ?? undefined,
    spoiler: message.attachmentSpoiler || undefined,
  };
  return {
    content,
    attachment: attachment || null,
    authorName,
    isImage: type.startsWith('image/'),
  };
}

export function getPreviewText({ content, attachment, isImage }: ForwardSource): string {
  if (attachment) return isImage ? '1 image' : attachment.name || '1 attachment';
  // Covers spoilers before cutting. The other way round, the cut could remove a closing `||` and
  // reveal the hidden text.
  const shown = coverSpoilers(content);
  const start = cutText(shown, 80);
  // If nothing was cut, both texts are equal and no ellipsis is added.
  return start ? `${start}${start === shown ? '' : '…'}` : 'Message';
}

/** Returns what a reply quotes if the original message has no text. */
export const getQuote = (message: Message | undefined): string =>
  message?.poll?.question || (message ? getPreviewText(createForwardSource(message, '')) : 'Message');
