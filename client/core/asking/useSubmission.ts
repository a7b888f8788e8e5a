import { useState } from 'react';
import { createSubmission, type Submission } from '../requests/makeOnce.ts';

/** The writing of what is no `useEdit` form: it stays the same from press to press until one of them has worked. */
export function useSubmission() {
  const [written, renew] = useState(createSubmission);
  return async <Result>(send: (written: Submission) => Promise<Result>): Promise<void> => {
    await send(written);
    renew(createSubmission);
  };
}
