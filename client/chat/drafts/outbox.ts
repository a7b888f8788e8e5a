import { createId } from '#core/records/createId.ts';
import { afterFailure, type WhyUnsent } from './afterFailure.ts';
import {
  changeDraft,
  type Edit,
  getDraft,
  getDraftsOfChat,
  hasFailed,
  NO_DRAFT,
  type OutboxMessage,
  useDrafts,
} from './drafts.ts';
import type { PendingAttachment } from './tray.ts';
import { showUnsentNotice } from './unsentNotice.ts';

export const NOT_SENT = 'Could not send the message. Please try again.';

const NO_MESSAGE: Omit<OutboxMessage, 'id'> = {
  state: 'waiting',
  text: '',
  replyTo: null,
  attachment: null,
  after: 0,
  matchedIds: [],
  sendAt: null,
  error: '',
};

/** Returns the new message's id. */
export function addToOutbox(draftId: string, message: Partial<Omit<OutboxMessage, 'id'>>): string {
  const id = createId();
  changeDraft(draftId, draft => ({ ...draft, outbox: [...draft.outbox, { ...NO_MESSAGE, ...message, id }] }));
  return id;
}

export const changeInOutbox = (draftId: string, id: string, change: Partial<OutboxMessage>): void =>
  changeDraft(draftId, draft => ({
    ...draft,
    outbox: draft.outbox.map(one => (one.id === id ? { ...one, ...change } : one)),
  }));

export const findInOutbox = (draftId: string, id: string): OutboxMessage | undefined =>
  getDraft(draftId).outbox.find(one => one.id === id);

/** Call this when a message has arrived or was discarded. */
export function removeFromOutbox(draftId: string, id: string): void {
  const message = findInOutbox(draftId, id);
  if (!message) return;
  if (message.scheduledId && message.state !== 'deleting') {
    changeInOutbox(draftId, id, { state: 'deleting' });
    return;
  }
  if (message.file) URL.revokeObjectURL(message.file.url);
  changeDraft(draftId, draft => ({ ...draft, outbox: draft.outbox.filter(one => one.id !== id) }));
}

/**
 * Call this when a message could not be posted: it returns to the field, or stays above it as failed. Shows a notice if the
 * user has left the conversation.
 */
export function returnMessage(draftId: string, id: string, why: WhyUnsent): void {
  const message = findInOutbox(draftId, id);
  if (!message) return;
  changeDraft(draftId, draft => afterFailure(draft, message, why));
  if (!hasFailed(message)) showUnsentNotice(draftId);
}

/** Like `returnMessage`, for text that was not in the outbox, such as that of a cancelled scheduled message. */
export const returnText = (draftId: string, message: Partial<OutboxMessage>, error: string): void =>
  returnMessage(draftId, addToOutbox(draftId, { ...message, state: 'refused' }), { state: 'refused', error });

/**
 * Empties the field, and moves its text and these files from the tray to the outbox. Each file becomes a message of its own,
 * the first one with the text. Returns their ids.
 */
export function moveToOutbox(
  draftId: string,
  files: readonly PendingAttachment[] = [],
): readonly [string, ...string[]] {
  const batchId = createId();
  const { text, replyTo } = getDraft(draftId);
  const [first, ...others] = files.map(file => ({ file, batchId, state: 'inTray' }) as const);
  changeDraft(draftId, draft => ({
    ...draft,
    text: '',
    replyTo: null,
    files: draft.files.filter(file => !files.includes(file)),
    error: '',
  }));
  const id = addToOutbox(draftId, { text: text.trim(), replyTo, ...first });
  return [id, ...others.map(one => addToOutbox(draftId, one))];
}

const replaceConnectionError = (edit: Edit): Edit =>
  edit.isConnectionError && edit.error ? { ...edit, error: 'Not saved. Please try again.' } : edit;

/** Call this after reconnecting. Rewords errors that say the user is offline. Sends nothing. */
export const replaceConnectionErrors = (draftId: string): void =>
  changeDraft(draftId, draft => ({
    ...draft,
    error: draft.isConnectionError && draft.error ? NOT_SENT : draft.error,
    outbox: draft.outbox.map(one => (one.state === 'unsent' ? { ...one, error: NOT_SENT } : one)),
    edit: draft.edit && replaceConnectionError(draft.edit),
    otherEdits: draft.otherEdits.map(replaceConnectionError),
  }));

/** Deletes everything unsent in and above the field. A message that is being sent can still return if it fails. */
export function discardUnsent(draftId: string): void {
  const { files, outbox } = getDraft(draftId);
  for (const { url } of files) URL.revokeObjectURL(url);
  const { text, replyTo, error, corrections } = NO_DRAFT;
  changeDraft(draftId, draft => ({ ...draft, text, replyTo, error, corrections, files: [] }));
  for (const one of outbox) if (hasFailed(one) || one.state === 'inTray') removeFromOutbox(draftId, one.id);
}

/** Deletes everything unsent in all drafts of a conversation, including edits and forms. */
export function discardDrafts(chatId: string): void {
  for (const [draftId, { chat, forms }] of getDraftsOfChat(useDrafts.getState(), chatId)) {
    discardUnsent(draftId);
    for (const form of Object.values(forms)) form.discard();
    changeDraft(draftId, ({ outbox }) => ({ ...NO_DRAFT, chat, outbox }));
  }
}
