/** Versions of a piece of furniture. The first one in each table is the default. */

export const RUG_PATTERNS = {
  classic: 'Classic border',
  stripes: 'Stripes',
  geometric: 'Diamonds',
  shag: 'Fluffy shag',
} as const;

export const fishSets = {
  tropical: 'Tropical mix',
  goldfish: 'Goldfish',
  neon: 'Neon tetras',
  jelly: 'Jellyfish',
} as const;

export const arcadeGames = {
  galaxy: 'Galaxy Raiders',
  maze: 'Maze Runner',
  racer: 'Neon Racer',
  blocks: 'Block Stack',
} as const;
