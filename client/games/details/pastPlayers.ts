import type { GameActivityRecord } from '#contract/people/activity.ts';

/** Returns the longest play time of each person, longest first. Several servers can have records of the same person. */
export function getPastPlayers(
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
