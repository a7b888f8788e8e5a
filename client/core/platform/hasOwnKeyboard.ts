/** On phones the keyboard takes half of the window, and covers what one wants to see. */
export const hasOwnKeyboard = (): boolean => matchMedia('(hover: hover)').matches;
