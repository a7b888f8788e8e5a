/*
 * Turns the ids of people who reacted into one line of text, in the order given.
 */
import type { PublicUser } from '#contract/people/session.ts';
import { listed } from '#core/format.ts';

/** Who reacted: `You, Ann, Bob and 1 other`. */
export function reactionNames(
  userIds: readonly string[],
  myId: string,
  people: ReadonlyMap<string, Pick<PublicUser, 'displayName'>>,
): string {
  const names = userIds.map(id => (id === myId ? 'You' : (people.get(id)?.displayName ?? 'Unknown')));
  // Zero or less means that all names fit. Five names leave 2, hence `and 2 others`.
  const rest = names.length - 3;
  if (rest > 0) return `${names.slice(0, 3).join(', ')} and ${rest} ${rest === 1 ? 'other' : 'others'}`;
  return listed(names);
}
