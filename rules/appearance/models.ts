/** The bodies that characters are made of. Records keep positions in these lists: entries are only ever added at the end. */

type Outfit = {
  /** The model's file name. */
  readonly file: string;
  readonly label: string;
  /** The model's materials that take the hair colour. */
  readonly hairMaterials: readonly string[];
};

/** The classic family: each part of a body comes from one of its outfits. */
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

/** A place for worn items: metres from the head bone. */
interface Frame {
  readonly offset: readonly [x: number, y: number, z: number];
  readonly radius: number;
  /** How much wider or higher the items become. */
  readonly wide?: number;
  readonly high?: number;
  /** Radians forwards. */
  readonly tilt?: number;
}

/** Where worn items sit on a body: around the head, between the eyes, over the mouth, around the chest. */
export interface AttachFrames {
  readonly headFrame: Frame;
  readonly faceFrame: Frame;
  readonly mouthFrame: Frame;
  readonly backFrame: Frame;
  /** Ears, a hood or a hat instead of hair. */
  readonly isHairless?: boolean;
}

interface Head extends Pick<AttachFrames, 'isHairless'> {
  /** Metres from the head bone up to its middle, and from there outwards. */
  readonly middle: number;
  readonly radius: number;
  readonly wide?: number;
  /** How much farther out hair or a hood lies, which hats go over. */
  readonly cover?: number;
  /** In radii: half the distance between the eyes, and their height over the middle. */
  readonly apart?: number;
  readonly eyes?: number;
  readonly back: Frame;
}

/** Eyes lie so far apart on most heads, and glasses are made for them. */
const APART = 0.37;

/** Where things sit on a round head. */
export function headFrames({
  middle,
  radius,
  wide = 1,
  cover = 1,
  apart = APART,
  eyes = -0.05,
  back,
  ...rest
}: Head): AttachFrames {
  const forward = 0.98 * Math.sqrt(1 - (apart / wide / 1.04) ** 2 - eyes ** 2) + 0.03;
  return {
    headFrame: { offset: [0, middle, 0], radius: radius * cover, wide },
    faceFrame: { offset: [0, middle + eyes * radius, forward * radius], radius: (radius * apart) / APART },
    mouthFrame: { offset: [0, middle, 0], radius, wide, tilt: -0.05 - eyes },
    backFrame: back,
    ...rest,
  };
}

interface Torso {
  /** Metres. */
  readonly radius: number;
  readonly high?: number;
  /** From the head bone down to the collar. */
  readonly collar?: number;
}

/** Where things sit on a back: hips and collar lie at the same places of every item. */
export const torsoFrame = ({ radius, high = 1, collar = 0.04 }: Torso): Frame => ({
  offset: [0, -collar - 0.95 * radius * high, 0],
  radius,
  high,
});

/** All classic bodies have the same large, low head on a short neck. */
export const CLASSIC_FRAMES = headFrames({
  middle: 0.27,
  radius: 0.28,
  back: torsoFrame({ radius: 0.25 }),
});

/** The studio family: the styles of each part. */
export const STUDIO_STYLES = {
  head: ['Short layers', 'Long layers', 'Bob cut', 'Side swept'],
  top: ['T-shirt', 'Sweatshirt', 'Jacket'],
  bottom: ['Trousers', 'Shorts', 'Skirt'],
  shoes: ['Sneakers', 'Ankle boots', 'Tall boots'],
} as const;

/** The studio family's proportions. */
export const BODY_SLIDERS = [
  { key: 'height', label: 'Height', min: 155, max: 195, default: 175, unit: ' cm' },
  { key: 'build', label: 'Build', min: -30, max: 30, default: 0, unit: '%' },
  { key: 'chest', label: 'Chest', min: -30, max: 40, default: 0, unit: '%' },
  { key: 'hips', label: 'Hips', min: -25, max: 30, default: 0, unit: '%' },
  { key: 'glutes', label: 'Glutes', min: -25, max: 30, default: 0, unit: '%' },
] as const;

export type StylizedLook = {
  /** The model's file name. */
  readonly file: string;
  readonly label: string;
  /** Standing, in metres. */
  readonly height: number;
  readonly fit: AttachFrames;
};

const CUTE_BACK = torsoFrame({ radius: 0.215, high: 1.1, collar: 0.03 });
const TALL_BACK = torsoFrame({ radius: 0.24, high: 1.1 });

/** The cute and anime families: whole avatar models. */
export const STYLIZED_LOOKS: Readonly<Record<'cute' | 'anime', readonly StylizedLook[]>> = {
  cute: [
    {
      file: 'leaf-boy',
      label: 'Sprout',
      height: 1.35,
      fit: headFrames({ middle: 0.289, radius: 0.304, back: CUTE_BACK }),
    },
    {
      file: 'juanita',
      label: 'Juanita',
      height: 1.35,
      fit: headFrames({ middle: 0.315, radius: 0.32, back: CUTE_BACK }),
    },
    {
      file: 'frog-enjoyer',
      label: 'Froggy hood',
      height: 1.35,
      fit: headFrames({
        isHairless: true,
        middle: 0.304,
        radius: 0.294,
        cover: 1.08,
        eyes: -0.13,
        back: CUTE_BACK,
      }),
    },
    {
      file: 'two-tails',
      label: 'Lucky cat',
      height: 1.4,
      fit: headFrames({ isHairless: true, middle: 0.325, radius: 0.325, wide: 1.06, back: CUTE_BACK }),
    },
    {
      file: 'megan-the-fox',
      label: 'Fox',
      height: 1.4,
      fit: headFrames({
        isHairless: true,
        middle: 0.316,
        radius: 0.321,
        apart: 0.42,
        eyes: -0.02,
        wide: 1.02,
        back: CUTE_BACK,
      }),
    },
    {
      file: 'ajo-majo',
      label: 'Axolotl witch',
      height: 1.35,
      fit: headFrames({
        isHairless: true,
        middle: 0.27,
        radius: 0.284,
        apart: 0.5,
        eyes: -0.06,
        wide: 1.15,
        back: CUTE_BACK,
      }),
    },
    {
      file: 'mr-squirrel',
      label: 'Hamster',
      height: 1.3,
      fit: headFrames({
        isHairless: true,
        middle: 0.281,
        radius: 0.291,
        apart: 0.42,
        eyes: -0.06,
        wide: 1.08,
        back: CUTE_BACK,
      }),
    },
    {
      file: 'dino-kid',
      label: 'Dino kid',
      height: 1.35,
      fit: headFrames({
        isHairless: true,
        middle: 0.295,
        radius: 0.29,
        cover: 1.08,
        eyes: -0.15,
        back: CUTE_BACK,
      }),
    },
  ],
  anime: [
    {
      file: 'cyberpal',
      label: 'Cyberpal',
      height: 1.72,
      fit: headFrames({ middle: 0.236, radius: 0.233, back: TALL_BACK }),
    },
    {
      file: 'blob',
      label: 'Very human',
      height: 1.74,
      fit: headFrames({ isHairless: true, middle: 0.229, radius: 0.244, apart: 0.34, back: TALL_BACK }),
    },
    {
      file: 'shiro',
      label: 'Shiro',
      height: 1.68,
      fit: headFrames({ middle: 0.223, radius: 0.223, eyes: -0.1, back: TALL_BACK }),
    },
    {
      file: 'kate',
      label: 'Kate',
      height: 1.68,
      fit: headFrames({ middle: 0.226, radius: 0.233, back: TALL_BACK }),
    },
    {
      file: 'cursed-amy',
      label: 'Amy',
      height: 1.7,
      fit: headFrames({
        middle: 0.206,
        radius: 0.211,
        back: torsoFrame({ radius: 0.175, high: 1.3, collar: 0.03 }),
      }),
    },
    {
      file: 'stitch-witch',
      label: 'Stitch witch',
      height: 1.72,
      fit: headFrames({
        isHairless: true,
        middle: 0.19,
        radius: 0.2,
        back: torsoFrame({ radius: 0.17, high: 1.25, collar: 0.03 }),
      }),
    },
    {
      file: 'sport-tv',
      label: 'Glitch hoodie',
      height: 1.74,
      fit: headFrames({ isHairless: true, middle: 0.231, radius: 0.216, cover: 1.09, back: TALL_BACK }),
    },
    {
      file: 'urban-tv',
      label: 'TV head',
      height: 1.76,
      // Its eyes are on a screen, beside the buttons.
      fit: {
        isHairless: true,
        headFrame: { offset: [0, 0.14, 0.01], radius: 0.175, wide: 1.05 },
        faceFrame: { offset: [-0.035, 0.14, 0.13], radius: 0.14 },
        mouthFrame: { offset: [-0.035, 0.16, -0.01], radius: 0.145 },
        backFrame: TALL_BACK,
      },
    },
    {
      file: 'anna',
      label: 'Anna',
      height: 1.7,
      fit: headFrames({
        middle: 0.105,
        radius: 0.115,
        back: torsoFrame({ radius: 0.25, high: 1.2, collar: 0.05 }),
      }),
    },
    {
      file: 'crowley',
      label: 'Crowley',
      height: 1.6,
      fit: headFrames({
        isHairless: true,
        middle: 0.186,
        radius: 0.21,
        apart: 0.31,
        eyes: -0.33,
        back: TALL_BACK,
      }),
    },
    {
      file: 'lady-koi',
      label: 'Lady Koi',
      height: 1.7,
      fit: headFrames({
        isHairless: true,
        middle: 0.089,
        radius: 0.129,
        eyes: -0.07,
        back: torsoFrame({ radius: 0.2, high: 1.35 }),
      }),
    },
  ],
};
