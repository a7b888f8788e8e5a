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

/** An emoticon becomes its emoji as soon as its last character is typed: only the text before the caret counts. */
export function autoReplaceEmoticons(text: string, caret: number): Edit | null {
  const typed = text.slice(0, caret);
  const replaced = replaceEmoticons(typed);
  if (replaced === typed) return null;
  let from = 0;
  while (typed[from] === replaced[from]) from += 1;
  return { from, to: caret, insert: replaced.slice(from), select: [replaced.length, replaced.length] };
}
