import { readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs';

/** One of the program's own small files, or an empty record when it is missing or spoilt. */
export function readRecord(file: string): Readonly<Record<string, unknown>> {
  try {
    const content: unknown = JSON.parse(readFileSync(file, 'utf8'));
    return typeof content === 'object' && content !== null ? { ...content } : {};
  } catch {
    return {};
  }
}

/** For the owner's eyes only. A crash in the middle leaves the old file whole. */
export function writeRecord(file: string, content: Readonly<Record<string, unknown>>): void {
  const unfinished = `${file}.new`;
  // The rights are set only when a file is made.
  rmSync(unfinished, { force: true });
  writeFileSync(unfinished, JSON.stringify(content), { mode: 0o600 });
  renameSync(unfinished, file);
}

/** False when it could not be written. */
export function triesToWrite(file: string, content: Readonly<Record<string, unknown>>): boolean {
  try {
    writeRecord(file, content);
    return true;
  } catch (error) {
    console.error(`Could not write ${file}`, error);
    return false;
  }
}
