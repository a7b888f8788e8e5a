import { type RefObject, useEffectEvent, useLayoutEffect, useState } from 'react';

interface Layer {
  panel: HTMLElement;
  /** Where the focus goes back to: the control that opened it, or, once that is gone, what opened the layer it stood in. */
  openers: Element[];
}

/** The open layers, newest last: keys belong to the newest alone. */
const layers: Layer[] = [];

const FIELDS = ':is(input, textarea, select):not(:disabled)';

/**
 * Makes a panel a layer of its own while it is mounted: the focus moves in and later returns,
 * and every key that nothing inside has used goes to `onKey`, which calls `preventDefault` on those it takes.
 * Gives a function that tells whether the panel is the newest layer.
 */
export function useLayer(
  panelRef: RefObject<HTMLElement | null>,
  onKey: (event: KeyboardEvent) => void,
  focusFirst = FIELDS,
): () => boolean {
  // Noted before anything is mounted, since a field inside may take the focus by itself.
  const [openers] = useState(findOpeners);
  const handleKey = useEffectEvent(onKey);

  useLayoutEffect(() => {
    const panel = panelRef.current;
    if (!panel) return;
    const layer = { panel, openers };
    const onKeyDown = (event: KeyboardEvent) => {
      // The Escape key that ends a composed character is not meant for the layer.
      if (layers.at(-1) === layer && !event.defaultPrevented && !event.isComposing) handleKey(event);
    };
    layers.push(layer);
    document.addEventListener('keydown', onKeyDown);
    if (!panel.contains(document.activeElement))
      (panel.querySelector<HTMLElement>(focusFirst) ?? panel).focus();

    return () => {
      layers.splice(layers.indexOf(layer), 1);
      document.removeEventListener('keydown', onKeyDown);
      const focused = document.activeElement;
      // Whoever has pressed something else meanwhile keeps the focus there.
      if (focused !== document.body && !panel.contains(focused)) return;
      const opener = openers.find(element => element.isConnected);
      if (opener instanceof HTMLElement) opener.focus();
    };
  }, [panelRef, openers, focusFirst]);

  return () => layers.at(-1)?.panel === panelRef.current;
}

function findOpeners(): Element[] {
  const focused = document.activeElement;
  if (!focused) return [];
  const around = layers.find(layer => layer.panel.contains(focused));
  return [focused, ...(around?.openers ?? [])];
}
