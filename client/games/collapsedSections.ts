import { readStoredJson, writeStored } from '#core/storage/storage.ts';

const KEY = 'quorvel:gamesCollapsed';

/** Returns the sections that the user has collapsed on this device. */
export function readCollapsedSections(): readonly string[] {
  const stored = readStoredJson(KEY);
  return Array.isArray(stored) ? stored.filter(id => typeof id === 'string') : [];
}

export function saveCollapsed(id: string, isCollapsed: boolean): void {
  // Another window may have collapsed other sections in the meantime.
  const others = readCollapsedSections().filter(other => other !== id);
  writeStored(KEY, JSON.stringify(isCollapsed ? [...others, id] : others));
}
