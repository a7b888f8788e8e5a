import { type ReactNode, useEffect, useRef } from 'react';
import { tabStopsIn } from '#ui/layers/keepTabInside.ts';
import styles from './server.module.css';

/**
 * Keeps the keyboard's place on a page whose lines come and go: when the control that has the focus is taken away, the
 * next one that is still there gets it. One that is only switched off for a moment gets it back.
 */
export function SteadyFocus({ children }: { children: ReactNode }) {
  const box = useRef<HTMLDivElement>(null);
  useEffect(() => {
    const page = box.current;
    if (!page) return;
    /** What had the focus last, with all that could follow it. */
    let following: readonly HTMLElement[] = [];
    const note = ({ target }: FocusEvent) => {
      const stops = tabStopsIn(page);
      following = target instanceof HTMLElement ? stops.slice(stops.indexOf(target)) : stops;
    };
    const mend = () => {
      // A press beside the controls gives the focus to the dialog, so it is lost only with its control.
      if (document.activeElement !== document.body || following.length === 0) return;
      const next = following.find(stop => stop.isConnected) ?? tabStopsIn(page)[0];
      next?.focus();
    };
    const observer = new MutationObserver(mend);
    observer.observe(page, { subtree: true, childList: true, attributeFilter: ['disabled'] });
    page.addEventListener('focusin', note);
    return () => {
      observer.disconnect();
      page.removeEventListener('focusin', note);
    };
  }, []);
  return (
    <div ref={box} className={styles.steady}>
      {children}
    </div>
  );
}
