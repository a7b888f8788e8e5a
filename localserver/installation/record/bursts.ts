/** Counts each person's messages by minute. */
export function createMinuteCounts() {
  const people = new Map<string, Map<number, number>>();
  return {
    add(userId: string, at: string) {
      const minutes = people.get(userId) ?? new Map<number, number>();
      people.set(userId, minutes);
      const minute = Math.floor(Date.parse(at) / 60_000);
      minutes.set(minute, (minutes.get(minute) ?? 0) + 1);
    },
    /** The most messages that this person sent in one minute. */
    peakOf: (userId: string) => Math.max(0, ...(people.get(userId)?.values() ?? [])),
    /**
     * Returns everyone who has sent at least this many messages in one minute. `minutes` is the number of such minutes, and
     * `last` the latest of them.
     */
    bursts: (least: number) =>
      [...people].flatMap(([userId, minutes]) => {
        const busy = [...minutes].filter(([, count]) => count >= least);
        if (busy.length === 0) return [];
        const last = Math.max(...busy.map(([minute]) => minute)) * 60_000;
        const peak = Math.max(...busy.map(([, count]) => count));
        return { userId, minutes: busy.length, last: new Date(last).toISOString(), peak };
      }),
  };
}
