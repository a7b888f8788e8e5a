import type { ReactNode } from 'react';
import { Button } from '../controls/Button.tsx';
import { joinClasses } from '../joinClasses.ts';
import { Contained } from './Contained.tsx';
import { EmptyHint } from './EmptyHint.tsx';

type ContainedColumnProps = {
  /** The data that the column shows. After an error, the column renders again when this data changes. */
  readonly record?: unknown;
  /** Class name for the error, if the column's own frame is part of what failed. */
  readonly className?: string;
  /** A back button or similar, if the usual one is part of what failed. */
  readonly lead?: ReactNode;
  readonly children: ReactNode;
};

/** Error boundary for a column. If rendering fails, only this column shows an error, and the others keep working. */
export const ContainedColumn = ({ record, className, lead, children }: ContainedColumnProps) => (
  <Contained
    record={record}
    instead={tryAgain => (
      <div className={joinClasses('grow', className)} role="alert">
        {lead}
        <EmptyHint emoji="🌧️" text="Something went wrong here. The rest of Quorvel still works.">
          <Button onClick={tryAgain}>Try again</Button>
        </EmptyHint>
      </div>
    )}
  >
    {children}
  </Contained>
);
