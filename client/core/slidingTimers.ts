/** Timers by key: `restart` begins a key's wait anew, and `end` runs once that key has been left alone for `ms`. */
export function slidingTimers(ms: number) {
  const running = new Map<string, ReturnType<typeof setTimeout>>();
  const cancel = (key: string) => {
    clearTimeout(running.get(key));
    running.delete(key);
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
  };
}
