/** Moves the focus from a button to its message. Call this if pressing the button removes it. */
export function moveFocusToMessage(button: Element): void {
  if (document.activeElement === button) button.closest('article')?.focus();
}
