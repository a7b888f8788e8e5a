/**
 * The bodies that characters are made of. Saved characters store indexes into these lists, so new
 * entries must go at the end.
 */

type Outfit = {
  readonly file: string;
  readonly label: string;
  /** Materials of the model that use the hair colour. */
  readonly hairMaterials: readonly string[];
};

/** The classic family. Each part of a body comes from one of these outfits. */
export const CLASSIC_OUTFITS = {
  masculine: [
    { file: 'masculine-casual-2', label: 'Casual', hairMaterials: ['Hair', 'Eyebrows'] },
    { file: 'masculine-casual-hoodie', label: 'Hoodie', hairMaterials: ['Hair', 'Eyebrows'] },
    { file: 'masculine-punk', label: 'Punk', hairMaterials: ['Red', 'Red_Dark', 'Eyebrows'] },
  ],
  feminine: [
    { file: 'feminine-casual', label: 'Casual', hairMaterials: ['Hair_Brown', 'Hair_Blond'] },
    { file: 'feminine-punk', label: 'Punk', hairMaterials: ['Pink', 'Hair_Brown'] },
    { file: 'feminine-formal', label: 'Formal', hairMaterials: ['Red'] },
  ],
} as const satisfies Record<string, readonly Outfit[]>;

/** The studio family, with the styles for each part. */
export const STUDIO_STYLES = {
  head: ['Short layers', 'Long layers', 'Bob cut', 'Side swept'],
  top: ['T-shirt', 'Sweatshirt', 'Jacket'],
  bottom: ['Trousers', 'Shorts', 'Skirt'],
  shoes: ['Sneakers', 'Ankle boots', 'Tall boots'],
} as const;

/** Proportions for the studio family. */
export const BODY_SLIDERS = [
  { key: 'height', label: 'Height', min: 155, max: 195, default: 175, unit: ' cm' },
  { key: 'build', label: 'Build', min: -30, max: 30, default: 0, unit: '%' },
  { key: 'chest', label: 'Chest', min: -30, max: 40, default: 0, unit: '%' },
  { key: 'hips', label: 'Hips', min: -25, max: 30, default: 0, unit: '%' },
  { key: 'glutes', label: 'Glutes', min: -25, max: 30, default: 0, unit: '%' },
] as const;

/** The cute and anime families. Each entry is a complete avatar model, with its height in metres. */
export const STYLIZED_LOOKS = {
  cute: [
    { file: 'leaf-boy', label: 'Sprout', height: 1.35 },
    { file: 'juanita', label: 'Juanita', height: 1.35 },
    { file: 'frog-enjoyer', label: 'Froggy hood', height: 1.35 },
    { file: 'two-tails', label: 'Lucky cat', height: 1.4 },
    { file: 'megan-the-fox', label: 'Fox', height: 1.4 },
    { file: 'ajo-majo', label: 'Axolotl witch', height: 1.35 },
    { file: 'mr-squirrel', label: 'Hamster', height: 1.3 },
    { file: 'dino-kid', label: 'Dino kid', height: 1.35 },
  ],
  anime: [
    { file: 'cyberpal', label: 'Cyberpal', height: 1.72 },
    { file: 'blob', label: 'Very human', height: 1.74 },
    { file: 'shiro', label: 'Shiro', height: 1.68 },
    { file: 'kate', label: 'Kate', height: 1.68 },
    { file: 'cursed-amy', label: 'Amy', height: 1.7 },
    { file: 'stitch-witch', label: 'Stitch witch', height: 1.72 },
    { file: 'sport-tv', label: 'Glitch hoodie', height: 1.74 },
    { file: 'urban-tv', label: 'TV head', height: 1.76 },
    { file: 'anna', label: 'Anna', height: 1.7 },
    { file: 'crowley', label: 'Crowley', height: 1.6 },
    { file: 'lady-koi', label: 'Lady Koi', height: 1.7 },
  ],
} as const;

export type StylizedLook = (typeof STYLIZED_LOOKS)[keyof typeof STYLIZED_LOOKS][number];
