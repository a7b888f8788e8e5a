/*
 * Copies a message's text, author name and attachment details into a plain object, with defaults
 * for missing details.
 */
import type { Message } from '#core/messages/conversation.ts';
import type { ForwardSource } from '#core/navigation/screens.ts';

/** What a message hands on when it is forwarded. */
export function forwardSource(message: Message, authorName: string): ForwardSource {
  const { content, attachmentUrl: url, attachmentName, attachmentType, attachmentSize } = message;
  // The fallback lets `startsWith` run without an attachment type; `isImage` is then false.
  const type = attachmentType ?? '';
  return {
    content,
    attachment: url ? { url, name: attachmentName ?? 'attachment', type, size: attachmentSize ?? 0 } : null,
    authorName,
    isImage: type.startsWith('image/'),
  };
}
