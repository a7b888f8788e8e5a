import { useEffect, useState } from 'react';

const COPIED_MS = 1_500;

/** Copies a text, and tells for a moment that it has. A clipboard that refuses changes nothing. */
export function useCopied() {
  const [copies, setCopies] = useState(0);
  const [isCopied, setIsCopied] = useState(false);
  useEffect(() => {
    if (copies === 0) return;
    setIsCopied(true);
    const timer = setTimeout(() => setIsCopied(false), COPIED_MS);
    return () => clearTimeout(timer);
  }, [copies]);
  const copy = (text: string) =>
    navigator.clipboard?.writeText(text).then(
      () => setCopies(count => count + 1),
      () => undefined,
    );
  return { isCopied, copy };
}
