import { appendFileSync, rmSync, statSync } from 'node:fs';

const MAX_BYTES = 1_000_000;

export type WriteLog = (level: 'info' | 'warn' | 'error', ...parts: readonly unknown[]) => void;

/** Returns a function that adds a line to the log of updates. A full log is deleted and started again. */
export const updaterLog =
  (file: string): WriteLog =>
  (level, ...parts) => {
    try {
      if ((statSync(file, { throwIfNoEntry: false })?.size ?? 0) > MAX_BYTES) rmSync(file);
      appendFileSync(file, `${new Date().toISOString()} ${level} ${parts.map(String).join(' ')}\n`);
    } catch (error) {
      console.error('Could not write the log of updates', error);
    }
  };
