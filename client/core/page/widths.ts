import { type RefCallback, useCallback, useState, useSyncExternalStore } from 'react';

/** Screens with the phone layout. */
export const NARROW_SCREEN = '(max-width: 768px)';

/**
 * Limits a media query to phones. With an open keyboard, a tablet's window is just as short, and the field the user is
 * typing in must not disappear.
 */
export const onPhones = (query: string): string =>
  ['width', 'height'].map(side => `${query} and (max-device-${side}: 500px)`).join(', ');

/** Phones, including those held sideways, which show several columns but have little room in each. */
export const PHONE = `(max-width: 768px), ${onPhones('(max-height: 500px) and (pointer: coarse)')}`;

/** Too narrow to show the members next to the chat. They open over it instead. */
export const MEMBERS_OVER_CHAT = '(max-width: 1000px)';

/** Too narrow to show the activity of friends next to the page at Home. */
export const NO_ACTIVITY_PANEL = '(max-width: 900px)';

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

const subscribeResize = (onChange: () => void) => {
  window.addEventListener('resize', onChange);
  return () => window.removeEventListener('resize', onChange);
};

export const useWindowWidth = (): number => useSyncExternalStore(subscribeResize, () => window.innerWidth);

/** Returns a ref for an element, and whether that element is at most `limit` pixels wide. */
export function useWidthBelow(limit: number): readonly [RefCallback<HTMLElement>, boolean] {
  const [below, setBelow] = useState(false);
  const attach = useCallback(
    (element: HTMLElement | null) => {
      if (!element) return;
      // Also measured immediately, so that the first frame is already right.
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
