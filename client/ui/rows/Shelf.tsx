import { ChevronLeft, ChevronRight } from 'lucide-react';
import { type ReactNode, useLayoutEffect, useRef } from 'react';
import { classes } from '../classes.ts';

interface ShelfProps {
  /** What stands on it. */
  label: string;
  className?: string;
  /** The things themselves, each as wide as it likes. */
  children: ReactNode;
}

/** How much of what is seen a press of an arrow moves on, so that the last thing seen is seen again. */
const STEP = 0.85;

/** One row of things that scrolls sideways: by finger, wheel and keyboard, and with a mouse by its arrows. */
export function Shelf({ label, className, children }: ShelfProps) {
  const box = useRef<HTMLElement>(null);
  const row = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => {
    const shelf = box.current;
    const things = row.current;
    if (!shelf || !things) return;
    // Written to the element, so that scrolling renders nothing.
    const showArrows = () => {
      const { scrollLeft, scrollWidth, clientWidth } = things;
      shelf.toggleAttribute('data-before', scrollLeft > 1);
      shelf.toggleAttribute('data-after', scrollLeft < scrollWidth - clientWidth - 1);
    };
    showArrows();
    const sizes = new ResizeObserver(showArrows);
    sizes.observe(things);
    const contents = new MutationObserver(showArrows);
    contents.observe(things, { childList: true });
    things.addEventListener('scroll', showArrows, { passive: true });
    return () => {
      sizes.disconnect();
      contents.disconnect();
      things.removeEventListener('scroll', showArrows);
    };
  }, []);
  const scroll = (direction: -1 | 1) => {
    const things = row.current;
    things?.scrollBy({ left: direction * things.clientWidth * STEP });
  };
  return (
    <section ref={box} className={classes('shelf', className)} aria-label={label}>
      <div ref={row} className="things">
        {children}
      </div>
      {/* The keyboard walks over the things instead, which scroll into view by themselves. */}
      <button
        type="button"
        className="float back"
        aria-hidden="true"
        tabIndex={-1}
        onClick={() => scroll(-1)}
      >
        <ChevronLeft />
      </button>
      <button type="button" className="float on" aria-hidden="true" tabIndex={-1} onClick={() => scroll(1)}>
        <ChevronRight />
      </button>
    </section>
  );
}
