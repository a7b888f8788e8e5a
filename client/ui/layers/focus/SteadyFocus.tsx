import { type ReactNode, useEffect, useRef } from 'react';
import { ancestorsOf, focusNear } from './focusNear.ts';
import { tabStopsIn } from './keepTabInside.ts';

/**
 * Keeps the keyboard's place on a page whose controls come and go: when the one that has the focus is taken away or
 * switched off, the Tab key goes on with the next that can be used. That does not get the focus itself: a key that was meant
 * for what has gone would press it, and open a microphone. One that is only switched off for a moment gets it back.
 */
export function SteadyFocus({ children }: { children: ReactNode }) {
  const box = useRef<HTMLDivElement>(null);
  useEffect(() => {
    const page = box.current;
    if (!page) return;
    /** What the user came to last, with all that could follow it. */
    let following: readonly Element[] = [];
    let standIn: Element | undefined;
    const note = ({ target }: FocusEvent) => {
      if (target === standIn || !(target instanceof Element)) return;
      standIn = undefined;
      const isAfter = (stop: Element) =>
        (target.compareDocumentPosition(stop) & Node.DOCUMENT_POSITION_FOLLOWING) !== 0;
      // What a dialog over the page loses is for that to keep.
      const isHere = page.contains(target) && target.matches(':focus-visible');
      following = isHere ? [target, ...tabStopsIn(page).filter(isAfter)] : [];
    };
    /** Putting a phone's keyboard away also leaves a control, which is still there: then no other gets the focus. */
    const leave = ({ target }: FocusEvent) =>
      queueMicrotask(() => {
        const isThere = target instanceof Element && target.isConnected && !target.matches(':disabled');
        if (isThere && document.activeElement === document.body) following = [];
      });
    const mend = () => {
      const { activeElement } = document;
      // A press beside the controls gives the focus to the dialog, so it is lost only with its control.
      const isLost = activeElement === document.body || activeElement?.matches(':disabled');
      if (following.length === 0 || !(isLost || activeElement === standIn)) return;
      const stops = tabStopsIn(page);
      // Behind the last one of a page the Tab key begins anew by itself, as long as that is there.
      const [left] = following;
      const next = stops.find(stop => following.includes(stop)) ?? (left?.isConnected ? null : stops[0]);
      const heir = next === left ? next : ancestorsOf(next).find(element => element.checkVisibility());
      if (!heir || heir === activeElement) return;
      standIn = heir;
      focusNear(heir);
    };
    const observer = new MutationObserver(mend);
    observer.observe(page, { subtree: true, childList: true, attributeFilter: ['disabled'] });
    document.addEventListener('focusin', note);
    page.addEventListener('focusout', leave);
    return () => {
      observer.disconnect();
      document.removeEventListener('focusin', note);
      page.removeEventListener('focusout', leave);
    };
  }, []);
  return (
    <div ref={box} style={{ display: 'contents' }}>
      {children}
    </div>
  );
}
