/** A click on a label counts as one on its control, which gets a click of its own. */
const getControl = (target: EventTarget | null): EventTarget | null =>
  (target instanceof Element && (target.closest('a, button') ?? target.closest('label')?.control)) || target;

/** Browsers also count quick taps in one place that belong to different screens. */
const isTap = (event: MouseEvent): boolean => 'pointerType' in event && event.pointerType === 'touch';

/**
 * Ignores the second click of a double click if it hits something that the first click has opened or moved there: a button
 * in a new dialog, an item of a new menu, or the next row. Browsers count the clicks, so this never affects keys and scripts.
 */
export function ignoreSecondClicks(): void {
  let pressed: EventTarget | null = null;
  const onClick = (event: MouseEvent) => {
    const control = getControl(event.target);
    if (event.detail < 2 || isTap(event)) pressed = control;
    else if (control !== pressed) {
      event.preventDefault();
      event.stopImmediatePropagation();
    }
  };
  window.addEventListener('click', onClick, true);
}
