/** The first element that begins in view, after what has been scrolled away. */
function firstBelow(top: number, parent: Element): Element | undefined {
  for (const child of parent.children) {
    const box = child.getBoundingClientRect();
    if (box.bottom <= top) continue;
    const found = box.top >= top ? child : firstBelow(top, child);
    if (found) return found;
  }
  return undefined;
}

/**
 * Scroll anchoring for a page that becomes wider or narrower, as when a tablet is turned: what one was looking at stays where it
 * is, however many columns there are now. Not all browsers do that, and none where the page's paddings or heights hang on the
 * size of the window. Can be used as a `ref`.
 */
export function anchorScroll(page: HTMLElement | null): () => void {
  if (!page) return () => undefined;
  // With the scroll bar, which comes and goes with what is loaded.
  let width = page.offsetWidth;
  /** Where this file has scrolled to last: turned back, the page shows again what it showed before. */
  let ownTop = 0;
  let anchor: { readonly element: Element; readonly top: number } | undefined;
  const topOf = (element: Element) => element.getBoundingClientRect().top - page.getBoundingClientRect().top;

  const look = () => {
    // A new width may push the page, too, before the observer hears of it.
    if (page.scrollTop === ownTop || page.offsetWidth !== width) return;
    ownTop = Number.NaN;
    const element = page.scrollTop > 0 && firstBelow(page.getBoundingClientRect().top, page);
    const found = element && { element, top: topOf(element) };
    // Where a long list has not drawn its items yet, the next element is its last one, far away.
    anchor = found && found.top < page.clientHeight ? found : undefined;
  };
  const sizes = new ResizeObserver(() => {
    if (page.offsetWidth === width) return;
    width = page.offsetWidth;
    // It may be gone, or have no room at this width.
    if (!anchor?.element.checkVisibility()) return;
    page.scrollTop += topOf(anchor.element) - anchor.top;
    ownTop = page.scrollTop;
  });
  sizes.observe(page);
  page.addEventListener('scroll', look, { passive: true });
  return () => {
    sizes.disconnect();
    page.removeEventListener('scroll', look);
  };
}
