import type { ReactNode } from 'react';
import { classes } from '../classes.ts';
import { Button } from '../controls/Button.tsx';
import { Contained } from './Contained.tsx';
import { EmptyHint } from './EmptyHint.tsx';

type ContainedColumnProps = {
  /** The data that the column shows. If it changes, the column tries to render again. */
  readonly record?: unknown;
  /** Class name of the column, if its own frame is missing when rendering fails. */
  readonly className?: string;
  /** A way out, such as a back button, if the usual one is missing when rendering fails. */
  readonly lead?: ReactNode;
  readonly children: ReactNode;
};

/** Wrapper for a column. If rendering fails, only this column shows an error, and the others keep working. */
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
