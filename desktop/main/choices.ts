import { readRecord, tryToWriteRecord } from './ownFile.ts';

/** The choice to use hardware acceleration. Changes take effect at the next start. */
export function accelerationChoice(file: string) {
  const read = () => readRecord(file).hardwareAcceleration !== false;
  return {
    read,
    /** Returns the stored value, which doesn't change if writing fails. */
    write(hardwareAcceleration: boolean): boolean {
      tryToWriteRecord(file, { hardwareAcceleration });
      return read();
    },
  };
}

type LoginItem = {
  /** True if the program is installed, and the operating system can start programs when the user signs in. */
  readonly isSupported: boolean;
  set(opensAtLogin: boolean): void;
};

/** The choice to start the program with the computer. On until the user turns it off. */
export function startupChoice(file: string, loginItem: LoginItem, now: () => number) {
  const read = () => readRecord(file).enabled !== false;
  function apply(): void {
    if (!loginItem.isSupported) return;
    try {
      loginItem.set(read());
    } catch (error) {
      console.error('Could not change what starts with the system', error);
    }
  }
  return {
    read,
    apply,
    /** Returns the stored value, which doesn't change if writing fails. */
    write(enabled: boolean): boolean {
      tryToWriteRecord(file, { enabled, at: now() });
      apply();
      return read();
    },
  };
}
