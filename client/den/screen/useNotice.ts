/*
 * Holds one short text and empties it again after `SHOWN_MS`.
 */
import { useEffect, useState } from 'react';

const SHOWN_MS = 4_000;

/** A few words that go by themselves. */
export function useNotice() {
  const [notice, setNotice] = useState({ text: '' });
  useEffect(() => {
    if (!notice.text) return;
    const timer = setTimeout(setNotice, SHOWN_MS, { text: '' });
    return () => clearTimeout(timer);
  }, [notice]);
  // Each call stores a new object, so telling the same text twice still reruns the effect and
  // restarts the time.
  return { text: notice.text, tell: (text: string) => setNotice({ text }) };
}
