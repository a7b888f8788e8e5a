import { type RefObject, useEffect, useLayoutEffect } from 'react';

/** As high as its text, up to what its style allows; from there on it scrolls. */
function grow(field: HTMLTextAreaElement) {
  const around = field.parentElement;
  // While the field is measured, what lies around it must keep its size: the conversation above would lose its place.
  if (around) around.style.height = `${around.offsetHeight}px`;
  field.style.overflowY = 'hidden';
  field.style.height = 'auto';
  field.style.height = `${field.scrollHeight}px`;
  if (around) around.style.height = '';
  if (field.scrollHeight > field.clientHeight + 1) field.style.overflowY = 'auto';
}

/** Lets a text field grow with its text. */
export function useAutoGrow(fieldRef: RefObject<HTMLTextAreaElement | null>, text: string): void {
  // biome-ignore lint/correctness/useExhaustiveDependencies: another text needs another height
  useLayoutEffect(() => {
    if (fieldRef.current) grow(fieldRef.current);
  }, [fieldRef, text]);

  useEffect(() => {
    const field = fieldRef.current;
    if (!field) return;
    let width = field.offsetWidth;
    const observer = new ResizeObserver(() => {
      if (field.offsetWidth !== width) {
        width = field.offsetWidth;
        grow(field);
      }
      // The line that one writes stays in sight when a phone is turned or its keyboard opens.
      if (field === document.activeElement && field.selectionEnd === field.value.length)
        field.scrollTop = field.scrollHeight;
    });
    observer.observe(field);
    return () => observer.disconnect();
  }, [fieldRef]);
}
