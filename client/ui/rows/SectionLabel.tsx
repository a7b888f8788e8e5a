import { ChevronDown } from 'lucide-react';
import type { ComponentProps, ReactNode } from 'react';

export const SectionLabel = ({ children }: { children: ReactNode }) => (
  <div className="section-label">{children}</div>
);

type FoldingLabelProps = Omit<ComponentProps<'button'>, 'className'> & {
  open: boolean;
  count?: number;
};

/** The title of a group of rows. A click collapses or expands the group. */
export function FoldingLabel({ open, count, children, ...rest }: FoldingLabelProps) {
  return (
    <button type="button" {...rest} className="section-label" aria-expanded={open}>
      <ChevronDown />
      {children}
      {count !== undefined && <span className="total">{count}</span>}
    </button>
  );
}
