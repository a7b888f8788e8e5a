import { type RefObject, useLayoutEffect } from 'react';

/** Must be the same as `--t1`. */
const EXIT_MS = 110;

/** Elements that would load again in a copy. */
const LOADING_ELEMENTS = 'iframe, video, audio, object, embed';

/**
 * Lets an element fade out after React has removed it, by briefly showing an inert copy. Components only need to
 * mount and unmount the layer.
 */
export function fadeOutCopy(element: HTMLElement, host: Element): void {
  const isMotionReduced = document.documentElement.dataset.motion === 'reduce';
  if (isMotionReduced || !element.isConnected || element.querySelector(LOADING_ELEMENTS)) return;
  const copy = element.cloneNode(true) as HTMLElement;
  copy.inert = true;
  copy.classList.add('leaving');
  copy.ariaHidden = 'true';
  for (const part of [copy, ...copy.querySelectorAll('[id], [role]')]) {
    part.removeAttribute('id');
    part.removeAttribute('role');
  }
  host.append(copy);
  // A cloned element starts at the top, even if the original was scrolled.
  const scrolled = [...element.querySelectorAll('.scroll')];
  copy.querySelectorAll('.scroll').forEach((part, index) => {
    part.scrollTop = scrolled[index]?.scrollTop ?? 0;
  });
  setTimeout(() => copy.remove(), EXIT_MS);
}

/**
 * Like `fadeOutCopy`, for an element in the normal page layout, such as a toast. Other elements can
 * take its place immediately.
 */
export function useFadingExit(ref: RefObject<HTMLElement | null>): void {
  useLayoutEffect(() => {
    const element = ref.current;
    return () => {
      if (!element?.isConnected) return;
      const { left, top, width, height } = element.getBoundingClientRect();
      const place = document.createElement('div');
      place.className = 'left-behind';
      Object.assign(place.style, {
        left: `${left}px`,
        top: `${top}px`,
        width: `${width}px`,
        height: `${height}px`,
      });
      document.body.append(place);
      fadeOutCopy(element, place);
      setTimeout(() => place.remove(), EXIT_MS);
    };
  }, [ref]);
}
