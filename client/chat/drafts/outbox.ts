import { newId } from '#core/records/newId.ts';
import { afterFailure, type WhyUnsent } from './afterFailure.ts';
import {
  changeDraft,
  type Edit,
  getDraft,
  getDraftsOfChat,
  hasFailed,
  NO_DRAFT,
  type Outgoing,
  useDrafts,
} from './drafts.ts';
import type { PendingAttachment } from './tray.ts';
import { showUnsentNotice } from './unsentNotice.ts';

export const NOT_SENT = 'Could not send the message. Please try again.';

const NO_MESSAGE: Omit<Outgoing, 'id'> = {
  state: 'waiting',
  text: '',
  replyTo: null,
  attachment: null,
  after: 0,
  notIn: [],
  sendAt: null,
  error: '',
};

/** Returns the message's id. */
export function addToOutbox(draftId: string, written: Partial<Omit<Outgoing, 'id'>>): string {
  const id = newId();
  changeDraft(draftId, draft => ({ ...draft, outbox: [...draft.outbox, { ...NO_MESSAGE, ...written, id }] }));
  return id;
}

export const changeInOutbox = (draftId: string, id: string, change: Partial<Outgoing>): void =>
  changeDraft(draftId, draft => ({
    ...draft,
    outbox: draft.outbox.map(one => (one.id === id ? { ...one, ...change } : one)),
  }));

export const findInOutbox = (draftId: string, id: string): Outgoing | undefined =>
  getDraft(draftId).outbox.find(one => one.id === id);

/** For a message that has arrived or was discarded. A scheduled one stays as `gone` until the server has deleted it, too. */
export function removeFromOutbox(draftId: string, id: string): void {
  const message = findInOutbox(draftId, id);
  if (!message) return;
  if (message.scheduledId && message.state !== 'gone') {
    changeInOutbox(draftId, id, { state: 'gone' });
    return;
  }
  if (message.file) URL.revokeObjectURL(message.file.url);
  changeDraft(draftId, draft => ({ ...draft, outbox: draft.outbox.filter(one => one.id !== id) }));
}

/** Takes back a message that was not posted: see `afterFailure`. Tells a user who has gone elsewhere. */
export function returnMessage(draftId: string, id: string, why: WhyUnsent): void {
  const message = findInOutbox(draftId, id);
  if (!message) return;
  changeDraft(draftId, draft => afterFailure(draft, message, why));
  if (!hasFailed(message)) showUnsentNotice(draftId);
}

/** Puts a text back that was never sent, such as that of a cancelled scheduled message. */
export const returnText = (draftId: string, written: Partial<Outgoing>, error: string): void =>
  returnMessage(draftId, addToOutbox(draftId, { ...written, state: 'refused' }), {
    state: 'refused',
    error,
  });

/**
 * Empties the field, and takes these files out of its tray. Each file becomes a message of its own, the first one with the
 * text. Returns their ids.
 */
export function leaveField(
  draftId: string,
  files: readonly PendingAttachment[] = [],
): readonly [string, ...string[]] {
  const press = newId();
  const { text, replyTo } = getDraft(draftId);
  const [first, ...others] = files.map(file => ({ file, press, state: 'uploading' }) as const);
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

const forgetLineOf = (edit: Edit): Edit =>
  edit.isConnectionError && edit.error ? { ...edit, error: 'Please save this again.' } : edit;

/** At the return of the connection: removes the errors about it. Unsent texts stay unsent. */
export const forgetConnectionErrors = (draftId: string): void =>
  changeDraft(draftId, draft => ({
    ...draft,
    error: draft.isConnectionError && draft.error ? 'Not sent.' : draft.error,
    outbox: draft.outbox.map(one => (one.state === 'unsent' ? { ...one, error: NOT_SENT } : one)),
    edit: draft.edit && forgetLineOf(draft.edit),
    otherEdits: draft.otherEdits.map(forgetLineOf),
  }));

/** Deletes what is unsent in its field. What is being sent can still come back, if that fails. */
export function discardUnsent(draftId: string): void {
  const { files, outbox } = getDraft(draftId);
  for (const { url } of files) URL.revokeObjectURL(url);
  const { text, replyTo, error, corrections } = NO_DRAFT;
  changeDraft(draftId, draft => ({ ...draft, text, replyTo, error, corrections, files: [] }));
  for (const one of outbox)
    if (hasFailed(one) || one.state === 'uploading') removeFromOutbox(draftId, one.id);
}

/** The same for all drafts of a conversation, with edits and forms. */
export function discardDrafts(chatId: string): void {
  for (const [draftId, { chat, forms }] of getDraftsOfChat(useDrafts.getState(), chatId)) {
    discardUnsent(draftId);
    for (const form of Object.values(forms)) form.forget();
    changeDraft(draftId, ({ outbox }) => ({ ...NO_DRAFT, chat, outbox }));
  }
}
