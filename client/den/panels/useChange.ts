import { useRef, useState } from 'react';
import { errorText } from '#core/errorText.ts';

/** How the last change went. */
export type ChangeNote = { readonly text: string; readonly isError: boolean };

/** One change at a time, and what is said of it. */
export function useChange() {
  const [isBusy, setBusy] = useState(false);
  const [note, setNote] = useState<ChangeNote | null>(null);
  // A second press may come before the buttons are drawn anew.
  const isRunning = useRef(false);

  /** Gives whether it was done. */
  async function run(change: () => Promise<unknown>, done?: string): Promise<boolean> {
    if (isRunning.current) return false;
    isRunning.current = true;
    setBusy(true);
    setNote(null);
    try {
      await change();
      if (done) setNote({ text: done, isError: false });
      return true;
    } catch (failure) {
      setNote({ text: errorText(failure, 'Something went wrong.'), isError: true });
      return false;
    } finally {
      isRunning.current = false;
      setBusy(false);
    }
  }
  return { isBusy, note, run };
}
