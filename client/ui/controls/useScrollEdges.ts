import { type RefObject, useLayoutEffect } from 'react';

/** Sets `data-more` to "start", "end" or "start end", depending on where a row has more content to scroll to. */
export function useScrollEdges(rowRef: RefObject<HTMLElement | null>): void {
  useLayoutEffect(() => {
    const row = rowRef.current;
    if (!row) return;
    const update = () => {
      const hidden = row.scrollWidth - row.clientWidth;
      // In right-to-left rows, `scrollLeft` counts down from 0. On zoomed pages, it stops a fraction
      // of a pixel before the end.
      const passed = Math.abs(row.scrollLeft);
      const more = [passed > 1 && 'start', passed < hidden - 1 && 'end'].filter(Boolean).join(' ');
      if (more) row.dataset.more = more;
      else delete row.dataset.more;
    };
    update();
    const resizeObserver = new ResizeObserver(update);
    for (const part of [row, ...row.children]) resizeObserver.observe(part);
    const mutationObserver = new MutationObserver(update);
    mutationObserver.observe(row, { childList: true });
    row.addEventListener('scroll', update, { passive: true });
    return () => {
      mutationObserver.disconnect();
      resizeObserver.disconnect();
      row.removeEventListener('scroll', update);
    };
  }, [rowRef]);
}
