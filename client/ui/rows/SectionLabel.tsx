import { ChevronDown } from 'lucide-react';
import type { ComponentProps, ReactNode } from 'react';
import { joinClasses } from '../joinClasses.ts';

type SectionLabelProps = {
  count?: number;
  children: ReactNode;
};

/** The title of a group of rows. */
export function SectionLabel({ count, children }: SectionLabelProps) {
  return (
    <div className="section-label">
      {children}
      {count !== undefined && <span className="total">{count}</span>}
    </div>
  );
}

type FoldingLabelProps = ComponentProps<'button'> & {
  open: boolean;
  count?: number;
};

/** The title of a group of rows, which also collapses it. */
export function FoldingLabel({ open, count, className, children, ...rest }: FoldingLabelProps) {
  return (
    <button type="button" {...rest} className={joinClasses('section-label', className)} aria-expanded={open}>
      <ChevronDown />
      {children}
      {count !== undefined && <span className="total">{count}</span>}
    </button>
  );
}
