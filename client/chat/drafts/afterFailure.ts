import type { Draft, OutboxMessage } from './drafts.ts';

/** Why a message was not posted. */
export type WhyUnsent = {
  readonly state: 'unsent' | 'refused';
  readonly error: string;
  /** True if the text may be put before what the user has typed since. */
  readonly mayPrepend?: boolean;
};

/**
 * Returns the draft after a message could not be posted. Files of the same batch that are still in the tray return with it.
 * If the field is free, they all go back there. Otherwise they stay above it as failed messages.
 */
export function afterFailure(
  draft: Draft,
  failed: OutboxMessage,
  { state, error, mayPrepend = false }: WhyUnsent,
): Draft {
  const isReturning = (one: OutboxMessage) =>
    one.id === failed.id || (one.state === 'inTray' && one.batchId === failed.batchId);
  const returning = draft.outbox.filter(isReturning);
  if (!isFieldFree(draft, returning, mayPrepend)) {
    const outbox = draft.outbox.map(one => (isReturning(one) ? { ...one, state, error } : one));
    return { ...draft, outbox };
  }
  const files = [...returning.flatMap(({ file = [] }) => file), ...draft.files];
  // If a draft has an error but no files, the error says that the files were lost when the previous page closed. Nothing
  // else shows that, so the error stays.
  const why = files.length === 0 && draft.error ? {} : { error, isConnectionError: state === 'unsent' };
  return {
    ...draft,
    outbox: draft.outbox.filter(one => !isReturning(one)),
    text: [...returning.map(({ text }) => text), draft.text].filter(Boolean).join('\n'),
    replyTo: returning.find(({ replyTo }) => replyTo)?.replyTo ?? null,
    files,
    ...why,
  };
}

/** True if these messages can return to the field without changing the order or meaning of anything. */
function isFieldFree(draft: Draft, returning: readonly OutboxMessage[], mayPrepend: boolean): boolean {
  const newest = draft.outbox.findLast(({ state }) => state !== 'posted' && state !== 'deleting');
  // If other messages were sent later, they would arrive before these.
  if (!newest || !returning.includes(newest)) return false;
  // The field can't hold a GIF, nor a message that the server keeps until it is sent or discarded.
  if (returning.some(one => one.scheduledId || (one.attachment && !one.file))) return false;
  if (draft.text) {
    const comment = returning.find(({ text }) => text);
    const isSameReply = !draft.replyTo || draft.replyTo.id === comment?.replyTo?.id;
    return mayPrepend && comment !== undefined && isSameReply;
  }
  // A text would become the comment of files that were chosen later.
  return !draft.replyTo && (draft.files.length === 0 || returning.some(({ file }) => file));
}
