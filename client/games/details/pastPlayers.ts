import type { GameActivityRecord } from '#contract/people/activity.ts';

/** The longest that each person has played, the most devoted first. Servers tell of the same people, each what it knows. */
export function pastPlayers(
  records: readonly GameActivityRecord[],
  isShown: (userId: string) => boolean,
): readonly GameActivityRecord[] {
  const byPerson = new Map<string, GameActivityRecord>();
  for (const record of records) {
    const known = byPerson.get(record.userId);
    if (isShown(record.userId) && record.minutes > (known?.minutes ?? -1))
      byPerson.set(record.userId, record);
  }
  return [...byPerson.values()].sort((one, other) => other.minutes - one.minutes);
}
