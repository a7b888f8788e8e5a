import type { ReactNode } from 'react';
import { Button } from '#ui/controls/Button.tsx';

/** The hint below a field whose earlier words are `outdated`. */
export const quoteOutdated = (words: string | undefined, giveUp: () => void): ReactNode =>
  words && (
    <>
      This was changed elsewhere since you wrote: <q className="text">{words}</q>{' '}
      <Button size="small" kind="quiet" onClick={giveUp}>
        Give up
      </Button>
    </>
  );
