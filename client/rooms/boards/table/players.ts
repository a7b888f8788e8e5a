/*
 * Turns user ids into the name and colour that the table's panels show. A missing or unknown id
 * still gives an entry, named "Player" and without a colour.
 */
import type { People } from '#chat/people.ts';
import type { PlayerIndex } from '#contract/places/tableGames.ts';
import type { TableReplica } from '#rules/tablegames/tableReplica.ts';

export type PlayerInfo = {
  readonly name: string;
  readonly color: string | null;
  readonly isUser: boolean;
};

export const getPlayerInfo = (people: People, userId: string | undefined, isUser = false): PlayerInfo => {
  const person = userId === undefined ? undefined : people.get(userId);
  return { name: person?.displayName ?? 'Player', color: person?.accentColor ?? null, isUser };
};

/**
 * Maps over the seats, not the user ids, so each seat has an entry at its player's index.
 */
export const getPlayers = ({ table, myPlayerIndex }: TableReplica, people: People): readonly PlayerInfo[] =>
  table.playerSeats.map((_, player: PlayerIndex) =>
    getPlayerInfo(people, table.playerUserIds?.[player], player === myPlayerIndex),
  );
