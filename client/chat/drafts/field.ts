import type { RepliedMessage } from '#core/messages/conversation.ts';
import { hasOwnKeyboard } from '#core/platform/hasOwnKeyboard.ts';
import { changeDraft, getDraft } from './drafts.ts';
import { createPendingFile, type PendingAttachment } from './tray.ts';

/** Saves what the user has typed. Hides the field's error, unless it is about files that are still there. */
export const writeDraft = (draftId: string, text: string): void =>
  changeDraft(draftId, draft => ({
    ...draft,
    text,
    error: draft.files.length > 0 ? draft.error : '',
  }));

/** Adds a text that the user was typing in another field. They continue here, so this field takes the focus. */
export const continueInDraft = (draftId: string, text: string): void =>
  changeDraft(draftId, draft => ({
    ...draft,
    text: [draft.text, text].filter(Boolean).join('\n'),
    shouldTakeFocus: text !== '' || hasOwnKeyboard(),
  }));

/** `replyTo` is null to cancel the reply. */
export const replyInDraft = (draftId: string, replyTo: RepliedMessage | null): void =>
  changeDraft(draftId, draft => ({ ...draft, replyTo }));

export function addToDraft(draftId: string, ...added: readonly PendingAttachment[]): void {
  changeDraft(draftId, draft => ({
    ...draft,
    files: [...draft.files, ...added],
    // If the draft had no files, clear the error, which may have asked the user to choose their files again.
    error: draft.files.length > 0 ? draft.error : '',
  }));
}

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
