/** Timers by key: `restart` begins a key's wait anew, and `end` runs once that key has been left alone for `ms`. */
export function slidingTimers(ms: number) {
  const running = new Map<string, ReturnType<typeof setTimeout>>();
  /** Whether the key was waiting. */
  const cancel = (key: string) => {
    clearTimeout(running.get(key));
    return running.delete(key);
  };
  return {
    restart(key: string, end: () => void): void {
      cancel(key);
      running.set(
        key,
        setTimeout(() => {
          running.delete(key);
          end();
        }, ms),
      );
    },
    cancel,
    cancelAll: () => [...running.keys()].forEach(cancel),
  };
}
