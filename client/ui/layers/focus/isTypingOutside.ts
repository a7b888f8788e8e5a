/** True if a field outside this part of the page has the focus. The user may be typing there, so don't take the focus. */
export const isTypingOutside = (part?: Element | null): boolean => {
  const { activeElement } = document;
  return activeElement?.matches('input, textarea') === true && !part?.contains(activeElement);
};
