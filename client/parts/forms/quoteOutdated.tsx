import type { ReactNode } from 'react';
import { Button } from '#ui/controls/Button.tsx';

/** Returns the hint below a field whose text from an earlier opening is `outdated`: see `useEdit`. */
export const quoteOutdated = (text: string | undefined, discard: () => void): ReactNode =>
  text && (
    <>
      This has changed since you started editing. Your version: <q className="text">{text}</q>{' '}
      <Button size="small" kind="quiet" onClick={discard}>
        Discard
      </Button>
    </>
  );
