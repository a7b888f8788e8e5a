/** False on phones, where the keyboard appears on the screen and covers half of the window. */
export const hasOwnKeyboard = (): boolean => matchMedia('(hover: hover)').matches;
