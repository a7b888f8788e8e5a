import { type RefCallback, useCallback, useState, useSyncExternalStore } from 'react';

/** Where the phone layout begins. */
export const NARROW_SCREEN = '(max-width: 768px)';

/**
 * The same on phones only. A tablet's window is as low while its keyboard is open, and what one types in must not go then.
 */
export const onPhones = (query: string): string =>
  ['width', 'height'].map(side => `${query} and (max-device-${side}: 500px)`).join(', ');

/** A phone, also one on its side: that has several columns, but little room in each. */
export const PHONE = `(max-width: 768px), ${onPhones('(max-height: 500px) and (pointer: coarse)')}`;

/** Too narrow for the members to stand beside the chat: they come over it when called. */
export const MEMBERS_OVER_CHAT = '(max-width: 1000px)';

/** Too narrow for what friends do to stand beside the page at Home. */
export const NO_ACTIVITY_PANEL = '(max-width: 900px)';

/** Whether a media query matches, followed live. */
export function useMediaQuery(query: string = NARROW_SCREEN): boolean {
  const subscribe = useCallback(
    (onChange: () => void) => {
      const list = window.matchMedia(query);
      list.addEventListener('change', onChange);
      return () => list.removeEventListener('change', onChange);
    },
    [query],
  );
  return useSyncExternalStore(subscribe, () => window.matchMedia(query).matches);
}

const followWindow = (onChange: () => void) => {
  window.addEventListener('resize', onChange);
  return () => window.removeEventListener('resize', onChange);
};

export const useWindowWidth = (): number => useSyncExternalStore(followWindow, () => window.innerWidth);

/** A ref for an element, and whether that element is at most `limit` pixels wide. */
export function useWidthBelow(limit: number): readonly [RefCallback<HTMLElement>, boolean] {
  const [below, setBelow] = useState(false);
  const attach = useCallback(
    (element: HTMLElement | null) => {
      if (!element) return;
      // Measured at once too, so that the first picture is already right.
      const measure = () => setBelow(element.offsetWidth <= limit);
      measure();
      const observer = new ResizeObserver(measure);
      observer.observe(element);
      return () => observer.disconnect();
    },
    [limit],
  );
  return [attach, below];
}
