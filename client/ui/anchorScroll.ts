/** Finds the first element inside `parent` that starts at `top` or below. */
function findFirstBelow(top: number, parent: Element): Element | undefined {
  for (const child of parent.children) {
    const box = child.getBoundingClientRect();
    if (box.bottom <= top) continue;
    const found = box.top >= top ? child : findFirstBelow(top, child);
    if (found) return found;
  }
  return undefined;
}

/**
 * Scroll anchoring for a page whose width changes, such as on a rotated tablet: the visible content stays in place, even if
 * the number of columns changes. Not all browsers do this, and none do if the page's padding or heights depend on the
 * window size. Can be used as a `ref`.
 */
export function anchorScroll(page: HTMLElement | null): () => void {
  if (!page) return () => undefined;
  // `offsetWidth` includes the scroll bar, so it stays the same when the bar appears or disappears.
  let width = page.offsetWidth;
  /**
   * Last scroll position set by this function. While the page is still at that position, the old anchor is kept, so turning
   * the tablet back shows the same content again.
   */
  let ownTop = 0;
  let anchor: { readonly element: Element; readonly top: number } | undefined;
  const getTop = (element: Element) => element.getBoundingClientRect().top - page.getBoundingClientRect().top;

  const updateAnchor = () => {
    // A new width may also scroll the page before the observer is called.
    if (page.scrollTop === ownTop || page.offsetWidth !== width) return;
    ownTop = Number.NaN;
    const element = page.scrollTop > 0 && findFirstBelow(page.getBoundingClientRect().top, page);
    const found = element && { element, top: getTop(element) };
    // If a long list has not rendered its items yet, `findFirstBelow` finds its last item, far away.
    anchor = found && found.top < page.clientHeight ? found : undefined;
  };
  const observer = new ResizeObserver(() => {
    if (page.offsetWidth === width) return;
    width = page.offsetWidth;
    // The anchor may be deleted, or hidden at this width.
    if (!anchor?.element.checkVisibility()) return;
    page.scrollTop += getTop(anchor.element) - anchor.top;
    ownTop = page.scrollTop;
  });
  observer.observe(page);
  page.addEventListener('scroll', updateAnchor, { passive: true });
  return () => {
    observer.disconnect();
    page.removeEventListener('scroll', updateAnchor);
  };
}
