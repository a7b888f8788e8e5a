import { useState } from 'react';
import { errorText } from '#core/errorText.ts';
import type { FormNotice } from './FormNotice.tsx';

/** One action of a form at a time, with how it went. */
export function useAction() {
  const [busy, setBusy] = useState(false);
  const [notice, setNotice] = useState<FormNotice | null>(null);

  /** `action` gives the text that tells of its success, if any. `otherwise` stands for a failure without words. */
  async function run(otherwise: string, action: () => Promise<string | undefined>): Promise<void> {
    if (busy) return;
    setBusy(true);
    setNotice(null);
    try {
      const text = await action();
      if (text) setNotice({ ok: true, text });
    } catch (error) {
      setNotice({ ok: false, text: errorText(error, otherwise) });
    }
    setBusy(false);
  }
  return { busy, notice, setNotice, run };
}
