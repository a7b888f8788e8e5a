import { type RefObject, useEffectEvent, useLayoutEffect, useState } from 'react';
import { noteOpening } from '../layoutShifts.ts';
import { ancestorsOf, focusNear, mayWriteOn } from './focus/focusNear.ts';
import { addLayer, findOpeners, isNewestLayer, isOpen, type Layer, layerAround } from './layerStack.ts';

type LayerWishes = {
  /** Called by the Escape key. */
  onClose(): void;
  /** See `Layer`. */
  onKey?: Layer['onKey'];
  /** What gets the focus at first; null for the panel itself. */
  focusFirst?: string | null;
  /** Asked as it opens: whether somebody writes, who keeps the focus until the Tab key leads into the panel. */
  leavesFocus?(): boolean;
};

const FIELDS = ':is(input, textarea, select):not(:disabled)';

const canFocus = (element: Element) => element.checkVisibility() && !element.matches(':disabled');

/**
 * Makes a panel a layer of its own while it is mounted: the focus moves in and later returns, the Tab key stays inside,
 * and the Escape key closes it. Gives a function that tells whether the panel is the newest layer.
 */
export function useLayer(
  panelRef: RefObject<HTMLElement | null>,
  { onClose, onKey, focusFirst = FIELDS, ...wishes }: LayerWishes,
): () => boolean {
  // Noted before anything is mounted, since a field inside may take the focus by itself.
  const [openers] = useState(findOpeners);
  const [around] = useState(() => openers.flatMap(ancestorsOf));
  const [below] = useState(() => layerAround(openers[0]));
  const close = useEffectEvent(onClose);
  const leavesFocus = useEffectEvent(() => wishes.leavesFocus?.());
  const handleKey = useEffectEvent((event: KeyboardEvent, panel: HTMLElement) => onKey?.(event, panel));

  useLayoutEffect(() => {
    const panel = panelRef.current;
    if (!panel) return;
    noteOpening(panel);
    const removeLayer = addLayer({
      panel,
      openers,
      onClose: () => close(),
      onKey: (event, inside) => handleKey(event, inside),
    });
    if (!panel.contains(document.activeElement) && !leavesFocus())
      ((focusFirst && panel.querySelector<HTMLElement>(focusFirst)) || panel).focus();

    return () => {
      removeLayer();
      const focused = document.activeElement;
      // If something else was pressed meanwhile, the focus stays there.
      if (focused !== document.body && !panel.contains(focused)) return;
      // While the dialog below is open, nothing behind that gets the keyboard.
      const isBehind = (one: Element) => isOpen(below) && !below.panel.contains(one);
      const opener = openers.find(one => canFocus(one) && !isBehind(one) && mayWriteOn(one));
      // The button may be gone, such as that of a row which was deleted.
      focusNear(opener instanceof HTMLElement ? opener : around.find(element => element.checkVisibility()));
    };
  }, [panelRef, openers, around, below, focusFirst]);

  return () => isNewestLayer(panelRef.current);
}
