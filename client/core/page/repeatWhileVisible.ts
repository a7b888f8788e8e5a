/**
 * Calls `run` at this interval while the page is visible, and when the user returns to it. Returns
 * a function that stops it.
 */
export function repeatWhileVisible(everyMs: number, run: () => void): () => void {
  const runIfVisible = () => {
    if (!document.hidden) run();
  };
  const timer = setInterval(runIfVisible, everyMs);
  document.addEventListener('visibilitychange', runIfVisible);
  return () => {
    clearInterval(timer);
    document.removeEventListener('visibilitychange', runIfVisible);
  };
}
