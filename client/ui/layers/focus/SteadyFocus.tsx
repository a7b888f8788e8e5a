import { type ReactNode, useEffect, useRef } from 'react';
import { ancestorsOf, focusNear } from './focusNear.ts';
import { tabStopsIn } from './keepTabInside.ts';

/**
 * Keeps the keyboard position on a page whose controls come and go. If the focused control is removed or disabled,
 * Tab continues with the next available control. That control doesn't get the focus itself, because a key meant
 * for the old control would press it, and could open the microphone. If the old control is only disabled for a
 * moment, it gets the focus back.
 */
export function SteadyFocus({ children }: { children: ReactNode }) {
  const box = useRef<HTMLDivElement>(null);
  useEffect(() => {
    const page = box.current;
    if (!page) return;
    /** The last focused control and all controls after it. */
    let following: readonly Element[] = [];
    let standIn: Element | undefined;
    const note = ({ target }: FocusEvent) => {
      if (target === standIn || !(target instanceof Element)) return;
      standIn = undefined;
      const isAfter = (stop: Element) =>
        (target.compareDocumentPosition(stop) & Node.DOCUMENT_POSITION_FOLLOWING) !== 0;
      // A focus lost in a dialog above the page is handled by that dialog.
      const isHere = page.contains(target) && target.matches(':focus-visible');
      following = isHere ? [target, ...tabStopsIn(page).filter(isAfter)] : [];
    };
    /** Closing a phone's keyboard also blurs a control. The control still exists, so no other gets the focus. */
    const leave = ({ target }: FocusEvent) =>
      queueMicrotask(() => {
        const isThere = target instanceof Element && target.isConnected && !target.matches(':disabled');
        if (isThere && document.activeElement === document.body) following = [];
      });
    const mend = () => {
      const { activeElement } = document;
      // A press beside the controls focuses the dialog. So the focus is lost only if its control disappears.
      const isLost = activeElement === document.body || activeElement?.matches(':disabled');
      if (following.length === 0 || !(isLost || activeElement === standIn)) return;
      const stops = tabStopsIn(page);
      // After the last control of a page, Tab starts from the top by itself, as long as that control exists.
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
