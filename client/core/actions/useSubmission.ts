import { useState } from 'react';
import { createSubmission, type Submission } from '../requests/makeOnce.ts';

/**
 * Returns a function that passes the same submission to `send` until a call succeeds, so that `makeOnce` creates only one
 * thing. For forms, use `useEdit`, which does this by itself.
 */
export function useSubmission() {
  const [written, renew] = useState(createSubmission);
  return async <Result>(send: (written: Submission) => Promise<Result>): Promise<void> => {
    await send(written);
    renew(createSubmission);
  };
}
