import { type RefObject, useLayoutEffect } from 'react';

/** Publishes the height of the message field as `--message-field`, so that floating windows can stay above it. */
export function usePublishedHeight(field: RefObject<HTMLElement | null>): void {
  useLayoutEffect(() => {
    const { current: element } = field;
    if (!element) return;
    const { style } = document.documentElement;
    const sizes = new ResizeObserver(() => style.setProperty('--message-field', `${element.offsetHeight}px`));
    sizes.observe(element);
    return () => {
      sizes.disconnect();
      style.removeProperty('--message-field');
    };
  }, [field]);
}
