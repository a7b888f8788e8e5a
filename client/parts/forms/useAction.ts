import { useRef, useState } from 'react';
import { errorText } from '#core/errorText.ts';
import type { FormNotice } from './FormNotice.tsx';

/** One action of a form at a time, with how it went. */
export function useAction() {
  const [busy, setBusy] = useState(false);
  const [notice, setNotice] = useState<FormNotice | null>(null);
  // A second press may come before the first one shows.
  const isRunning = useRef(false);

  /**
   * `action` gives the text that tells of its success, if any. `otherwise` stands for a failure without words. Gives
   * whether it has succeeded.
   */
  async function run(otherwise: string, action: () => Promise<string | undefined>): Promise<boolean> {
    if (isRunning.current) return false;
    isRunning.current = true;
    setBusy(true);
    setNotice(null);
    try {
      const text = await action();
      if (text) setNotice({ ok: true, text });
      return true;
    } catch (error) {
      setNotice({ ok: false, text: errorText(error, otherwise) });
      return false;
    } finally {
      isRunning.current = false;
      setBusy(false);
    }
  }
  return { busy, notice, setNotice, run };
}
