import { useState } from 'react';
import { shortNotice } from './stores/shortNotice.ts';

/** A text of a view's own that goes after a while, and the way to show one. */
export function useShortNotice() {
  const [text, setText] = useState<string | null>(null);
  const [show] = useState(() => shortNotice(setText));
  return [text, show] as const;
}
