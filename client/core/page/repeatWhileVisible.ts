/** Calls back every so often while one can see the page, and at the return to it. Gives the function that ends it. */
export function repeatWhileVisible(everyMs: number, look: () => void): () => void {
  const lookIfSeen = () => {
    if (!document.hidden) look();
  };
  const timer = setInterval(lookIfSeen, everyMs);
  document.addEventListener('visibilitychange', lookIfSeen);
  return () => {
    clearInterval(timer);
    document.removeEventListener('visibilitychange', lookIfSeen);
  };
}
