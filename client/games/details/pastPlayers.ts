import type { GameActivityRecord } from '#contract/people/activity.ts';

/**
 * Returns the play time of each person, longest first. If several servers have recorded the same
 * person, the longest time counts.
 */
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
