import { hasOwnKeyboard } from '#core/platform/hasOwnKeyboard.ts';
import { replaceEmoticons } from '../markup/emoji.ts';

/** Changes a text field as if the user had typed it: it can be undone, and the field reports it like any input. */
export function applyEdit(field: HTMLTextAreaElement, { from, to, insert, select }: Edit): void {
  field.focus();
  field.setSelectionRange(from, to);
  // The only way that keeps the undo history. It refuses while another one runs.
  if (!document.execCommand('insertText', false, insert)) {
    field.setRangeText(insert);
    field.dispatchEvent(new Event('input', { bubbles: true }));
  }
  field.setSelectionRange(...select);
}

/**
 * Gives a field the keyboard, behind what is half written there. In Safari, a field whose selection is set takes the focus: so
 * neither without the other.
 */
export function writeAtEnd(field: HTMLTextAreaElement, options?: FocusOptions): void {
  field.focus(options);
  field.setSelectionRange(field.value.length, field.value.length);
}

/**
 * To be called when a field has got another text than was typed, such as none after sending: what stood there before is no
 * longer taken back. Chromium would mix it with the new text.
 */
export function forgetUndo(field: HTMLTextAreaElement): void {
  // A phone's keyboard might close.
  if (!hasOwnKeyboard()) return;
  const { activeElement } = document;
  // A field that is moved loses its undo history, and in Firefox the focus, too.
  field.parentElement?.moveBefore?.(field, field.nextSibling);
  if (activeElement === field) field.focus({ preventScroll: true });
}

/** Replaces `from` to `to` of a text and then selects a part of the new text. */
export type Edit = {
  readonly from: number;
  readonly to: number;
  readonly insert: string;
  readonly select: readonly [from: number, to: number];
};

/** Puts marks around a selection, which stays selected; without one the caret stands between them. */
export const wrapSelection = (
  text: string,
  [from, to]: readonly [number, number],
  prefix: string,
  suffix = prefix,
): Edit => ({
  from,
  to,
  insert: prefix + text.slice(from, to) + suffix,
  select: [from + prefix.length, to + prefix.length],
});

/** Quotes the line that a selection begins in. */
export function quoteLine(text: string, [selected]: readonly [number, number]): Edit {
  const start = text.slice(0, selected).lastIndexOf('\n') + 1;
  return { from: start, to: start, insert: '> ', select: [selected + 2, selected + 2] };
}

/** An emoticon becomes its emoji as soon as its last character is typed, unless it stands in code. */
export function autoReplaceEmoticons(text: string, caret: number): Edit | null {
  const line = text.slice(0, caret).split('\n').at(-1) ?? '';
  const isInCode = line.split('`').length % 2 === 0;
  const typed = /\S*$/.exec(line)?.[0] ?? '';
  const insert = replaceEmoticons(typed);
  if (isInCode || insert === typed) return null;
  const from = caret - typed.length;
  return { from, to: caret, insert, select: [from + insert.length, from + insert.length] };
}

/**
 * After a change of the field, and after a composition, which must not be changed before its end: sets emoji for what was
 * typed, and not for what was pasted or has been undone.
 */
export function setEmoji(field: HTMLTextAreaElement, event: Event): void {
  const inputType = event instanceof InputEvent ? event.inputType : '';
  const { value, selectionEnd } = field;
  // Undoing selects what comes back, and the next letter would replace it.
  if (inputType === 'historyUndo') field.setSelectionRange(selectionEnd, selectionEnd);
  if (inputType !== 'insertText' && event.type !== 'compositionend') return;
  const emoji = autoReplaceEmoticons(value, selectionEnd);
  if (emoji) applyEdit(field, emoji);
}
