import { useState } from 'react';
import { readStoredJson, writeStored } from '#core/storage.ts';

const KEY = 'quorvel.collapsedGroups';

type FoldedGroups = Readonly<Record<string, boolean>>;

function readFolded(): FoldedGroups {
  const stored = readStoredJson(KEY);
  if (typeof stored !== 'object' || stored === null) return {};
  return Object.fromEntries(Object.entries(stored).filter(([, folded]) => typeof folded === 'boolean'));
}

/** Which groups of channels are folded on this device, and the way to fold or unfold one. */
export function useFoldedGroups(): readonly [FoldedGroups, (key: string) => void] {
  const [folded, setFolded] = useState(readFolded);
  const toggle = (key: string) => {
    // Another window may have folded others meanwhile.
    const next = { ...readFolded(), [key]: !folded[key] };
    setFolded(next);
    writeStored(KEY, JSON.stringify(next));
  };
  return [folded, toggle];
}
