import { type FocusEvent, type ReactNode, useEffect, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { tabStopsIn } from '../layers/focus/keepTabInside.ts';

type Watcher = (isNear: boolean) => void;

/** One observer for all items that scroll together: thousands of them are cheap, thousands of observers are not. */
const observers = new Map<
  Element | null,
  { observer: IntersectionObserver; watchers: Map<Element, Watcher> }
>();

/** Tells whether the element is in sight or about to be. Gives the function that ends it. */
function watchNear(element: Element, watcher: Watcher): () => void {
  const root = element.closest('.scroll');
  const known = observers.get(root);
  const watchers = known?.watchers ?? new Map<Element, Watcher>();
  const observer =
    known?.observer ??
    new IntersectionObserver(
      changes => {
        for (const { target, isIntersecting } of changes) watchers.get(target)?.(isIntersecting);
      },
      // A screen and a half ahead, so that nobody sees an empty card while scrolling.
      { root, rootMargin: '150% 0px' },
    );
  observers.set(root, { observer, watchers });
  watchers.set(element, watcher);
  observer.observe(element);
  return () => {
    watchers.delete(element);
    observer.unobserve(element);
    if (watchers.size > 0) return;
    observer.disconnect();
    observers.delete(root);
  };
}

type LazyItemProps = {
  /** The first ones are there at once. */
  startsShown: boolean;
  children: ReactNode;
};

/**
 * An item of a long list that is empty while it is far away, and keeps its height then. So a shelf of thousands costs
 * what is in sight.
 */
export function LazyItem({ startsShown, children }: LazyItemProps) {
  const item = useRef<HTMLLIElement>(null);
  const [isShown, setIsShown] = useState(startsShown);
  const [height, setHeight] = useState<number>();
  useEffect(() => {
    const element = item.current;
    if (!element) return;
    return watchNear(element, isNear => {
      // The focused item stays, however far one scrolls: removing it would lose the focus.
      if (!isNear && element.contains(document.activeElement)) return;
      if (!isNear && element.childElementCount > 0) setHeight(element.offsetHeight);
      setIsShown(isNear);
    });
  }, []);
  /** A key that is held is faster than any observer, and would run past all that is still empty. */
  const fillAtOnce = ({ target, relatedTarget }: FocusEvent<HTMLElement>) => {
    if (isShown || target !== item.current) return;
    flushSync(() => setIsShown(true));
    const isFromBelow =
      relatedTarget instanceof Node &&
      (target.compareDocumentPosition(relatedTarget) & Node.DOCUMENT_POSITION_FOLLOWING) !== 0;
    tabStopsIn(target)
      .at(isFromBelow ? -1 : 0)
      ?.focus();
  };
  return (
    <li
      ref={item}
      tabIndex={isShown ? undefined : 0}
      onFocus={fillAtOnce}
      style={isShown ? undefined : { height }}
    >
      {isShown && children}
    </li>
  );
}
