/** Whether somebody writes in a field outside of this part of the page: no answer takes the keyboard from there. */
export const writesOutside = (part?: Element | null): boolean => {
  const { activeElement } = document;
  return activeElement?.matches('input, textarea') === true && !part?.contains(activeElement);
};
