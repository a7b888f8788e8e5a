import { readStoredJson, writeStored } from '#core/storage/storage.ts';

const KEY = 'quorvel:gamesCollapsed';

export function readCollapsedSections(): readonly string[] {
  const stored = readStoredJson(KEY);
  return Array.isArray(stored) ? stored.filter(id => typeof id === 'string') : [];
}

export function saveCollapsed(id: string, isCollapsed: boolean): void {
  // Reads the saved sections again, because another window may have collapsed some in the meantime.
  const others = readCollapsedSections().filter(other => other !== id);
  writeStored(KEY, JSON.stringify(isCollapsed ? [...others, id] : others));
}
