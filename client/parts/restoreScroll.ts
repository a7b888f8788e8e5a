/** Scroll positions of the pages that the user has left, by name. */
const scrollPositions = new Map<string, number>();

/** Content that arrives later than this is new, and must not move a page that the user is already reading. */
const LOAD_TIMEOUT_MS = 10_000;

/**
 * Scrolls a page to where the user left it while its content loads again. Stops when the user scrolls or presses something.
 * Returns a function that stops it.
 */
export function restoreScroll(page: Element, name: string): () => void {
  const end = new AbortController();
  const top = scrollPositions.get(name) ?? 0;
  let isReturning = top > 0;
  const scrollBack = () => {
    page.scrollTop = top;
  };
  const content = new MutationObserver(scrollBack);
  const stopReturning = () => {
    isReturning = false;
    content.disconnect();
  };
  if (isReturning) {
    scrollBack();
    content.observe(page, { childList: true, subtree: true });
  }
  const late = setTimeout(stopReturning, LOAD_TIMEOUT_MS);
  const options = { signal: end.signal, capture: true, passive: true };
  for (const act of ['wheel', 'pointerdown', 'keydown']) addEventListener(act, stopReturning, options);
  // Save the position while the page is open, because it resets to the top when the content is removed.
  page.addEventListener('scroll', () => !isReturning && scrollPositions.set(name, page.scrollTop), options);
  return () => {
    end.abort();
    clearTimeout(late);
    content.disconnect();
  };
}
