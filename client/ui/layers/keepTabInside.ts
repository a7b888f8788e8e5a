const TAB_STOPS =
  ':is(a[href], button, input, textarea, select, summary, [tabindex]):not(:disabled, [tabindex="-1"])';

/** What the Tab key stops at inside an element. */
export const tabStopsIn = (element: Element): readonly HTMLElement[] =>
  [...element.querySelectorAll<HTMLElement>(TAB_STOPS)].filter(
    stop => stop.checkVisibility() && !stop.closest('[inert]'),
  );

/** Lets the Tab key walk round inside a panel instead of leaving it. */
export function keepTabInside(event: KeyboardEvent, panel: HTMLElement): void {
  if (event.key !== 'Tab') return;
  const stops = tabStopsIn(panel);
  const [edge, opposite] = event.shiftKey ? [stops[0], stops.at(-1)] : [stops.at(-1), stops[0]];
  const focused = document.activeElement;
  const staysInside = focused !== edge && focused !== panel && panel.contains(focused);
  if (staysInside) return;
  event.preventDefault();
  (opposite ?? panel).focus();
}
