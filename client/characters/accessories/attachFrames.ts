import type { StylizedLook } from '#rules/appearance/bodies.ts';

/** Where an item is attached, in metres from the head bone. */
type Frame = {
  readonly offset: readonly [x: number, y: number, z: number];
  readonly radius: number;
  /** Scale of the item's width and height. */
  readonly wide?: number;
  readonly high?: number;
  /** How far the item leans forwards, in radians. */
  readonly tilt?: number;
};

/** Where worn items go on a body: around the head, between the eyes, over the mouth and around the chest. */
export type AttachFrames = {
  readonly headFrame: Frame;
  readonly faceFrame: Frame;
  readonly mouthFrame: Frame;
  readonly backFrame: Frame;
  /** True if the head has ears, a hood or a hat instead of hair. */
  readonly isHairless?: boolean;
};

type Head = Pick<AttachFrames, 'isHairless'> & {
  /** Distance from the head bone up to the middle of the head, and from there to its surface, in metres. */
  readonly middle: number;
  readonly radius: number;
  readonly wide?: number;
  /** How far the middle of a hat is behind the head bone, in metres. */
  readonly behind?: number;
  /** Radius of the hair or hood that hats have to cover, in head radii. */
  readonly cover?: number;
  /** In head radii: half the distance between the eyes, and their height above the middle. */
  readonly apart?: number;
  readonly eyes?: number;
  readonly back: Frame;
};

/** Half the distance between the eyes on most heads, in head radii. Glasses are made for it. */
const APART = 0.37;

export function getHeadFrames({
  middle,
  radius,
  wide = 1,
  behind = 0,
  cover = 1,
  apart = APART,
  eyes = -0.05,
  back,
  ...rest
}: Head): AttachFrames {
  const forward = 0.98 * Math.sqrt(1 - (apart / wide / 1.04) ** 2 - eyes ** 2) + 0.03;
  return {
    headFrame: { offset: [0, middle, -behind], radius: radius * cover, wide },
    faceFrame: { offset: [0, middle + eyes * radius, forward * radius], radius: (radius * apart) / APART },
    mouthFrame: { offset: [0, middle, 0], radius, wide, tilt: -0.05 - eyes },
    backFrame: back,
    ...rest,
  };
}

type Torso = {
  /** Radius of the trunk, in metres. */
  readonly radius: number;
  readonly high?: number;
  /** Distance from the head bone down to the collar, in metres. */
  readonly collar?: number;
};

/** Returns where items go on a back. All back items are modelled for the same distance between hips and collar. */
export const getTorsoFrame = ({ radius, high = 1, collar = 0.04 }: Torso): Frame => ({
  offset: [0, -collar - 0.95 * radius * high, 0],
  radius,
  high,
});

/** Attachment points of classic bodies. All have the same large, low head on a short neck. */
export const CLASSIC_FRAMES = getHeadFrames({
  middle: 0.27,
  radius: 0.28,
  back: getTorsoFrame({ radius: 0.25 }),
});

const CUTE_BACK = getTorsoFrame({ radius: 0.215, high: 1.1, collar: 0.03 });
const TALL_BACK = getTorsoFrame({ radius: 0.24, high: 1.1 });

export const AVATAR_FRAMES: Readonly<Record<StylizedLook['file'], AttachFrames>> = {
  'leaf-boy': getHeadFrames({ middle: 0.289, radius: 0.304, back: CUTE_BACK }),
  juanita: getHeadFrames({ middle: 0.315, radius: 0.32, back: CUTE_BACK }),
  'frog-enjoyer': getHeadFrames({
    isHairless: true,
    middle: 0.304,
    radius: 0.294,
    cover: 1.08,
    eyes: -0.13,
    back: CUTE_BACK,
  }),
  'two-tails': getHeadFrames({ isHairless: true, middle: 0.325, radius: 0.325, wide: 1.06, back: CUTE_BACK }),
  'megan-the-fox': getHeadFrames({
    isHairless: true,
    middle: 0.316,
    radius: 0.321,
    apart: 0.42,
    eyes: -0.02,
    wide: 1.02,
    back: CUTE_BACK,
  }),
  'ajo-majo': getHeadFrames({
    isHairless: true,
    middle: 0.27,
    radius: 0.284,
    apart: 0.5,
    eyes: -0.06,
    wide: 1.15,
    back: CUTE_BACK,
  }),
  'mr-squirrel': getHeadFrames({
    isHairless: true,
    middle: 0.281,
    radius: 0.291,
    apart: 0.42,
    eyes: -0.06,
    wide: 1.08,
    back: CUTE_BACK,
  }),
  'dino-kid': getHeadFrames({
    isHairless: true,
    middle: 0.295,
    radius: 0.29,
    cover: 1.08,
    eyes: -0.15,
    back: CUTE_BACK,
  }),
  cyberpal: getHeadFrames({ middle: 0.236, radius: 0.233, back: TALL_BACK }),
  blob: getHeadFrames({ isHairless: true, middle: 0.229, radius: 0.244, apart: 0.34, back: TALL_BACK }),
  shiro: getHeadFrames({ middle: 0.223, radius: 0.223, eyes: -0.1, back: TALL_BACK }),
  kate: getHeadFrames({ middle: 0.226, radius: 0.233, back: TALL_BACK }),
  'cursed-amy': getHeadFrames({
    middle: 0.206,
    radius: 0.211,
    back: getTorsoFrame({ radius: 0.175, high: 1.3, collar: 0.03 }),
  }),
  'stitch-witch': getHeadFrames({
    isHairless: true,
    middle: 0.19,
    radius: 0.2,
    back: getTorsoFrame({ radius: 0.17, high: 1.25, collar: 0.03 }),
  }),
  'sport-tv': getHeadFrames({ isHairless: true, middle: 0.231, radius: 0.216, cover: 1.09, back: TALL_BACK }),
  // The eyes are on the TV's screen, beside the buttons.
  'urban-tv': {
    isHairless: true,
    headFrame: { offset: [0, 0.14, 0.01], radius: 0.175, wide: 1.05 },
    faceFrame: { offset: [-0.035, 0.14, 0.13], radius: 0.14 },
    mouthFrame: { offset: [-0.035, 0.16, -0.01], radius: 0.145 },
    backFrame: TALL_BACK,
  },
  anna: getHeadFrames({
    middle: 0.105,
    radius: 0.115,
    cover: 1.15,
    back: getTorsoFrame({ radius: 0.25, high: 1.2, collar: 0.05 }),
  }),
  crowley: getHeadFrames({
    isHairless: true,
    middle: 0.186,
    radius: 0.21,
    apart: 0.31,
    eyes: -0.33,
    back: TALL_BACK,
  }),
  'lady-koi': getHeadFrames({
    isHairless: true,
    middle: 0.089,
    radius: 0.129,
    cover: 1.1,
    eyes: -0.07,
    back: getTorsoFrame({ radius: 0.2, high: 1.35 }),
  }),
};
