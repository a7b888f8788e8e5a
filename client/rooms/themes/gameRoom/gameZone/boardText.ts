import { initials } from '#ui/people/initials.ts';

/** Genres, and words that occur in the names of their games. The first match determines a game's genre. */
const GAME_GENRES: readonly (readonly [genre: string, words: readonly string[]])[] = [
  [
    'SHOOTER',
    [
      'counter',
      'valorant',
      'rainbow',
      'call of duty',
      'finals',
      'battlefield',
      'overwatch',
      'rivals',
      'apex',
      'destiny',
      'team fortress',
      'deadlock',
      'helldivers',
    ],
  ],
  ['BATTLE ROYALE', ['pubg', 'fortnite', 'warzone', 'royale']],
  ['MOBA', ['dota', 'league', 'smite', 'moba']],
  [
    'MMO',
    [
      'warcraft',
      'wow',
      'final fantasy',
      'elder scrolls',
      'guild wars',
      'lost ark',
      'runescape',
      'mmo',
      'warframe',
    ],
  ],
  ['RACING', ['rocket', 'forza', 'racing', 'kart', 'drift']],
  ['SANDBOX', ['stardew', 'valley', 'farm', 'sims', 'palworld', 'terraria', 'minecraft', 'valheim']],
  ['FIGHTING', ['tekken', 'street fighter', 'mortal', 'smash', 'fight']],
];

export function getGenre(game: string): string {
  const name = game.toLowerCase();
  return GAME_GENRES.find(([, words]) => words.some(word => name.includes(word)))?.[0] ?? 'GAME';
}

/** Returns the initials of a game: `RL` for `Rocket League`. */
export const gameInitials = (game: string): string =>
  game
    .split(/[\s:.-]+/)
    .filter(Boolean)
    .slice(0, 2)
    .map(word => initials(word, 1))
    .join('');

/** Returns a hue from 0 to 359. The same text always has the same hue. */
export function nameHue(text: string): number {
  let hue = 7;
  for (const letter of text) hue = (hue * 31 + letter.charCodeAt(0)) % 2 ** 32;
  return hue % 360;
}

export const boardFont = (size: number, weight = 800): string =>
  `${weight} ${size}px system-ui, "Segoe UI", sans-serif`;

type Sizes = {
  readonly most: number;
  readonly least: number;
  readonly width: number;
  readonly weight?: number;
};

/**
 * Sets the largest font in which a text fits into `width`. The width has to be measured, because fonts
 * differ between computers.
 */
export function setFittingFont(
  paint: CanvasRenderingContext2D,
  text: string,
  { most, least, width, weight = 900 }: Sizes,
): void {
  let size = most;
  paint.font = boardFont(size, weight);
  while (size > least && paint.measureText(text).width > width) {
    size -= 1;
    paint.font = boardFont(size, weight);
  }
}

/** Truncates a text to `width` in the current font of the canvas. */
export function fitText(paint: CanvasRenderingContext2D, text: string, width: number): string {
  const fits = (shown: string) => paint.measureText(shown).width <= width;
  if (fits(text)) return text;
  const letters = Array.from(text);
  while (letters.length > 1 && !fits(`${letters.join('')}…`)) letters.pop();
  return `${letters.join('')}…`;
}
