import type { MouseEvent } from 'react';

/**
 * Use this as `onMouseDown` for buttons that are pressed while typing. The text field keeps the focus, and phones
 * keep their keyboard open.
 */
export const keepFocus = (event: MouseEvent): void => event.preventDefault();
