export type GameActivityGroup = {
  readonly game: string;
  readonly players: readonly GamePlayer[];
};
type GamePlayer = { readonly name: string; readonly color?: string };

/** A person in the room, and the game that they are playing. People with two connections are listed twice. */
type Gamer = GamePlayer & { readonly id: string; readonly game?: string };

/** Returns the games being played in the room, with the most players first. */
export function groupGameActivities(gamers: readonly Gamer[], limit = 6): GameActivityGroup[] {
  const known = new Set<string>();
  const games = new Map<string, GamePlayer[]>();
  for (const { id, name, color, game } of gamers) {
    if (!game || known.has(id)) continue;
    known.add(id);
    const players = games.get(game) ?? [];
    games.set(game, players);
    players.push({ name, color });
  }
  return [...games]
    .map(([game, players]) => ({ game, players }))
    .sort((a, b) => b.players.length - a.players.length || a.game.localeCompare(b.game))
    .slice(0, limit);
}
