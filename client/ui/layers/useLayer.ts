import { type RefObject, useEffectEvent, useLayoutEffect, useState } from 'react';
import { canContinueTyping, focusNear, getAncestors } from './focus/focusNear.ts';
import { addLayer, findLayerAround, findOpeners, isNewestLayer, isOpen, type Layer } from './layerStack.ts';

type LayerOptions = {
  /** Called on Escape. */
  onClose(): void;
  /** See `Layer`. */
  onKey?: Layer['onKey'];
  /** Selector of the element that gets the focus first. Null focuses the panel itself. */
  focusFirst?: string | null;
  /** Return true to leave the focus where the user is typing, until Tab moves it into the panel. */
  leavesFocus?(): boolean;
};

const FIELDS = ':is(input, textarea, select):not(:disabled)';

const canFocus = (element: Element) => element.checkVisibility() && !element.matches(':disabled');

/**
 * Makes a panel a layer while it is mounted: the focus moves in and returns later, Tab stays inside, and Escape closes it.
 * Returns a function that checks if the panel is the newest layer.
 */
export function useLayer(
  panelRef: RefObject<HTMLElement | null>,
  { onClose, onKey, focusFirst = FIELDS, ...options }: LayerOptions,
): () => boolean {
  // Read before the panel is mounted, because a field inside may focus itself.
  const [openers] = useState(findOpeners);
  const [ancestors] = useState(() => openers.flatMap(getAncestors));
  const [parentLayer] = useState(() => findLayerAround(openers[0]));
  const close = useEffectEvent(onClose);
  const leavesFocus = useEffectEvent(() => options.leavesFocus?.());
  const handleKey = useEffectEvent((event: KeyboardEvent, panel: HTMLElement) => onKey?.(event, panel));

  useLayoutEffect(() => {
    const panel = panelRef.current;
    if (!panel) return;
    const removeLayer = addLayer({
      panel,
      openers,
      onClose: () => close(),
      onKey: (event, inside) => handleKey(event, inside),
    });
    if (!panel.contains(document.activeElement) && !leavesFocus()) {
      const first = (focusFirst && panel.querySelector<HTMLElement>(focusFirst)) || panel;
      // Focusing the first field doesn't scroll a dialog. A list scrolls to the chosen row.
      first.focus({ preventScroll: focusFirst === FIELDS });
      // Browsers put the caret of a text area before its text.
      if (first instanceof HTMLTextAreaElement)
        first.setSelectionRange(first.value.length, first.value.length);
    }

    return () => {
      removeLayer();
      const focused = document.activeElement;
      // If the user has focused something else since, the focus stays there.
      if (focused !== document.body && !panel.contains(focused)) return;
      // While the dialog below this layer is open, nothing behind that dialog may get the focus.
      const isBehind = (one: Element) => isOpen(parentLayer) && !parentLayer.panel.contains(one);
      const opener = openers.find(one => canFocus(one) && !isBehind(one) && canContinueTyping(one));
      // The opener may be gone, such as a button in a removed row.
      focusNear(
        opener instanceof HTMLElement ? opener : ancestors.find(element => element.checkVisibility()),
      );
    };
  }, [panelRef, openers, ancestors, parentLayer, focusFirst]);

  return () => isNewestLayer(panelRef.current);
}
