/*
 * Draws a new look for an appearance and passes the result through normalizeAppearance. Whole
 * models get another index from their family's list, while bodies made of parts get a random body,
 * parts and colours from the palettes here. Fields that aren't drawn keep their values.
 */
import type { CharacterAppearance } from '#contract/people/character.ts';
import { randomIndex, randomItem } from '../random.ts';
import { CLASSIC_OUTFITS, STUDIO_STYLES, STYLIZED_LOOKS } from './bodies.ts';
import { normalizeAppearance } from './normalize.ts';

/**
 * Palette entries need a # and six hex digits, or normalizing would replace them with the default
 * colour.
 */
const RANDOM_SKIN_COLORS = ['#f3d2bd', '#e7b796', '#d6a17e', '#b97c58', '#8d5a3d', '#5e3b29'] as const;
const HAIR_COLORS = [
  '#1f1a1e',
  '#3a2a24',
  '#5a3b2b',
  '#8a5a3c',
  '#c99a62',
  '#e8d3a8',
  '#d9d4d0',
  '#5b6c8f',
  '#7d5a8c',
  '#b5536a',
] as const;
const TOP_COLORS = [
  '#e9dccb',
  '#c7b8a3',
  '#8b9a7a',
  '#6f7f99',
  '#b8c7d9',
  '#e8b4b8',
  '#c9b8e0',
  '#f2e3b3',
  '#3e4554',
  '#7a5c4f',
  '#f5f1ea',
  '#a3c4bc',
] as const;
const BOTTOM_COLORS = ['#3e5370', '#56708f', '#2f3542', '#6b6058', '#a5a0a8', '#e8e2d8'] as const;
const RANDOM_SHOE_COLORS = ['#edf0f5', '#2f3542', '#7a5c4f', '#c7b8a3'] as const;

/**
 * Used by "Surprise me" in the editor. Picks another look from the same family, or random parts and colours
 * for a body made of parts.
 */
export function randomizeAppearance(appearance: CharacterAppearance): CharacterAppearance {
  const { family } = appearance;
  if (family === 'cute' || family === 'anime') {
    const count = STYLIZED_LOOKS[family].length;
    const drawn = randomIndex(count);
    // Moves on by one if the draw hits the current look, wrapping at the end: of eight looks, 3
    // becomes 4 and 7 becomes 0.
    const look = drawn === appearance.look ? (drawn + 1) % count : drawn;
    return normalizeAppearance({ ...appearance, look });
  }
  const body = randomItem(['masculine', 'feminine']);
  const parts = CLASSIC_OUTFITS[body].length;
  // The given record is spread first so that the drawn fields win.
  return normalizeAppearance({
    ...appearance,
    body,
    head: randomIndex(family === 'studio' ? STUDIO_STYLES.head.length : parts),
    top: randomIndex(parts),
    bottom: randomIndex(parts),
    shoes: randomIndex(parts),
    skinColor: randomItem(RANDOM_SKIN_COLORS),
    hairColor: randomItem(HAIR_COLORS),
    topColor: randomItem(TOP_COLORS),
    bottomColor: randomItem(BOTTOM_COLORS),
    shoeColor: randomItem(RANDOM_SHOE_COLORS),
  });
}
