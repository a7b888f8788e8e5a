import type { Database } from '../../database.ts';

const PATHS = /\/api\/uploads\/[\w-]+/g;

/** Files of one stem belong together: a video and its still. */
const stemOf = (path: string) => path.replace(/\..*$/, '');

/**
 * The files that nothing names any more. It looks through everything that the server knows, so that whatever comes to
 * hold a picture one day is not forgotten here.
 */
export function unusedFiles(database: Database): string[] {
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
  return [...files.keys()].filter(path => !used.has(stemOf(path)));
}
