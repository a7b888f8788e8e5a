import type { Message } from '#core/messages/conversation.ts';
import type { ForwardSource } from '#core/navigation/screens.ts';
import { cutText } from '#rules/text/cutText.ts';
import { coverSpoilers } from '#rules/text/messagePreview.ts';

/** A poll, a buzz and an invite belong to the place and the person they came from. */
export const canForward = ({ poll, attachmentType }: Pick<Message, 'poll' | 'attachmentType'>): boolean =>
  !poll && !attachmentType?.startsWith('application/quorvel.');

/** What a message hands on when it is forwarded. */
export function forwardSource(message: Message, authorName: string): ForwardSource {
  const { content, attachmentUrl: url, attachmentName, attachmentType, attachmentSize } = message;
  const type = attachmentType ?? '';
  const attachment = url && {
    url,
    name: attachmentName || 'attachment',
    type,
    size: attachmentSize ?? 0,
    alt: message.attachmentAlt ?? undefined,
    // What was covered arrives covered.
    spoiler: message.attachmentSpoiler || undefined,
  };
  return {
    content,
    attachment: attachment || null,
    authorName,
    isImage: type.startsWith('image/'),
  };
}

/** What is about to be sent, in one line. */
export function previewText({ content, attachment, isImage }: ForwardSource): string {
  if (attachment) return isImage ? '1 image' : attachment.name || '1 attachment';
  const shown = coverSpoilers(content);
  const start = cutText(shown, 80);
  return start ? `${start}${start === shown ? '' : '…'}` : 'Message';
}

/** What an answer to a message without text quotes of it. */
export const quoteOf = (message: Message | undefined): string =>
  message?.poll?.question || (message ? previewText(forwardSource(message, '')) : 'Message');
