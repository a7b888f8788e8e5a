import { type ReactNode, useEffect, useRef } from 'react';
import { focusNear } from './focusNear.ts';
import { tabStopsIn } from './keepTabInside.ts';

const TEXT = 'textarea, input:not([type="checkbox"], [type="radio"], [type="range"])';

/**
 * Keeps the keyboard's place on a page whose controls come and go: when the one that has the focus is taken away or
 * switched off, the next that can be used gets it. One that is only switched off for a moment gets it back. After a click
 * nobody sees where the focus is: then no control gets it, which the next key would press. Nor does one take over from a text
 * field, or the rest of the sentence would go there: only the next Tab key does.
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
      following = target.matches(':focus-visible') ? [target, ...tabStopsIn(page).filter(isAfter)] : [];
    };
    /** Putting a phone's keyboard away also leaves a control, which is still there: then no other gets the focus. */
    const leave = ({ target }: FocusEvent) =>
      queueMicrotask(() => {
        const isThere = target instanceof Element && target.isConnected && !target.matches(':disabled');
        if (isThere && document.activeElement === document.body) following = [];
      });
    /** A press that leaves the focus where it is: nobody looks there any more. */
    const forget = () => {
      if (!following[0]?.matches(TEXT)) following = [];
    };
    const mend = () => {
      const { activeElement } = document;
      // A press beside the controls gives the focus to the dialog, so it is lost only with its control.
      const isLost = activeElement === document.body || activeElement?.matches(':disabled');
      if (following.length === 0 || !(isLost || activeElement === standIn)) return;
      const stops = tabStopsIn(page);
      // Behind the last one of a page the Tab key begins anew by itself, as long as that is there.
      const [left] = following;
      const next = stops.find(stop => following.includes(stop)) ?? (left?.isConnected ? null : stops[0]);
      const heir = next !== left && left?.matches(TEXT) ? next?.parentElement : next;
      if (!heir || heir === activeElement) return;
      standIn = heir;
      if (heir === next) next.focus();
      else focusNear(heir);
    };
    const observer = new MutationObserver(mend);
    observer.observe(page, { subtree: true, childList: true, attributeFilter: ['disabled'] });
    window.addEventListener('pointerdown', forget, true);
    page.addEventListener('focusin', note);
    page.addEventListener('focusout', leave);
    return () => {
      observer.disconnect();
      window.removeEventListener('pointerdown', forget, true);
      page.removeEventListener('focusin', note);
      page.removeEventListener('focusout', leave);
    };
  }, []);
  return (
    <div ref={box} style={{ display: 'contents' }}>
      {children}
    </div>
  );
}
