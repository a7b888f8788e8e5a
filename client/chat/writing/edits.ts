import { hasOwnKeyboard } from '#core/platform/hasOwnKeyboard.ts';
import { replaceEmoticons } from '../markup/emoji.ts';

/** Changes a text field as if the user had typed it: the change can be undone, and the field fires its input event. */
export function applyEdit(field: HTMLTextAreaElement, { from, to, insert, select }: Edit): void {
  field.focus();
  field.setSelectionRange(from, to);
  // Only `execCommand` keeps the undo history. It returns false while another command runs.
  if (!document.execCommand('insertText', false, insert)) {
    field.setRangeText(insert);
    field.dispatchEvent(new Event('input', { bubbles: true }));
  }
  field.setSelectionRange(...select);
}

/**
 * Moves the focus to a field and the caret to its end. Both together: in Safari, setting a field's
 * selection also takes the focus.
 */
export function writeAtEnd(field: HTMLTextAreaElement, options?: FocusOptions): void {
  field.focus(options);
  field.setSelectionRange(field.value.length, field.value.length);
}

/**
 * Call this after setting a field's text, for example after sending. Undo would otherwise mix the old text
 * with the new one in Chromium.
 */
export function forgetUndo(field: HTMLTextAreaElement): void {
  // Not on phones, because moving the field in the page, as below, might close the keyboard.
  if (!hasOwnKeyboard()) return;
  const { activeElement } = document;
  // Moving a field in the page clears its undo history. In Firefox, the field also loses the focus.
  field.parentElement?.moveBefore?.(field, field.nextSibling);
  if (activeElement === field) field.focus({ preventScroll: true });
}

/** Replaces the text between `from` and `to`, then selects a part of the new text. */
export type Edit = {
  readonly from: number;
  readonly to: number;
  readonly insert: string;
  readonly select: readonly [from: number, to: number];
};

/** Puts marks around the selection, which stays selected. Without a selection, the caret is put between them. */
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

/** Quotes the line where the selection starts. */
export function quoteLine(text: string, [selected]: readonly [number, number]): Edit {
  const start = text.slice(0, selected).lastIndexOf('\n') + 1;
  return { from: start, to: start, insert: '> ', select: [selected + 2, selected + 2] };
}

/** Replaces an emoticon with its emoji when its last character is typed, except in code. */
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
 * Replaces typed emoticons with emoji, but not pasted or undone ones. Call this after each change, and when a character has
 * been composed: until then, the text must not change.
 */
export function setEmoji(field: HTMLTextAreaElement, event: Event): void {
  const inputType = event instanceof InputEvent ? event.inputType : '';
  const { value, selectionEnd } = field;
  // Clear the selection after an undo. Otherwise the next letter would replace the restored text.
  if (inputType === 'historyUndo') field.setSelectionRange(selectionEnd, selectionEnd);
  if (inputType !== 'insertText' && event.type !== 'compositionend') return;
  const emoji = autoReplaceEmoticons(value, selectionEnd);
  if (emoji) applyEdit(field, emoji);
}
