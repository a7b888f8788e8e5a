import type { RepliedMessage } from '#core/messages/conversation.ts';
import { changeDraft, getDraft, joinLines } from './drafts.ts';
import { createPendingFile, type PendingAttachment } from './tray.ts';

/** Saves what the user has typed. */
export const writeDraft = (draftId: string, text: string): void =>
  changeDraft(draftId, draft => ({ ...draft, text, error: '' }));

/** Puts a text that could not be sent before what the user has typed since. */
export const returnText = (draftId: string, text: string, error: string): void =>
  changeDraft(draftId, draft => ({ ...draft, text: joinLines([text, draft.text]), error }));

/** `replyTo` is null to cancel the reply. */
export const replyInDraft = (draftId: string, replyTo: RepliedMessage | null): void =>
  changeDraft(draftId, draft => ({ ...draft, replyTo }));

export const addToDraft = (draftId: string, ...added: readonly PendingAttachment[]): void =>
  changeDraft(draftId, draft => ({ ...draft, files: [...draft.files, ...added], error: '' }));

const findFile = (draftId: string, fileId: string): PendingAttachment | undefined =>
  getDraft(draftId).files.find(({ id }) => id === fileId);

/** Replaces the content of a chosen file, such as a rotated picture. Its description stays. */
export function replaceInDraft(draftId: string, fileId: string, file: File): void {
  const before = findFile(draftId, fileId);
  if (!before) return;
  URL.revokeObjectURL(before.url);
  const { url, kind, progress } = createPendingFile(file);
  changeFile(draftId, fileId, { file, url, kind, progress, upload: undefined });
}

export function removeFromDraft(draftId: string, fileId: string): void {
  URL.revokeObjectURL(findFile(draftId, fileId)?.url ?? '');
  changeDraft(draftId, draft => ({
    ...draft,
    files: draft.files.filter(({ id }) => id !== fileId),
    error: '',
  }));
}

export const changeFile = (draftId: string, fileId: string, change: Partial<PendingAttachment>): void =>
  changeDraft(draftId, draft => ({
    ...draft,
    files: draft.files.map(file => (file.id === fileId ? { ...file, ...change } : file)),
  }));
