import { ChevronLeft, ChevronRight } from 'lucide-react';
import { type ReactNode, useRef } from 'react';
import { useScrollEdges } from '../controls/useScrollEdges.ts';
import { joinClasses } from '../joinClasses.ts';
import './shelf.css';

type ShelfProps = {
  /** Accessible name, such as "People". */
  label: string;
  className?: string;
  children: ReactNode;
};

/** An arrow scrolls by this share of the visible width. Less than 1, so that the last visible item stays visible. */
const SCROLL_SHARE = 0.85;

/** A row of items that scrolls sideways: by touch, wheel, keyboard, or with arrows for the mouse. */
export function Shelf({ label, className, children }: ShelfProps) {
  const row = useRef<HTMLDivElement>(null);
  useScrollEdges(row);
  const scroll = (direction: -1 | 1) => {
    const items = row.current;
    items?.scrollBy({ left: direction * items.clientWidth * SCROLL_SHARE });
  };
  return (
    <section className={joinClasses('shelf', className)} aria-label={label}>
      <div ref={row} className="things">
        {children}
      </div>
      {/* The keyboard doesn't need these buttons, because it moves through the items and scrolls them into view. */}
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
