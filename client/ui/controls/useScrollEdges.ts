import { type RefObject, useLayoutEffect } from 'react';

/** Sets `data-more` to "start", "end" or "start end", depending on where a row has more content to scroll to. */
export function useScrollEdges(lineRef: RefObject<HTMLElement | null>): void {
  useLayoutEffect(() => {
    const line = lineRef.current;
    if (!line) return;
    const look = () => {
      const hidden = line.scrollWidth - line.clientWidth;
      // Right-to-left rows count down from 0. Zoomed pages stop a fraction of a pixel before the end.
      const passed = Math.abs(line.scrollLeft);
      const more = [passed > 1 && 'start', passed < hidden - 1 && 'end'].filter(Boolean).join(' ');
      if (more) line.dataset.more = more;
      else delete line.dataset.more;
    };
    look();
    const sizes = new ResizeObserver(look);
    for (const part of [line, ...line.children]) sizes.observe(part);
    const parts = new MutationObserver(look);
    parts.observe(line, { childList: true });
    line.addEventListener('scroll', look, { passive: true });
    return () => {
      parts.disconnect();
      sizes.disconnect();
      line.removeEventListener('scroll', look);
    };
  }, [lineRef]);
}
