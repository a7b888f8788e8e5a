import { lastFocused, leftText } from './focus/focusNear.ts';
import { keepTabInside } from './focus/keepTabInside.ts';

export type Layer = {
  readonly panel: HTMLElement;
  /** Where the focus goes back to: the control that opened it, or, once that is gone, what opened the layer it stood in. */
  readonly openers: readonly Element[];
  /** Called by the Escape key. */
  onClose(): void;
  /** Hears every key that nothing inside has used, before Escape and Tab do what they always do; `preventDefault` keeps them from it. */
  onKey(event: KeyboardEvent, panel: HTMLElement): void;
};

/** The open layers, newest last: keys belong to the newest alone. */
const layers: Layer[] = [];

/**
 * Whether a dialog, menu or drawer has the keyboard. To be asked before a whole screen takes Escape or Tab. While one is
 * open, these two keys end here, so listeners of the window need to ask only when they capture.
 */
export const isLayerOpen = (): boolean => layers.length > 0;

export const isNewestLayer = (panel: HTMLElement | null): boolean => layers.at(-1)?.panel === panel;

/** The open layer that an element stands in. */
export const layerAround = (element: Element | undefined): Layer | undefined =>
  element && layers.find(({ panel }) => panel.contains(element));

export const isOpen = (layer: Layer | undefined): layer is Layer => layers.some(one => one === layer);

/** Gives the way to take it away again. */
export function addLayer(layer: Layer): () => void {
  if (layers.length === 0) {
    document.addEventListener('keydown', onEscapeBeside, true);
    document.addEventListener('keydown', onKeyDown);
  }
  layers.push(layer);
  return () => {
    layers.splice(layers.indexOf(layer), 1);
    if (layers.length > 0) return;
    document.removeEventListener('keydown', onEscapeBeside, true);
    document.removeEventListener('keydown', onKeyDown);
  };
}

/**
 * Presses the button that leads one step back inside `place`, which has the attribute `data-back`. The innermost one comes
 * last. False where none is in reach.
 */
export function pressBackInside(place: ParentNode): boolean {
  const button = [...place.querySelectorAll<HTMLElement>('[data-back]:not(:disabled)')].findLast(
    one => one.checkVisibility() && !one.closest('[inert]'),
  );
  button?.click();
  return button !== undefined;
}

/** For the back button of a phone or browser: one step back inside the newest layer, or out of it. False when none is open. */
export function stepBackInLayer(): boolean {
  const newest = layers.at(-1);
  if (newest && !pressBackInside(newest.panel)) newest.onClose();
  return newest !== undefined;
}

/** What has the focus, and what opened the layer around it. A text comes before what was only pressed by mouse. */
export function findOpeners(): readonly Element[] {
  // A button that its own press has switched off loses the focus, maybe before the code of its dialog is here.
  const last = lastFocused();
  const focused = last?.matches(':disabled') ? last : document.activeElement;
  if (!focused) return [];
  return [leftText(), focused, ...(layerAround(focused)?.openers ?? [])].filter(one => one !== undefined);
}

function onKeyDown(event: KeyboardEvent) {
  const newest = layers.at(-1);
  if (!newest) return;
  if (event.key === 'Escape' || event.key === 'Tab') event.stopImmediatePropagation();
  // The Escape key that ends a composed character is not meant for the layer.
  if (event.defaultPrevented || event.isComposing) return;
  newest.onKey(event, newest.panel);
  if (event.defaultPrevented) return;
  keepTabInside(event, newest.panel);
  if (event.key !== 'Escape') return;
  event.preventDefault();
  newest.onClose();
}

/** Whoever writes on beside an open layer closes that first, and drops nothing of what they write. */
function onEscapeBeside(event: KeyboardEvent) {
  const isInside = event.target instanceof Node && layers.at(-1)?.panel.contains(event.target);
  if (event.key === 'Escape' && !isInside) onKeyDown(event);
}
