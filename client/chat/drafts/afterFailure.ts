import type { Draft, Outgoing } from './drafts.ts';

/** Why a message was not posted. */
export type WhyUnsent = {
  readonly state: 'unsent' | 'refused';
  readonly error: string;
  /** Its text may be put before what was typed since. */
  readonly mayJoin?: boolean;
};

/**
 * Returns the draft after a message was not posted. Files of the same press that still wait for their turn come back with
 * it: all into the field and its tray if that is free, otherwise above the field.
 */
export function afterFailure(
  draft: Draft,
  failed: Outgoing,
  { state, error, mayJoin = false }: WhyUnsent,
): Draft {
  const isBack = ({ id, state: now, press }: Outgoing) =>
    id === failed.id || (now === 'uploading' && press === failed.press);
  const back = draft.outbox.filter(isBack);
  if (!isFieldFree(draft, back, mayJoin)) {
    const outbox = draft.outbox.map(one => (isBack(one) ? { ...one, state, error } : one));
    return { ...draft, outbox };
  }
  const files = [...back.flatMap(({ file = [] }) => file), ...draft.files];
  // An error where nothing waits is about files that ended with their page, and nothing else tells of them.
  const why = files.length === 0 && draft.error ? {} : { error, isConnectionError: state === 'unsent' };
  return {
    ...draft,
    outbox: draft.outbox.filter(one => !isBack(one)),
    text: [...back.map(({ text }) => text), draft.text].filter(Boolean).join('\n'),
    replyTo: back.find(({ replyTo }) => replyTo)?.replyTo ?? null,
    files,
    ...why,
  };
}

/** Whether these messages can go back into the field without being taken for something else. */
function isFieldFree(draft: Draft, back: readonly Outgoing[], mayJoin: boolean): boolean {
  const newest = draft.outbox.findLast(({ state }) => state !== 'posted' && state !== 'gone');
  // What was sent since would arrive before them.
  if (!newest || !back.includes(newest)) return false;
  // The field cannot hold a GIF, nor a message that the server keeps until it is sent or given up.
  if (back.some(one => one.scheduledId || (one.attachment && !one.file))) return false;
  if (draft.text) {
    const comment = back.find(({ text }) => text);
    const isSameAnswer = !draft.replyTo || draft.replyTo.id === comment?.replyTo?.id;
    return mayJoin && comment !== undefined && isSameAnswer;
  }
  // Files that were chosen since would take a text for their comment.
  return !draft.replyTo && (draft.files.length === 0 || back.some(({ file }) => file));
}
