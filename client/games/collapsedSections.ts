import { readStoredJson, writeStored } from '#core/storage.ts';

const KEY = 'quorvel:gamesCollapsed';

/** The sections that the user has folded away on this device. */
export function readCollapsedSections(): readonly string[] {
  const stored = readStoredJson(KEY);
  return Array.isArray(stored) ? stored.filter(id => typeof id === 'string') : [];
}

export function storeCollapsed(id: string, isCollapsed: boolean): void {
  // Another window may have folded others meanwhile.
  const others = readCollapsedSections().filter(other => other !== id);
  writeStored(KEY, JSON.stringify(isCollapsed ? [...others, id] : others));
}
