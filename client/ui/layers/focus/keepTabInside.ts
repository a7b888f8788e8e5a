import { getLastFocused } from './focusNear.ts';

const TAB_STOPS =
  ':is(a[href], button, input, textarea, select, summary, [tabindex]):not(:disabled, [tabindex="-1"])';

/** Notices that may need an answer, such as an invitation. Shown above every panel. */
const NOTICES = '[data-notice]';

/** Returns the elements inside `element` that Tab stops at. */
export const getTabStops = (element: Element): readonly HTMLElement[] =>
  [...element.querySelectorAll<HTMLElement>(TAB_STOPS)].filter(
    stop => stop.checkVisibility() && !stop.closest('[inert]'),
  );

/**
 * Keeps Tab inside a panel and the notices above it. If the focused button was disabled by its own press, Tab
 * continues from that button.
 */
export function keepTabInside(event: KeyboardEvent, panel: HTMLElement): void {
  if (event.key !== 'Tab') return;
  const { DOCUMENT_POSITION_PRECEDING, DOCUMENT_POSITION_FOLLOWING } = Node;
  const [step, first, side] = event.shiftKey
    ? [-1, -1, DOCUMENT_POSITION_PRECEDING]
    : [1, 0, DOCUMENT_POSITION_FOLLOWING];
  const isLost = document.activeElement === document.body;
  const focused = isLost ? getLastFocused() : document.activeElement;
  const parts = [panel, ...document.querySelectorAll(NOTICES)]
    .map(element => ({ element, stops: getTabStops(element) }))
    .filter(({ element, stops }) => element === panel || stops.length > 0);
  const here = focused === panel ? -1 : parts.findIndex(({ element }) => element.contains(focused));
  const ahead = parts[here]?.stops.filter(stop => (focused?.compareDocumentPosition(stop) ?? 0) & side) ?? [];
  if (ahead.length > 0 && !isLost) return;
  event.preventDefault();
  const next = here < 0 ? parts[0] : parts.at((here + step) % parts.length);
  (ahead.at(first) ?? next?.stops.at(first) ?? panel).focus();
}
