import { type RefObject, useEffect, useLayoutEffect } from 'react';

/** Sets the field's height to that of its text, up to the maximum in its style. Longer texts scroll. */
function grow(field: HTMLTextAreaElement) {
  const around = field.parentElement;
  // The parent element keeps its height during the measurement, or the list of messages would scroll.
  if (around) around.style.height = `${around.offsetHeight}px`;
  field.style.overflowY = 'hidden';
  field.style.height = 'auto';
  field.style.height = `${field.scrollHeight}px`;
  if (around) around.style.height = '';
  if (field.scrollHeight > field.clientHeight + 1) field.style.overflowY = 'auto';
}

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
      // Keeps the caret's line visible when a phone is rotated or its keyboard opens.
      if (field === document.activeElement && field.selectionEnd === field.value.length)
        field.scrollTop = field.scrollHeight;
    });
    observer.observe(field);
    return () => observer.disconnect();
  }, [fieldRef]);
}
