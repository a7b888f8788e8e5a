import { type RefObject, useEffect, useRef } from 'react';
import { useDenEditor } from './editorContext.ts';
import { isBusy } from './editorStore.ts';

/** Moves the focus to the plan, where all shortcuts of the editor work. */
export function focusPlan(editor: Element | null): void {
  editor?.querySelector<SVGElement>('svg[tabindex="0"]')?.focus({ preventScroll: true });
}

/**
 * Keeps the focus inside the editor, so that its shortcuts always work. The focused element may be deleted, hidden as the
 * editor opens, disabled, or inert while the editor waits for an upload.
 */
export function EditorFocus({ frame }: { frame: RefObject<HTMLElement | null> }) {
  const { useDenEditorState } = useDenEditor();
  const isWaiting = isBusy(useDenEditorState());
  const isByKeys = useRef(false);
  const parked = useRef<Element | null>(null);
  useEffect(() => {
    const note = ({ type }: Event) => {
      isByKeys.current = type === 'keydown';
    };
    window.addEventListener('keydown', note, true);
    window.addEventListener('pointerdown', note, true);
    return () => {
      window.removeEventListener('keydown', note, true);
      window.removeEventListener('pointerdown', note, true);
    };
  }, []);

  useEffect(() => {
    const { activeElement: focused } = document;
    if (!isWaiting && parked.current) {
      if (parked.current instanceof HTMLElement) parked.current.focus({ preventScroll: true });
      parked.current = null;
    }
    if (focused !== document.body && focused?.checkVisibility() && !focused.matches(':disabled, [inert] *'))
      return;
    if (isWaiting) parked.current = focused;
    // After a key press, the plan gets the focus. After a click, the first part of the editor gets it, because the plan
    // would show a focus ring that means nothing to mouse users.
    if (isByKeys.current && !isWaiting) focusPlan(frame.current);
    else frame.current?.querySelector<HTMLElement>(':scope > :not([inert])')?.focus({ preventScroll: true });
  });
  return null;
}
