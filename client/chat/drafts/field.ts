import type { Answered } from '#core/messages/conversation.ts';
import { hasOwnKeyboard } from '#core/platform/hasOwnKeyboard.ts';
import { changeDraft, getDraft } from './drafts.ts';
import { type PendingAttachment, pendingFile } from './tray.ts';

/** The person has changed the text. From then on, the reason why it came back is no longer shown. */
export const writeDraft = (draftId: string, text: string): void =>
  changeDraft(draftId, draft => ({
    ...draft,
    text,
    error: draft.files.length > 0 ? draft.error : '',
  }));

/** For somebody who goes on in the conversation with what they write elsewhere: its field takes the keyboard, too. */
export const continueInDraft = (draftId: string, text: string): void =>
  changeDraft(draftId, draft => ({
    ...draft,
    text: [draft.text, text].filter(Boolean).join('\n'),
    shouldTakeFocus: text !== '' || hasOwnKeyboard(),
  }));

/** Null for no reply. */
export const replyInDraft = (draftId: string, replyTo: Answered | null): void =>
  changeDraft(draftId, draft => ({ ...draft, replyTo }));

export function addToDraft(draftId: string, ...added: readonly PendingAttachment[]): void {
  changeDraft(draftId, draft => ({
    ...draft,
    files: [...draft.files, ...added],
    // It may have asked for these.
    error: draft.files.length > 0 ? draft.error : '',
  }));
}

export const fileInDraft = (draftId: string, fileId: string): PendingAttachment | undefined =>
  getDraft(draftId).files.find(({ id }) => id === fileId);

/** Another file takes the place of one that waits, such as a turned picture. Its description stays. */
export function replaceInDraft(draftId: string, fileId: string, file: File): void {
  const before = fileInDraft(draftId, fileId);
  if (!before) return;
  URL.revokeObjectURL(before.url);
  const { url, kind, progress } = pendingFile(file);
  changeFile(draftId, fileId, { file, url, kind, progress, upload: undefined });
}

export function removeFromDraft(draftId: string, fileId: string): void {
  URL.revokeObjectURL(fileInDraft(draftId, fileId)?.url ?? '');
  changeDraft(draftId, draft => {
    const files = draft.files.filter(({ id }) => id !== fileId);
    return { ...draft, files, error: files.length > 0 || draft.text ? draft.error : '' };
  });
}

export const changeFile = (draftId: string, fileId: string, change: Partial<PendingAttachment>): void =>
  changeDraft(draftId, draft => ({
    ...draft,
    files: draft.files.map(file => (file.id === fileId ? { ...file, ...change } : file)),
  }));
