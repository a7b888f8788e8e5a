/**
 * Accessories, effects, pets and name tags of characters. Saved characters store indexes into these lists, so new entries
 * must go at the end. Index 0 is none, or the plain option.
 */
export const ACCESSORIES = {
  head: [
    'None',
    'Beanie',
    'Cap',
    'Wizard hat',
    'Party hat',
    'Crown',
    'Flower crown',
    'Straw hat',
    'Headband',
    'Headphones',
    'Cat ears',
    'Bunny ears',
    'Bear ears',
    'Halo',
    'Devil horns',
    'Antenna',
  ],
  face: ['None', 'Round glasses', 'Sunglasses', 'Heart glasses', 'Nerd glasses', 'Face mask', 'Bandana'],
  back: [
    'None',
    'Scarf',
    'Bow tie',
    'Backpack',
    'Angel wings',
    'Bat wings',
    'Butterfly wings',
    'Cape',
    'Cat tail',
    'Fox tail',
  ],
} as const satisfies Record<string, readonly string[]>;

/** The colour of everything worn or held until the user picks another. */
export const DEFAULT_ACCESSORY_COLOR = '#f2a7c3';

export const HELD_ITEMS: readonly string[] = [
  'None',
  'Book',
  'Mug',
  'Controller',
  'Phone',
  'Plushie',
  'Lantern',
  'Umbrella',
  'Guitar',
  'Balloon',
  'Flower',
];

/** Effects that float around the character. */
export const AURAS: readonly string[] = [
  'None',
  'Sparkles',
  'Hearts',
  'Music notes',
  'Fireflies',
  'Rain cloud',
  'Leaves',
  'Snowflakes',
  'Star halo',
  'Bubbles',
];

/** Effects that the character leaves behind while walking. */
export const TRAILS: readonly string[] = ['None', 'Dust puffs', 'Petals', 'Sparkles'];

export const MOTION_STYLES = {
  walk: ['Default', 'Bouncy', 'Chill', 'Sneaky', 'March'],
  idle: ['Relaxed', 'Energetic', 'Sleepy', 'Curious'],
  sit: ['Upright', 'Cross-legged', 'Lean back', 'Hug knees'],
} as const;

export const PETS: readonly string[] = [
  'None',
  'Cat',
  'Dog',
  'Bunny',
  'Slime',
  'Duck',
  'Fox',
  'Bear',
  'Hamster',
];

/** Pets with a natural coat. They keep it until the user picks another colour. */
export const REALISTIC_PETS: ReadonlySet<number> = new Set([1, 2, 3, 6]);

export const DEFAULT_PET_COLOR = '#f3c08a';

/** Styles for the name above the character. */
export const TAG_STYLES: readonly string[] = ['Classic', 'Gradient', 'Outline', 'Glass', 'Neon'];

/** Emoji next to the name. */
export const TAG_EMOJIS: readonly string[] = [
  '',
  '✨',
  '💖',
  '🎮',
  '📚',
  '🌙',
  '☕',
  '🎵',
  '🌸',
  '⭐',
  '🔥',
  '🐾',
];

/** Titles under the name. */
export const TAG_TITLES: readonly string[] = [
  '',
  'Bookworm',
  'Night Owl',
  'Gamer',
  'Artist',
  'Music Lover',
  'Coffee Addict',
  'Explorer',
  'Chill Vibes',
  'Star Gazer',
  'Cozy Gremlin',
  'Plant Parent',
  'Movie Buff',
];
