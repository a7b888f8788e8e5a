import type { People } from '#chat/people.ts';
import type { PlayerIndex } from '#contract/places/tableGames.ts';
import type { TableReplica } from '#rules/tablegames/tableReplica.ts';
import { initials } from '#ui/people/initials.ts';

/** A player as shown at the table. */
export type ShownPlayer = {
  readonly name: string;
  readonly color: string | null;
  readonly isUser: boolean;
};

/** Returns the initials of a person's first two names. */
export const getInitials = (name: string): string =>
  name
    .split(/\s+/)
    .filter(Boolean)
    .slice(0, 2)
    .map(word => initials(word, 1))
    .join('') || '?';

export const shownPlayer = (people: People, userId: string | undefined, isUser = false): ShownPlayer => {
  const person = userId === undefined ? undefined : people.get(userId);
  return { name: person?.displayName ?? 'Player', color: person?.accentColor ?? null, isUser };
};

/** Returns the players of a game, in the order of their turns. */
export const playersOf = ({ table, myPlayerIndex }: TableReplica, people: People): readonly ShownPlayer[] =>
  table.playerSeats.map((_, player: PlayerIndex) =>
    shownPlayer(people, table.playerUserIds?.[player], player === myPlayerIndex),
  );
