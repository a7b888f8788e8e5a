import { type RefObject, useLayoutEffect } from 'react';

/** Publishes the height of an element as a CSS variable, so that something elsewhere on the page can leave room for it. */
export function usePublishedHeight(ref: RefObject<HTMLElement | null>, variable: `--${string}`): void {
  useLayoutEffect(() => {
    const { current: element } = ref;
    if (!element) return;
    const { style } = document.documentElement;
    const sizes = new ResizeObserver(() => style.setProperty(variable, `${element.offsetHeight}px`));
    sizes.observe(element);
    return () => {
      sizes.disconnect();
      style.removeProperty(variable);
    };
  }, [ref, variable]);
}
