/** How far pages were scrolled when they were left, by name. */
const places = new Map<string, number>();

/** What comes later is news, which may not pull back a page that one reads. */
const COMES_WITHIN_MS = 10_000;

/** Scrolls to where one has left the page, as its content comes again, until one acts oneself. */
export function returnToPlace(page: Element, name: string): () => void {
  const end = new AbortController();
  const top = places.get(name) ?? 0;
  let isReturning = top > 0;
  const go = () => {
    page.scrollTop = top;
  };
  const content = new MutationObserver(go);
  const stay = () => {
    isReturning = false;
    content.disconnect();
  };
  if (isReturning) {
    go();
    content.observe(page, { childList: true, subtree: true });
  }
  const late = setTimeout(stay, COMES_WITHIN_MS);
  const options = { signal: end.signal, capture: true, passive: true };
  for (const act of ['wheel', 'pointerdown', 'keydown']) addEventListener(act, stay, options);
  // What is left is read while it stands: once its content goes, a page is short, and at its top.
  page.addEventListener('scroll', () => !isReturning && places.set(name, page.scrollTop), options);
  return () => {
    end.abort();
    clearTimeout(late);
    content.disconnect();
  };
}
