import type { UploadResult } from '#contract/chat/media.ts';
import type { OutgoingAttachment } from '#contract/chat/messages.ts';
import { cleanName } from '#rules/text/cleanName.ts';

/** 1 GB, the largest file that can be sent. */
export const MAX_UPLOAD_BYTES = 1_073_741_824;

type AttachmentKind = 'image' | 'video' | 'file';

/** A file that waits above the text to be sent. */
export type PendingAttachment = {
  /** Stays when another file takes the place, such as a turned picture. */
  readonly id: string;
  readonly file: File;
  /** The file's object URL, for its thumbnail. No two items have the same. */
  readonly url: string;
  readonly kind: AttachmentKind;
  readonly name: string;
  /** Alternative text, for people who cannot see it. */
  readonly description: string;
  /** Hidden until it is pressed. */
  readonly spoiler: boolean;
  /** How much of it has been uploaded, from 0 to 1. */
  readonly progress: number;
  /** The server has the file, but has not taken the message that goes with it. */
  readonly upload?: UploadResult;
};

function attachmentKind(type: string): AttachmentKind {
  if (type.startsWith('image/')) return 'image';
  return type.startsWith('video/') ? 'video' : 'file';
}

/** `details`: what is known of the file already, such as its name. */
export function pendingFile(file: File, details: Partial<PendingAttachment> = {}): PendingAttachment {
  const url = URL.createObjectURL(file);
  return {
    id: url,
    file,
    url,
    kind: attachmentKind(file.type),
    name: cleanName(file.name),
    description: '',
    spoiler: false,
    progress: 0,
    ...details,
  };
}

type Sized = { readonly size: number };

/** Which of the chosen files can be sent, and what to say about the others. Direct conversations take no empty ones. */
export function acceptFiles<File extends Sized>(files: readonly File[], isStrict = false) {
  const accepted = files.filter(({ size }) => size <= MAX_UPLOAD_BYTES && (size > 0 || !isStrict));
  const tooLarge = files.filter(({ size }) => size > MAX_UPLOAD_BYTES).length;
  const empty = files.length - accepted.length - tooLarge;
  const error = [
    tooLarge > 0 && `${tooLarge} file(s) exceed the 1 GB limit.`,
    empty > 0 && `${empty} file(s) are empty.`,
  ];
  return { accepted, error: error.filter(Boolean).join(' ') };
}

/** The attachment to send for an uploaded file. */
export function outgoing(
  item: Pick<PendingAttachment, 'file' | 'name' | 'description' | 'spoiler'>,
  upload: UploadResult,
) {
  const { url, size } = upload;
  const alt = item.description.trim();
  const attachment: OutgoingAttachment = {
    url,
    name: item.name.trim() || upload.name,
    type: upload.type || item.file.type,
    size,
    spoiler: item.spoiler,
    ...(alt && { alt }),
  };
  return attachment;
}
