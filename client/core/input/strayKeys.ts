/** True for a text area in which this Enter adds a line, instead of sending the text. */
const addsLine = ({ target, shiftKey }: KeyboardEvent): boolean =>
  target instanceof HTMLTextAreaElement && (shiftKey || !target.hasAttribute('enterkeyhint'));

/**
 * Makes Enter and Escape act only once while they are held, on the whole page: otherwise, they would close one layer after
 * the other, or press what the first press has opened. Also ignores Enter that ends an IME composition.
 */
export function ignoreStrayKeys(): void {
  const onKeyDown = (event: KeyboardEvent) => {
    const { key, keyCode, repeat } = event;
    if (key !== 'Enter' && key !== 'Escape') return;
    const isHeld = repeat && !(key === 'Enter' && addsLine(event));
    if (isHeld) event.preventDefault();
    // In Safari, the composition has already ended here, and only the key code 229 shows that there was one.
    if (isHeld || (key === 'Enter' && keyCode === 229)) event.stopImmediatePropagation();
  };
  window.addEventListener('keydown', onKeyDown, true);
}
