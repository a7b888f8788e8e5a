import { useState } from 'react';
import { createSubmission, type Submission } from '../requests/makeOnce.ts';

/**
 * Returns a function that sends the same submission with every press until one succeeds, so that `makeOnce` creates only
 * one thing. For forms, use `useEdit`, which does this by itself.
 */
export function useSubmission() {
  const [written, renew] = useState(createSubmission);
  return async <Result>(send: (written: Submission) => Promise<Result>): Promise<void> => {
    await send(written);
    renew(createSubmission);
  };
}
