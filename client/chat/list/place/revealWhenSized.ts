const PATIENCE_MS = 150;

/**
 * Hides a list that has just been opened until the pictures in view have told their size: otherwise they would push
 * away what one has begun to read.
 */
export function revealWhenSized(list: HTMLElement): () => void {
  const giveUpAt = performance.now() + PATIENCE_MS;
  let frame = 0;
  const look = () => {
    const view = list.getBoundingClientRect();
    const isAwaited = (picture: Element) => {
      const { top, bottom } = picture.getBoundingClientRect();
      return bottom > view.top && top < view.bottom;
    };
    const waits =
      performance.now() < giveUpAt && [...list.querySelectorAll('[data-unsized]')].some(isAwaited);
    list.style.visibility = waits ? 'hidden' : '';
    if (waits) frame = requestAnimationFrame(look);
  };
  look();
  return () => cancelAnimationFrame(frame);
}
