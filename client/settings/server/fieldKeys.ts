import type { KeyboardEvent } from 'react';

/** Enter finishes editing a field. Escape leaves it without closing the dialog around it. */
export const createFieldKeyHandler = (finish: () => void, leave: () => void) => (event: KeyboardEvent) => {
  if (event.nativeEvent.isComposing || (event.key !== 'Enter' && event.key !== 'Escape')) return;
  event.preventDefault();
  if (event.key === 'Enter') finish();
  else leave();
};
