import { type RefObject, useLayoutEffect, useRef } from 'react';
import { forgetUndo } from './edits.ts';

/**
 * Keeps a text field's undo history and caret correct when the app sets its text. Returns a function to call with the new
 * text after each change by the user, because the undo history already contains those changes.
 */
export function useTypedText(
  fieldRef: RefObject<HTMLTextAreaElement | null>,
  text: string,
): (text: string) => void {
  const typed = useRef(text);
  const { selectionStart = 0, selectionEnd = 0 } = fieldRef.current ?? {};
  useLayoutEffect(() => {
    const before = typed.current;
    typed.current = text;
    const field = fieldRef.current;
    if (!field || text === before) return;
    forgetUndo(field);
    // Browsers move the caret to the end. If a failed text was put before the typed text, the caret keeps
    // its place in the typed text.
    const added = text.length - before.length;
    if (before && text.endsWith(before) && document.activeElement === field)
      field.setSelectionRange(selectionStart + added, selectionEnd + added);
  }, [fieldRef, text, selectionStart, selectionEnd]);
  return now => {
    typed.current = now;
  };
}
