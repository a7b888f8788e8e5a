/** One run a key at a time: whatever is asked for during a run is done by one more run after it. */
export function oneAtATime(run: (key: string) => Promise<void>): (key: string) => Promise<void> {
  const running = new Map<string, Promise<void>>();
  const askedAgain = new Set<string>();

  async function runAll(key: string): Promise<void> {
    try {
      do {
        askedAgain.delete(key);
        await run(key);
      } while (askedAgain.has(key));
    } finally {
      running.delete(key);
    }
  }

  return key => {
    const current = running.get(key);
    if (current) askedAgain.add(key);
    const all = current ?? runAll(key);
    running.set(key, all);
    return all;
  };
}
