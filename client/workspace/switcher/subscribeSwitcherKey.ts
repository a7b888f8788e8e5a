import { closeDialog, openDialog, useOpenDialogs } from '#core/navigation/screens.ts';

/** Handles Ctrl+K, or Cmd+K on a Mac, even while the user is typing. */
function onKeyDown(event: KeyboardEvent): void {
  if (event.code !== 'KeyK' || !(event.ctrlKey || event.metaKey) || event.shiftKey || event.altKey) return;
  // Keep the browser from using this shortcut for something else.
  event.preventDefault();
  if (event.repeat) return;
  if (useOpenDialogs.getState().quickSwitcher) closeDialog('quickSwitcher');
  else openDialog('quickSwitcher');
}

/** Returns a function that unsubscribes. */
export function subscribeSwitcherKey(): () => void {
  window.addEventListener('keydown', onKeyDown);
  return () => window.removeEventListener('keydown', onKeyDown);
}
