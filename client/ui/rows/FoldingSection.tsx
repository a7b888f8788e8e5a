import { type ReactNode, useId, useState } from 'react';
import { FoldingLabel } from './SectionLabel.tsx';

type FoldingSectionProps = {
  label: ReactNode;
  count?: number;
  startsClosed?: boolean;
  onFold?(open: boolean): void;
  children: ReactNode;
};

/** A group of rows that can be collapsed by its label. Collapsed rows keep their state, but can't be focused. */
export function FoldingSection({ label, count, startsClosed, onFold, children }: FoldingSectionProps) {
  const [isOpen, setIsOpen] = useState(!startsClosed);
  const rowsId = useId();
  const fold = () => {
    setIsOpen(!isOpen);
    onFold?.(!isOpen);
  };
  return (
    <section className="folding">
      <FoldingLabel open={isOpen} count={count} aria-controls={rowsId} onClick={fold}>
        {label}
      </FoldingLabel>
      <div className="folds" id={rowsId} inert={!isOpen}>
        <div>{children}</div>
      </div>
    </section>
  );
}
