/*
 * Describes pets as plain data: lists of simple shapes with a paint, a position, a size and
 * sometimes a turn, in metres, with the floor at y = 0 and the face towards +z. Small helpers
 * write out the mirrored and repeated pieces, and the table holds one entry for each kind of pet.
 * The values also steer the motion: the first body piece decides how a pet sits up, and the first
 * eye piece gives the height at which the eyes close. Changing the order of pieces can therefore
 * change how a pet moves.
 */
import { mirrorList, type Piece, SIDES, type Triple } from '#scene/pieces.ts';

/**
 * Each name needs a shape of the same name in the builder. The lists below never use `bead`
 * themselves; small spheres are swapped for it when a pet is built.
 */
type PetShape = 'sphere' | 'bead' | 'cone' | 'cylinder' | 'hemisphere';
/**
 * `main` and `light` follow the colour chosen for the pet, `light` being mixed with cream. The
 * others are the same for every pet.
 */
export type PetPaint = 'main' | 'light' | 'pink' | 'dark' | 'white' | 'gold' | 'whisker';
/**
 * In order: shape, paint, position, size and turn. Size and turn can be left out.
 */
export type PetPiece = Piece<PetShape, PetPaint>;

/** A part that turns around the point `at`. */
type PetPart = {
  /**
   * Measured from the floor, while `pieces` are measured from here. The cat's head turns at a
   * height of 0.22, so its skull at 0.06 has its centre at 0.28.
   */
  readonly at: Triple;
  readonly pieces: readonly PetPiece[];
};

export type BuiltPet = {
  /**
   * The first piece must be the trunk, without a turn of its own: its position and size alone
   * decide how far a pet is lifted when it sits up.
   */
  readonly body: readonly PetPiece[];
  readonly head: PetPart;
  /**
   * May be empty, as for the slime. One of them at a time is picked to twitch, unless they are
   * wings.
   */
  readonly ears: readonly PetPart[];
  /** True if the parts in `ears` are wings, which are attached to the body. */
  readonly hasWings?: boolean;
  /** Positions are measured from the floor, like all others except those of the head's own pieces. */
  readonly eyes: readonly PetPiece[];
  /**
   * `wag` is the speed of the swing in radians per second, and rises by 1.6 while the pet moves.
   * The dog's 12 gives almost two swings a second, the cat's 2.5 one in about two and a half
   * seconds.
   */
  readonly tail?: PetPart & { readonly wag: number };
  /** How far the head nods. */
  readonly bob: number;
  /**
   * Gives the `main` pieces a translucent material, makes the breathing deeper and keeps the pet
   * from sitting up on its hind legs.
   */
  readonly glossy?: boolean;
};

const ball = (size: number): Triple => [size, size, size];

/**
 * The dark piece must stay first, because its height is taken as that of the whole eye when the
 * pet blinks. The highlight moves by +0.007 on both sides instead of being mirrored, as if lit
 * from one direction: with x = 0.042 the highlights are at 0.049 and -0.035.
 */
const eyes = (y: number, z: number, x: number, size = 1): PetPiece[] =>
  mirrorList(side => [
    ['sphere', 'dark', [side * x, y, z], [0.021 * size, 0.026 * size, 0.014 * size]],
    [
      'sphere',
      'white',
      [side * x + 0.007 * size, y + 0.009 * size, z + 0.009 * size],
      [0.0065 * size, 0.0065 * size, 0.004 * size],
    ],
  ]);

/**
 * A front and a hind pair, at z and -z. The default y equals half the height of a foot, so the
 * soles just touch the floor; a larger y leaves a gap below them.
 */
const feet = (y = 0.03, x = 0.06, z = 0.08): PetPiece[] =>
  mirrorList(side => [
    ['sphere', 'light', [side * x, y, z], [0.034, 0.03, 0.042]],
    ['sphere', 'light', [side * x, y, -z], [0.034, 0.03, 0.042]],
  ]);

const whiskers = (y: number, z: number): PetPiece[] =>
  mirrorList(side =>
    [-0.12, 0.12].map((tilt): PetPiece => {
      // A cylinder stands upright, so a quarter turn lays it on its side. The tilt is mirrored
      // with `side`, which makes the upper whisker rise outwards and the lower one fall on both
      // cheeks.
      const turn = [0, 0, side * (Math.PI / 2 + tilt)] as const;
      // The tilt shifts the height as well: 0.1 * 0.12 puts the two whiskers 0.012 above and below
      // `y`. Each is 0.07 long and reaches from 0.03 to 0.1 beside the middle.
      return ['cylinder', 'whisker', [side * 0.065, y + 0.1 * tilt, z], [0.0025, 0.07, 0.0025], turn];
    }),
  );

/**
 * A tail made of a row of balls that starts at the pivot of the tail.
 */
type Chain = {
  readonly count: number;
  readonly size: number;
  /**
   * Paint of the last ball only; the others are `main`.
   */
  readonly tip: PetPaint;
  /**
   * How much higher each ball is than the one before. It also sets how far the tail leans back, at
   * 0.55 of the rise.
   */
  readonly step?: number;
  /**
   * Height of the first ball above the pivot.
   */
  readonly lift?: number;
};

const chain = ({ count, size, tip, step = 0.035, lift = 0.04 }: Chain): PetPiece[] =>
  Array.from({ length: count }, (_, at): PetPiece => {
    // For the cat's seven balls, the last is 0.04 + 6 * 0.035 = 0.25 above the pivot and about
    // 0.135 behind it. The sine bends the row a little.
    const place = [0, lift + at * step, -0.55 * at * step - 0.02 * Math.sin((2 * at) / count)] as const;
    // Each ball loses 4 % of the first one's size, so the cat's last ball has 0.76 of it. The 26th
    // would have size zero, so `count` must not exceed 25.
    return ['sphere', at === count - 1 ? tip : 'main', place, ball(size * (1 - 0.04 * at))];
  });

/**
 * Only the pivot is mirrored here. `pieces` gets the side so that it can flip its own offsets and
 * turns; round ears can ignore it.
 */
const ears = (x: number, y: number, z: number, pieces: (side: -1 | 1) => readonly PetPiece[]): PetPart[] =>
  SIDES.map(side => ({ at: [side * x, y, z], pieces: pieces(side) }));

/** In the order of `PETS`. Cat, dog, bunny and fox are only shown if their models can't be loaded. */
export const BUILT_PETS: readonly (BuiltPet | null)[] = [
  null,
  // Cat
  {
    body: [
      ['sphere', 'main', [0, 0.14, 0], [0.12, 0.11, 0.16]],
      ['sphere', 'light', [0, 0.115, 0.05], [0.085, 0.08, 0.11]],
      ...feet(),
    ],
    head: {
      at: [0, 0.22, 0.12],
      pieces: [
        ['sphere', 'main', [0, 0.06, 0.03], [0.115, 0.1, 0.1]],
        ['sphere', 'light', [0, 0.032, 0.11], [0.055, 0.036, 0.03]],
        ['sphere', 'pink', [0, 0.05, 0.137], [0.013, 0.009, 0.008]],
        ...whiskers(0.035, 0.115),
      ],
    },
    ears: ears(0.062, 0.36, 0.14, side => [
      ['cone', 'main', [0, 0.03, 0], [0.042, 0.075, 0.028], [0, 0, -0.25 * side]],
      ['cone', 'pink', [0, 0.027, 0.012], [0.024, 0.05, 0.01], [0, 0, -0.25 * side]],
    ]),
    eyes: eyes(0.29, 0.233, 0.042),
    tail: { at: [0, 0.16, -0.15], pieces: chain({ count: 7, size: 0.026, tip: 'main' }), wag: 2.5 },
    bob: 0.04,
  },
  // Dog
  {
    body: [
      ['sphere', 'main', [0, 0.14, 0], [0.12, 0.115, 0.17]],
      ['sphere', 'light', [0, 0.12, 0.06], [0.085, 0.085, 0.11]],
      ...feet(0.035),
    ],
    head: {
      at: [0, 0.23, 0.13],
      pieces: [
        ['sphere', 'main', [0, 0.065, 0.03], [0.11, 0.105, 0.105]],
        ['sphere', 'light', [0, 0.03, 0.12], [0.06, 0.045, 0.05]],
        ['sphere', 'dark', [0, 0.052, 0.165], [0.022, 0.016, 0.014]],
        ['sphere', 'pink', [0, 0.005, 0.13], [0.022, 0.012, 0.02]],
      ],
    },
    ears: ears(0.095, 0.32, 0.14, side => [
      ['sphere', 'light', [0.01 * side, -0.045, 0], [0.032, 0.07, 0.045], [0, 0, 0.2 * side]],
    ]),
    eyes: eyes(0.305, 0.245, 0.045),
    tail: {
      at: [0, 0.18, -0.16],
      pieces: chain({ count: 4, size: 0.025, tip: 'light', step: 0.03, lift: 0.03 }),
      wag: 12,
    },
    bob: 0.06,
  },
  // Bunny
  {
    body: [
      ['sphere', 'main', [0, 0.12, 0], [0.12, 0.12, 0.13]],
      ['sphere', 'light', [0, 0.1, 0.06], [0.08, 0.085, 0.08]],
      ...feet(0.03, 0.055, 0.06),
    ],
    head: {
      at: [0, 0.21, 0.09],
      pieces: [
        ['sphere', 'main', [0, 0.06, 0.02], [0.1, 0.095, 0.095]],
        ['sphere', 'light', [0, 0.03, 0.09], [0.05, 0.035, 0.03]],
        ['sphere', 'pink', [0, 0.048, 0.113], [0.011, 0.008, 0.007]],
      ],
    },
    ears: ears(0.04, 0.34, 0.1, side => [
      ['sphere', 'main', [0, 0.08, 0], [0.03, 0.1, 0.02], [0, 0, -0.12 * side]],
      ['sphere', 'pink', [0, 0.08, 0.01], [0.017, 0.075, 0.008], [0, 0, -0.12 * side]],
    ]),
    eyes: eyes(0.28, 0.2, 0.04),
    tail: { at: [0, 0.12, -0.13], pieces: [['sphere', 'light', [0, 0, 0], ball(0.045)]], wag: 6 },
    bob: 0.05,
  },
  // Slime
  {
    body: [
      ['hemisphere', 'main', [0, 0, 0], [0.17, 0.2, 0.17]],
      ['sphere', 'white', [-0.07, 0.15, 0.07], [0.028, 0.02, 0.014], [0, 0, 0.5]],
      ['sphere', 'pink', [0, 0.07, 0.16], [0.022, 0.012, 0.01]],
    ],
    head: { at: [0, 0, 0], pieces: [] },
    ears: [],
    eyes: eyes(0.11, 0.15, 0.05, 1.2),
    bob: 0.02,
    glossy: true,
  },
  // Duck
  {
    body: [
      ['sphere', 'main', [0, 0.13, 0], [0.11, 0.1, 0.14]],
      ['sphere', 'light', [0, 0.1, 0.04], [0.085, 0.07, 0.1]],
      ['cone', 'main', [0, 0.17, -0.15], [0.05, 0.08, 0.035], [-1.2, 0, 0]],
      ...SIDES.flatMap((side): PetPiece[] => [
        ['sphere', 'gold', [0.045 * side, 0.015, 0.03], [0.032, 0.012, 0.05]],
        ['sphere', 'gold', [0.045 * side, 0.038, 0.012], [0.014, 0.032, 0.014]],
      ]),
    ],
    head: {
      at: [0, 0.22, 0.08],
      pieces: [
        ['sphere', 'main', [0, 0.07, 0.01], ball(0.085)],
        ['sphere', 'gold', [0, 0.055, 0.1], [0.045, 0.016, 0.04]],
      ],
    },
    ears: ears(0.1, 0.15, -0.01, side => [
      ['sphere', 'main', [0.01 * side, 0, -0.02], [0.025, 0.06, 0.09], [0.3, 0, 0.2 * side]],
    ]),
    hasWings: true,
    eyes: eyes(0.305, 0.155, 0.04),
    bob: 0.05,
  },
  // Fox
  {
    body: [
      ['sphere', 'main', [0, 0.14, 0], [0.11, 0.105, 0.16]],
      ['sphere', 'light', [0, 0.115, 0.06], [0.075, 0.075, 0.1]],
      ...feet(),
    ],
    head: {
      at: [0, 0.22, 0.12],
      pieces: [
        ['sphere', 'main', [0, 0.06, 0.03], [0.105, 0.095, 0.095]],
        ['cone', 'light', [0, 0.03, 0.125], [0.05, 0.09, 0.035], [Math.PI / 2, 0, 0]],
        ['sphere', 'dark', [0, 0.03, 0.175], [0.013, 0.01, 0.01]],
        ...whiskers(0.03, 0.12),
      ],
    },
    ears: ears(0.058, 0.36, 0.13, side => [
      ['cone', 'main', [0, 0.04, 0], [0.042, 0.095, 0.026], [0, 0, -0.2 * side]],
      ['cone', 'light', [0, 0.035, 0.012], [0.024, 0.06, 0.008], [0, 0, -0.2 * side]],
    ]),
    eyes: eyes(0.29, 0.225, 0.042),
    tail: {
      at: [0, 0.15, -0.15],
      pieces: [
        ['sphere', 'main', [0, 0.02, -0.07], [0.06, 0.065, 0.12], [-0.6, 0, 0]],
        ['sphere', 'light', [0, 0.08, -0.16], [0.04, 0.045, 0.05], [-0.6, 0, 0]],
      ],
      wag: 3,
    },
    bob: 0.04,
  },
  // Bear
  {
    body: [
      ['sphere', 'main', [0, 0.14, 0], [0.13, 0.125, 0.15]],
      ['sphere', 'light', [0, 0.12, 0.07], [0.085, 0.09, 0.08]],
      ...feet(0.035, 0.07, 0.075),
    ],
    head: {
      at: [0, 0.24, 0.1],
      pieces: [
        ['sphere', 'main', [0, 0.065, 0.02], [0.11, 0.1, 0.1]],
        ['sphere', 'light', [0, 0.035, 0.1], [0.05, 0.04, 0.035]],
        ['sphere', 'dark', [0, 0.055, 0.133], [0.018, 0.013, 0.01]],
      ],
    },
    ears: ears(0.08, 0.38, 0.11, () => [
      ['sphere', 'main', [0, 0, 0], [0.038, 0.038, 0.025]],
      ['sphere', 'pink', [0, 0, 0.012], [0.022, 0.022, 0.01]],
    ]),
    eyes: eyes(0.315, 0.2, 0.045),
    tail: { at: [0, 0.13, -0.15], pieces: [['sphere', 'main', [0, 0, 0], ball(0.03)]], wag: 5 },
    bob: 0.05,
  },
  // Hamster
  {
    body: [
      ['sphere', 'main', [0, 0.12, 0], [0.13, 0.12, 0.14]],
      ['sphere', 'light', [0, 0.1, 0.06], [0.1, 0.09, 0.09]],
      ...feet(0.025, 0.06, 0.06),
    ],
    head: {
      at: [0, 0.2, 0.09],
      pieces: [
        ['sphere', 'main', [0, 0.04, 0.02], [0.11, 0.09, 0.09]],
        ...SIDES.map(
          (side): PetPiece => ['sphere', 'light', [0.06 * side, 0.015, 0.07], [0.045, 0.04, 0.035]],
        ),
        ['sphere', 'pink', [0, 0.04, 0.108], [0.011, 0.008, 0.007]],
        ...whiskers(0.03, 0.1),
      ],
    },
    ears: ears(0.065, 0.3, 0.08, () => [
      ['sphere', 'main', [0, 0, 0], [0.03, 0.03, 0.015]],
      ['sphere', 'pink', [0, 0, 0.007], [0.018, 0.018, 0.008]],
    ]),
    eyes: eyes(0.25, 0.185, 0.045, 0.9),
    bob: 0.03,
  },
];
