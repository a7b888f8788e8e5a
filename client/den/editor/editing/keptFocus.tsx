import { type RefObject, useEffect, useRef } from 'react';
import { useDenEditor } from './editorContext.ts';
import { isBusy } from './editorStore.ts';

/** The plan takes the keys that mean the whole editor. */
export function focusPlan(editor: Element | null): void {
  editor?.querySelector<SVGElement>('svg[tabindex="0"]')?.focus({ preventScroll: true });
}

/**
 * Keeps the focus in the editor. What has it may go with the piece it belongs to, be disabled, or be out of reach while
 * the editor waits: then the plan takes over, or the panel until the wait is over.
 */
export function KeptFocus({ frame }: { frame: RefObject<HTMLElement | null> }) {
  const { useState } = useDenEditor();
  const isWaiting = isBusy(useState());
  const parked = useRef<{ readonly from: Element | null } | null>(null);
  useEffect(() => {
    const { activeElement: focused } = document;
    if (!isWaiting && parked.current) {
      const { from } = parked.current;
      parked.current = null;
      if (from instanceof HTMLElement && from.isConnected) from.focus({ preventScroll: true });
      else focusPlan(frame.current);
      return;
    }
    if (focused !== document.body && !focused?.matches(':disabled, [inert] *')) return;
    if (!isWaiting) return focusPlan(frame.current);
    parked.current = { from: focused };
    frame.current?.querySelector<HTMLElement>(':scope > :last-child')?.focus({ preventScroll: true });
  });
  return null;
}
