import { readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs';

/** Reads one of the program's own small files. Returns an empty record if the file is missing or damaged. */
export function readRecord(file: string): Readonly<Record<string, unknown>> {
  try {
    const content: unknown = JSON.parse(readFileSync(file, 'utf8'));
    return typeof content === 'object' && content !== null ? { ...content } : {};
  } catch {
    return {};
  }
}

/** Writes a file that only its owner can read. If the program crashes halfway, the previous file stays intact. */
export function writeRecord(file: string, content: Readonly<Record<string, unknown>>): void {
  const unfinished = `${file}.new`;
  // Permissions are only set when a file is created.
  rmSync(unfinished, { force: true });
  writeFileSync(unfinished, JSON.stringify(content), { mode: 0o600 });
  renameSync(unfinished, file);
}

/** Like `writeRecord`, but only logs errors. For files that the program can do without. */
export function tryToWriteRecord(file: string, content: Readonly<Record<string, unknown>>): void {
  try {
    writeRecord(file, content);
  } catch (error) {
    console.error(`Could not write ${file}`, error);
  }
}
