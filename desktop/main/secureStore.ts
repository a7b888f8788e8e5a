import { readRecord, writeRecord } from './ownFile.ts';

/** The operating system's encryption, tied to the user's account. */
export type Encryption = {
  isAvailable(): boolean;
  encrypt(text: string): Buffer;
  decrypt(data: Buffer): string;
};

/**
 * Stores the page's sign-in tokens. Without encryption nothing is written to disk: the tokens are kept in memory, and the
 * user has to sign in again after the next start.
 */
export function secureStore(file: string, encryption: Encryption) {
  const unwritten = new Map<string, string>();
  const entries = () => new Map(Object.entries(readRecord(file)));
  const save = (all: ReadonlyMap<string, unknown>) => writeRecord(file, Object.fromEntries(all));

  function forget(key: string): void {
    unwritten.delete(key);
    const all = entries();
    if (all.delete(key)) save(all);
  }

  return {
    get(key: string): string | null {
      const known = unwritten.get(key);
      if (known !== undefined) return known;
      const entry = entries().get(key);
      if (typeof entry !== 'string' || entry === '') return null;
      try {
        return encryption.isAvailable() ? encryption.decrypt(Buffer.from(entry, 'base64')) : null;
      } catch {
        // The system's keys have changed since the entry was written.
        return null;
      }
    },
    set(key: string, value: string): void {
      if (!encryption.isAvailable()) {
        forget(key);
        unwritten.set(key, value);
        return;
      }
      save(entries().set(key, encryption.encrypt(value).toString('base64')));
      unwritten.delete(key);
    },
    delete: forget,
  };
}
