import { useState } from 'react';
import { readStoredJson, writeStored } from '#core/storage/storage.ts';

const KEY = 'quorvel.collapsedGroups';

type FoldedGroups = Readonly<Record<string, boolean>>;

function readFolded(): FoldedGroups {
  const stored = readStoredJson(KEY);
  if (typeof stored !== 'object' || stored === null) return {};
  return Object.fromEntries(Object.entries(stored).filter(([, folded]) => typeof folded === 'boolean'));
}

/** Returns the groups of channels that are folded on this device, and a function that folds or unfolds one. */
export function useFoldedGroups(): readonly [FoldedGroups, (key: string) => void] {
  const [folded, setFolded] = useState(readFolded);
  const toggle = (key: string) => {
    // Read again: another window may have folded other groups.
    const next = { ...readFolded(), [key]: !folded[key] };
    setFolded(next);
    writeStored(KEY, JSON.stringify(next));
  };
  return [folded, toggle];
}
