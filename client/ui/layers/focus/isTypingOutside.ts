/** True if the user is typing in a field outside this part of the page. Don't take the focus from there. */
export const isTypingOutside = (part?: Element | null): boolean => {
  const { activeElement } = document;
  return activeElement?.matches('input, textarea') === true && !part?.contains(activeElement);
};
