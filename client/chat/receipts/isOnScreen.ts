/** True if part of the row is visible in the list and the window, and nothing covers its middle. */
export function isOnScreen(row: Element, list: Element): boolean {
  const [part, view] = [row.getBoundingClientRect(), list.getBoundingClientRect()];
  const left = Math.max(part.left, view.left, 0);
  const top = Math.max(part.top, view.top, 0);
  const right = Math.min(part.right, view.right, window.innerWidth);
  const bottom = Math.min(part.bottom, view.bottom, window.innerHeight);
  if (right <= left || bottom <= top) return false;
  const uppermost = document.elementFromPoint((left + right) / 2, (top + bottom) / 2);
  return uppermost !== null && row.contains(uppermost);
}
