import type { MouseEvent } from 'react';

/** For `onMouseDown` of what is pressed while one writes: the focus, and on phones the keyboard, stays in the text. */
export const keepFocus = (event: MouseEvent): void => event.preventDefault();
