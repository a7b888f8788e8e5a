import { type ReactNode, useEffect, useRef } from 'react';
import { focusNear, getAncestors } from './focusNear.ts';
import { getTabStops } from './keepTabInside.ts';

/**
 * Keeps the keyboard position on a page whose controls come and go. If the focused control is removed or disabled,
 * Tab continues with the next available control. That control doesn't get the focus itself, because a key meant
 * for the old control would press it, and could open the microphone. If the old control is only disabled for a
 * moment, it gets the focus back.
 */
export function StableFocus({ children }: { children: ReactNode }) {
  const box = useRef<HTMLDivElement>(null);
  useEffect(() => {
    const page = box.current;
    if (!page) return;
    /** The last focused control and all controls after it. */
    let candidates: readonly Element[] = [];
    let substitute: Element | undefined;
    const handleFocus = ({ target }: FocusEvent) => {
      if (target === substitute || !(target instanceof Element)) return;
      substitute = undefined;
      const isFollowing = (stop: Element) =>
        (target.compareDocumentPosition(stop) & Node.DOCUMENT_POSITION_FOLLOWING) !== 0;
      // If the focus is lost in a dialog above the page, that dialog handles it.
      const isHere = page.contains(target) && target.matches(':focus-visible');
      candidates = isHere ? [target, ...getTabStops(page).filter(isFollowing)] : [];
    };
    /** Closing a phone's keyboard also blurs a control. The control still exists, so no other gets the focus. */
    const handleBlur = ({ target }: FocusEvent) =>
      queueMicrotask(() => {
        const isAvailable = target instanceof Element && target.isConnected && !target.matches(':disabled');
        if (isAvailable && document.activeElement === document.body) candidates = [];
      });
    const restoreFocus = () => {
      const { activeElement } = document;
      // The focus is lost if its control was removed or disabled. A press beside the controls doesn't lose it, but moves it
      // to the dialog around them.
      const isLost = activeElement === document.body || activeElement?.matches(':disabled');
      if (candidates.length === 0 || !(isLost || activeElement === substitute)) return;
      const stops = getTabStops(page);
      // If no control follows and the old one is only disabled, the browser itself continues from the top.
      const [lastControl] = candidates;
      const next =
        stops.find(stop => candidates.includes(stop)) ?? (lastControl?.isConnected ? null : stops[0]);
      const replacement =
        next === lastControl ? next : getAncestors(next).find(element => element.checkVisibility());
      if (!replacement || replacement === activeElement) return;
      substitute = replacement;
      focusNear(replacement);
    };
    const observer = new MutationObserver(restoreFocus);
    observer.observe(page, { subtree: true, childList: true, attributeFilter: ['disabled'] });
    document.addEventListener('focusin', handleFocus);
    page.addEventListener('focusout', handleBlur);
    return () => {
      observer.disconnect();
      document.removeEventListener('focusin', handleFocus);
      page.removeEventListener('focusout', handleBlur);
    };
  }, []);
  return (
    <div ref={box} style={{ display: 'contents' }}>
      {children}
    </div>
  );
}
