import { closeDialog, openDialog, useOpenDialogs } from '#core/navigation/screens.ts';

/** Ctrl+K, or Cmd+K on a Mac, also while somebody types. */
function onKeyDown(event: KeyboardEvent): void {
  if (event.code !== 'KeyK' || !(event.ctrlKey || event.metaKey) || event.shiftKey || event.altKey) return;
  // Browsers have a use of their own for it.
  event.preventDefault();
  if (event.repeat) return;
  if (useOpenDialogs.getState().quickSwitcher) closeDialog('quickSwitcher');
  else openDialog('quickSwitcher');
}

/** Gives the function that ends it. */
export function hearSwitcherKey(): () => void {
  window.addEventListener('keydown', onKeyDown);
  return () => window.removeEventListener('keydown', onKeyDown);
}
