import { appendFileSync, rmSync, statSync } from 'node:fs';

const MOST_BYTES = 1_000_000;

export type WriteLog = (level: 'info' | 'warn' | 'error', ...parts: readonly unknown[]) => void;

/** A line that helps to find out why an update went wrong. A full file starts afresh. */
export const updaterLog =
  (file: string): WriteLog =>
  (level, ...parts) => {
    try {
      if ((statSync(file, { throwIfNoEntry: false })?.size ?? 0) > MOST_BYTES) rmSync(file);
      appendFileSync(file, `${new Date().toISOString()} ${level} ${parts.map(String).join(' ')}\n`);
    } catch (error) {
      console.error('Could not write the log of updates', error);
    }
  };
