import { readRecord, triesToWrite } from './ownFile.ts';

/** Whether the graphics card draws the pages. Only a start can change it. */
export function accelerationChoice(file: string) {
  const read = () => readRecord(file).hardwareAcceleration !== false;
  return {
    read,
    /** Gives what is stored now. */
    write(hardwareAcceleration: boolean): boolean {
      triesToWrite(file, { hardwareAcceleration });
      return read();
    },
  };
}

type LoginItem = {
  /** The operating system keeps a list of what starts with it, and this program is installed. */
  readonly isKept: boolean;
  set(opensAtLogin: boolean): void;
};

/** Whether the program starts with the computer: yes, until the user says no. */
export function startupChoice(file: string, loginItem: LoginItem, now: () => number) {
  const read = () => readRecord(file).enabled !== false;
  function apply(): void {
    if (!loginItem.isKept) return;
    try {
      loginItem.set(read());
    } catch (error) {
      console.error('Could not change what starts with the system', error);
    }
  }
  return {
    read,
    apply,
    /** Gives what is stored now. */
    write(enabled: boolean): boolean {
      triesToWrite(file, { enabled, at: now() });
      apply();
      return read();
    },
  };
}
