import type { Database } from '../../database.ts';

const PATHS = /\/api\/uploads\/[\w-]+/g;

/** Files with the same stem belong together, such as a video and its preview picture. */
const getFileStem = (path: string) => path.replace(/\..*$/, '');

/**
 * Returns the files that nothing refers to any more. Searches all of the server's data, so that fields that are added
 * later can't be forgotten.
 */
export function findUnusedFiles(database: Database): string[] {
  const used = new Set<string>();
  const seen = new Set<object>();
  const { files, outbox, installation, ...known } = database;
  const waiting: unknown[] = [known];
  while (waiting.length > 0) {
    const value = waiting.pop();
    if (typeof value === 'string') {
      for (const [path] of value.matchAll(PATHS)) used.add(path);
    } else if (
      typeof value === 'object' &&
      value !== null &&
      !seen.has(value) &&
      !ArrayBuffer.isView(value)
    ) {
      seen.add(value);
      const parts = value instanceof Map || value instanceof Set ? value.entries() : Object.values(value);
      for (const part of parts) waiting.push(part);
    }
  }
  return [...files.keys()].filter(path => !used.has(getFileStem(path)));
}
