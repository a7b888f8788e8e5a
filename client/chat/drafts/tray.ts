import type { UploadResult } from '#contract/chat/media.ts';
import type { OutgoingAttachment } from '#contract/chat/messages.ts';
import { cleanName } from '#rules/text/cleanName.ts';

/** 1 GB, the largest file that can be sent. */
export const MAX_UPLOAD_BYTES = 1_073_741_824;

type AttachmentKind = 'image' | 'video' | 'file';

/** A file in the tray above the field. */
export type PendingAttachment = {
  /** Stays the same when the file is replaced, such as by a rotated picture. */
  readonly id: string;
  readonly file: File;
  /** The file's object URL, for its thumbnail. Unique for each item. */
  readonly url: string;
  readonly kind: AttachmentKind;
  readonly name: string;
  /** Alternative text for screen readers. */
  readonly description: string;
  /** True if the file is hidden until someone clicks it. */
  readonly spoiler: boolean;
  /** Upload progress, from 0 to 1. */
  readonly progress: number;
  /** Set once the file is uploaded, even if its message could not be posted. */
  readonly upload?: UploadResult;
};

function attachmentKind(type: string): AttachmentKind {
  if (type.startsWith('image/')) return 'image';
  return type.startsWith('video/') ? 'video' : 'file';
}

/** `details` replaces the defaults, such as the name. */
export function createPendingFile(file: File, details: Partial<PendingAttachment> = {}): PendingAttachment {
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

/** Returns the files that can be sent, and an error about the others. Empty files are only refused if `isStrict`. */
export function acceptFiles<File extends Sized>(files: readonly File[], isStrict = false) {
  const accepted = files.filter(({ size }) => size <= MAX_UPLOAD_BYTES && (size > 0 || !isStrict));
  const tooLarge = files.filter(({ size }) => size > MAX_UPLOAD_BYTES).length;
  const empty = files.length - accepted.length - tooLarge;
  const error = [
    tooLarge > 0 && `${tooLarge} file(s) exceed the 1 GB limit.`,
    empty > 0 && "Empty files can't be sent here.",
  ];
  return { accepted, error: error.filter(Boolean).join(' ') };
}

export function toAttachment(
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
