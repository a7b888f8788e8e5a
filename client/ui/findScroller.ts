/** Returns the nearest element that scrolls this one, or the element itself if it scrolls. */
export function findScroller(element: Element | null): Element | null {
  for (let outer = element; outer; outer = outer.parentElement)
    if (/auto|scroll/.test(getComputedStyle(outer).overflowY)) return outer;
  return null;
}
