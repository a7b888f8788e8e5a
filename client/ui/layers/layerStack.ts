import { getLastFocused } from './focus/focusNear.ts';
import { keepTabInside } from './focus/keepTabInside.ts';

export type Layer = {
  readonly panel: HTMLElement;
  /**
   * Elements that can get the focus back, best first: the control that opened the layer, then the
   * openers of the layer around it.
   */
  readonly openers: readonly Element[];
  /** Called on Escape. */
  onClose(): void;
  /**
   * Called for every key that nothing inside has handled, before the layer handles Escape and Tab. Call `preventDefault` to
   * keep the layer from handling them.
   */
  onKey(event: KeyboardEvent, panel: HTMLElement): void;
};

/** The open layers, newest last. Only the newest gets keys. */
const layers: Layer[] = [];

/**
 * True if a dialog, menu or drawer is open. Check this before a whole screen handles Escape or Tab. An open layer stops
 * these two keys, so listeners on the window don't need this check unless they use `capture`.
 */
export const isLayerOpen = (): boolean => layers.length > 0;

export const isNewestLayer = (panel: HTMLElement | null): boolean => layers.at(-1)?.panel === panel;

export const findLayerAround = (element: Element | undefined): Layer | undefined =>
  element && layers.find(({ panel }) => panel.contains(element));

export const isOpen = (layer: Layer | undefined): layer is Layer => layers.some(one => one === layer);

/** Returns a function that removes the layer. */
export function addLayer(layer: Layer): () => void {
  if (layers.length === 0) {
    document.addEventListener('keydown', handleOutsideEscape, true);
    document.addEventListener('keydown', handleKeyDown);
  }
  layers.push(layer);
  return () => {
    layers.splice(layers.indexOf(layer), 1);
    if (layers.length > 0) return;
    document.removeEventListener('keydown', handleOutsideEscape, true);
    document.removeEventListener('keydown', handleKeyDown);
  };
}

/** Presses the innermost visible back button (`data-back`) inside an element. Returns false if there is none. */
export function pressBackInside(place: ParentNode): boolean {
  const button = [...place.querySelectorAll<HTMLElement>('[data-back]:not(:disabled)')].findLast(
    one => one.checkVisibility() && !one.closest('[inert]'),
  );
  button?.click();
  return button !== undefined;
}

/**
 * Handles the back button of a phone or browser: goes one step back inside the newest layer, or closes it. Returns
 * false if no layer is open.
 */
export function stepBackInLayer(): boolean {
  const newest = layers.at(-1);
  if (newest && !pressBackInside(newest.panel)) newest.onClose();
  return newest !== undefined;
}

/** Returns the focused element and the openers of the layer around it. */
export function findOpeners(): readonly Element[] {
  // A button disabled by its own press loses the focus, possibly before the code of its dialog has loaded.
  const last = getLastFocused();
  const focused = last?.matches(':disabled') ? last : document.activeElement;
  if (!focused) return [];
  return [focused, ...(findLayerAround(focused)?.openers ?? [])];
}

function handleKeyDown(event: KeyboardEvent) {
  const newest = layers.at(-1);
  if (!newest) return;
  if (event.key === 'Escape' || event.key === 'Tab') event.stopImmediatePropagation();
  // During IME composition, Escape only cancels the composition.
  if (event.defaultPrevented || event.isComposing) return;
  newest.onKey(event, newest.panel);
  if (event.defaultPrevented) return;
  keepTabInside(event, newest.panel);
  if (event.key !== 'Escape') return;
  event.preventDefault();
  newest.onClose();
}

/**
 * Closes the newest layer if the user presses Escape while typing outside it. The field doesn't get
 * the key, so no text is lost.
 */
function handleOutsideEscape(event: KeyboardEvent) {
  const isInside = event.target instanceof Node && layers.at(-1)?.panel.contains(event.target);
  if (event.key === 'Escape' && !isInside) handleKeyDown(event);
}
