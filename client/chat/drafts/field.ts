import type { Answered } from '#core/messages/conversation.ts';
import { type Correction, changeDraft, draftIn, type Edit } from './drafts.ts';
import { type PendingAttachment, pendingFile } from './tray.ts';

/** The person has changed the text. From then on, the reason why it came back is no longer shown. */
export const writeDraft = (conversationId: string, text: string): void =>
  changeDraft(conversationId, draft => ({
    ...draft,
    text,
    error: draft.files.length > 0 ? draft.error : '',
  }));

/** Null for no reply. */
export const answerInDraft = (conversationId: string, replyTo: Answered | null): void =>
  changeDraft(conversationId, draft => ({ ...draft, replyTo }));

export const editInDraft = (conversationId: string, edit: Edit | null): void =>
  changeDraft(conversationId, draft => ({ ...draft, edit }));

/** Null ends the edit of that scheduled message. */
export const correctInDraft = (
  conversationId: string,
  messageId: string,
  correction: Correction | null,
): void =>
  changeDraft(conversationId, draft => {
    const others = draft.corrections.filter(({ id }) => id !== messageId);
    return { ...draft, corrections: correction ? [...others, correction] : others };
  });

export function addToDraft(conversationId: string, ...added: readonly PendingAttachment[]): void {
  changeDraft(conversationId, draft => ({ ...draft, files: [...draft.files, ...added] }));
}

export const fileInDraft = (conversationId: string, fileId: string): PendingAttachment | undefined =>
  draftIn(conversationId).files.find(({ id }) => id === fileId);

/** Another file takes the place of one that waits, such as a turned picture. Its description stays. */
export function replaceInDraft(conversationId: string, fileId: string, file: File): void {
  const before = fileInDraft(conversationId, fileId);
  if (!before) return;
  URL.revokeObjectURL(before.url);
  const { url, kind, progress } = pendingFile(file);
  changeFile(conversationId, fileId, { file, url, kind, progress, upload: undefined });
}

export function removeFromDraft(conversationId: string, fileId: string): void {
  URL.revokeObjectURL(fileInDraft(conversationId, fileId)?.url ?? '');
  changeDraft(conversationId, draft => {
    const files = draft.files.filter(({ id }) => id !== fileId);
    return { ...draft, files, error: files.length > 0 || draft.text ? draft.error : '' };
  });
}

export const changeFile = (
  conversationId: string,
  fileId: string,
  change: Partial<PendingAttachment>,
): void =>
  changeDraft(conversationId, draft => ({
    ...draft,
    files: draft.files.map(file => (file.id === fileId ? { ...file, ...change } : file)),
  }));
