import { useState } from 'react';
import { newWriting, type Writing } from '../requests/makeOnce.ts';

/** The writing of what is no `useEdit` form: it stays the same from press to press until one of them has worked. */
export function useWriting() {
  const [written, renew] = useState(newWriting);
  return async <Result>(send: (written: Writing) => Promise<Result>): Promise<void> => {
    await send(written);
    renew(newWriting);
  };
}
