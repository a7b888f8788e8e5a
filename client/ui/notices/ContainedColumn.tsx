import type { ReactNode } from 'react';
import { classes } from '../classes.ts';
import { Button } from '../controls/Button.tsx';
import { Contained } from './Contained.tsx';
import { EmptyHint } from './EmptyHint.tsx';

type ContainedColumnProps = {
  /** What the column shows: with something else it gets another chance. */
  readonly record?: unknown;
  /** Of the column, where its own frame goes with it. */
  readonly className?: string;
  /** A way out of the column that goes with it. */
  readonly lead?: ReactNode;
  readonly children: ReactNode;
};

/** A column, or what fills it. When it cannot be drawn, it says so, and all others go on. */
export const ContainedColumn = ({ record, className, lead, children }: ContainedColumnProps) => (
  <Contained
    record={record}
    instead={tryAgain => (
      <div className={classes('grow', className)} role="alert">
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
