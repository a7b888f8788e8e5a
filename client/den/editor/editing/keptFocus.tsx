import { type RefObject, useEffect, useRef } from 'react';
import { useDenEditor } from './editorContext.ts';
import { isBusy } from './editorStore.ts';

/** The plan takes the keys that mean the whole editor. */
export function focusPlan(editor: Element | null): void {
  editor?.querySelector<SVGElement>('svg[tabindex="0"]')?.focus({ preventScroll: true });
}

/**
 * Keeps the focus in the editor, so that its keys always reach it. What has the focus may go with the piece it belongs
 * to, be hidden as the editor opens, be disabled, or be out of reach while the editor waits for an upload.
 */
export function KeptFocus({ frame }: { frame: RefObject<HTMLElement | null> }) {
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
    // The plan would show a ring, which says nothing to who uses a mouse. Before the catalogue, that is what comes next.
    if (isByKeys.current && !isWaiting) focusPlan(frame.current);
    else frame.current?.querySelector<HTMLElement>(':scope > :not([inert])')?.focus({ preventScroll: true });
  });
  return null;
}
