import { ChevronLeft, ChevronRight } from 'lucide-react';
import { type ReactNode, useRef } from 'react';
import { classes } from '../classes.ts';
import { useScrollEdges } from '../controls/useScrollEdges.ts';
import './shelf.css';

type ShelfProps = {
  /** What stands on it. */
  label: string;
  className?: string;
  /** The things themselves, each as wide as it likes. */
  children: ReactNode;
};

/** How much of what is seen a press of an arrow moves on, so that the last thing seen is seen again. */
const STEP = 0.85;

/** One row of things that scrolls sideways: by finger, wheel and keyboard, and with a mouse by its arrows. */
export function Shelf({ label, className, children }: ShelfProps) {
  const row = useRef<HTMLDivElement>(null);
  useScrollEdges(row);
  const scroll = (direction: -1 | 1) => {
    const things = row.current;
    things?.scrollBy({ left: direction * things.clientWidth * STEP });
  };
  return (
    <section className={classes('shelf', className)} aria-label={label}>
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
