import type { Edit } from './edits.ts';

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
