/** For a button in a message that goes when it is pressed: the keyboard goes on from the message. */
export function leaveButton(button: Element): void {
  if (document.activeElement === button) button.closest('article')?.focus();
}
