import { type RefObject, useLayoutEffect } from 'react';

/** As long as `--t1`. */
const EXIT_MS = 110;

/** What would load anew in a copy. */
const HEAVY = 'iframe, video, audio, object, embed';

/**
 * Lets an element fade after React has taken it away: a lifeless copy of it stays for a moment. So a layer's owner only
 * mounts and unmounts it.
 */
export function leaveBehind(element: HTMLElement, host: Element): void {
  const isCalm = document.documentElement.dataset.motion === 'reduce';
  if (isCalm || !element.isConnected || element.querySelector(HEAVY)) return;
  const copy = element.cloneNode(true) as HTMLElement;
  copy.inert = true;
  copy.classList.add('leaving');
  copy.ariaHidden = 'true';
  for (const part of [copy, ...copy.querySelectorAll('[id], [role]')]) {
    part.removeAttribute('id');
    part.removeAttribute('role');
  }
  host.append(copy);
  // A copy begins at its top, wherever the original was scrolled to.
  const scrolled = [...element.querySelectorAll('.scroll')];
  copy.querySelectorAll('.scroll').forEach((part, index) => {
    part.scrollTop = scrolled[index]?.scrollTop ?? 0;
  });
  setTimeout(() => copy.remove(), EXIT_MS);
}

/** The same for something that stands in the page, such as a toast: others may take its place at once. */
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
      leaveBehind(element, place);
      setTimeout(() => place.remove(), EXIT_MS);
    };
  }, [ref]);
}
