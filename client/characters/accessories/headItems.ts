/*
 * Defines hats, bands, ears and other things worn on the head, together with the space that hair
 * has to leave for them. Pieces are modelled upright and moved by `positionPieces`; the same
 * position is spread into `press`, so the item and its space in the hair move together when a
 * position constant changes. `accessoryKit.ts` picks a row by `look.headItem`, mounts its pieces
 * and passes `press` on to `pressHead`. Changing a hat's outline therefore usually means checking
 * its `room` as well.
 */
import {
  type AccessoryPieces,
  mirror,
  type PiecePosition,
  positionPieces,
  repeat,
} from './accessoryPieces.ts';
import type { HeadRoom } from './press.ts';
import { bent, blossom, cord, hoop, turned } from './shapes.ts';

const { sin, cos, PI } = Math;

/**
 * One unit is the head radius multiplied by the frame's `cover`, so a hat grows with thick hair or
 * a hood. The width is also stretched by the frame's `wide`.
 */
type HeadItem = {
  /** Modelled in head radii, around the middle of the head. */
  readonly pieces: AccessoryPieces;
  /**
   * Rows of `room` are a height along the item's own axis and the radius left for hair there.
   * Without `press`, as for the halo and the horns, the hair keeps its shape and the item adds
   * nothing to the fitting key.
   */
  readonly press?: HeadRoom;
};

/** Room for a band around the head. `wide` is half its width. */
const band = (radius: number, wide: number): HeadRoom['room'] => [
  [-2.2 * wide, radius + 0.4],
  [-wide, radius],
  [wide, radius],
  [2.2 * wide, radius + 0.4],
];
/** For bands: they press in hair however far it stands out. Heads with ears or a hat instead of hair stay as they are. */
const TIES_HAIR = { beside: [9, 10], onlyHair: true } as const;

/** An arch over the head, from ear to ear. */
const arch = (radius: number, thick: number) =>
  cord(
    repeat(9, k => {
      // Nine points run from 0.04π to 0.96π, so the arch is symmetrical and the fifth point, k =
      // 4, is exactly on top. Changing the count means changing the step too.
      const angle = PI * (0.04 + 0.115 * k);
      // The arch lies in the plane z = 0. With radius 1.13 its ends are at x ±1.12 and y 0.14, a
      // little above the middle of the head.
      return [radius * cos(angle), radius * sin(angle), 0] as const;
    }),
    thick,
  );
/** Holds animal ears and antennae. */
const HAIR_BAND: AccessoryPieces = [[arch(1.13, 0.045), 'main', [0, 0, 0]]];
/**
 * The quarter turn lays the room's axis from front to back, so the band of space follows the arch
 * instead of circling the head level. The rows become -0.22, -0.1, 0.1 and 0.22 with radii 1.48,
 * 1.08, 1.08 and 1.48. The arch's inner edge is at 1.13 - 0.045 = 1.085, just outside the 1.08
 * left for hair.
 */
const UNDER_HAIR_BAND: HeadRoom = {
  turn: [PI / 2, 0, 0],
  room: band(1.08, 0.1),
  ...TIES_HAIR,
  above: 0.1,
};

/**
 * A negative first turn lifts the front and lowers the back. At 1.09 from the axis the rim is at
 * about y 0.43 in front and 0.13 behind, which keeps the forehead free and covers the back of the
 * head.
 */
const BEANIE: PiecePosition = { at: [0, 0.28, 0], turn: [-0.14, 0, 0] };
/**
 * The peak adds its own turn of 0.16, applied before this one, so it ends up sloping down towards
 * the front by 0.08.
 */
const CAP: PiecePosition = { at: [0, 0.32, 0], turn: [-0.08, 0, 0] };
/**
 * Shared by beanie and cap, so it has to fit inside the lower of the two, the cap. At height 0.42
 * the cap's shell has a radius of about 0.93 from front to back and the hair gets 0.88. A larger
 * room would let hair poke through. The first row widens to 1.5, so hair below the rim can stand
 * out again. Unlike a `band`, the room narrows to the top instead of opening again.
 */
const DOME_ROOM: HeadRoom['room'] = [
  [-0.12, 1.5],
  [-0.03, 1.06],
  [0.05, 1.04],
  [0.42, 0.88],
  [0.66, 0.6],
  [0.78, 0.2],
];
const WIZARD: PiecePosition = { at: [0, 0.42, 0], turn: [-0.13, 0, 0] };
// Position of party hats, high enough to be visible above a fringe.
const PARTY: PiecePosition = { at: [0.18, 0.97, 0.08], turn: [0.06, 0, -0.18] };
/**
 * At height 0.8 a head of radius 1 measures only 0.6 from its axis, so the crown's inner radius of
 * 0.7 fits around it.
 */
const CROWN: PiecePosition = { at: [0, 0.8, 0], turn: [-0.06, 0, 0] };
/**
 * Tilted like the beanie. The flowers are laid out flat around the axis, and this turn tilts them
 * together with the hoop.
 */
const WREATH: PiecePosition = { at: [0, 0.38, 0], turn: [-0.14, 0, 0] };
const STRAW: PiecePosition = { at: [0, 0.4, 0], turn: [-0.08, 0, 0] };
/**
 * The knot's three spheres sit at x 0.5 to 0.78 in front of the band, so it is tied off-centre on
 * the +x side.
 */
const HEADBAND: PiecePosition = { at: [0, 0.4, 0], turn: [-0.14, 0, 0] };

/** In the order of the names in `ACCESSORIES`. The first is "none". */
export const HEAD_ITEMS: readonly HeadItem[] = [
  { pieces: [] },
  {
    pieces: positionPieces(BEANIE, [
      ['hemi', 'main', [0, 0, 0], [1.11, 0.86, 1.09]],
      [hoop(1.08, 0.115, 1.3), 'main', [0, 0.02, 0], [1, 1, 0.98]],
      ['sphere', 'white', [0, 0.98, 0], [0.24, 0.24, 0.24]],
    ]),
    press: { ...BEANIE, room: DOME_ROOM, isClosed: true, hasBrim: true },
  },
  {
    pieces: positionPieces(CAP, [
      ['hemi', 'main', [0, 0, 0], [1.1, 0.82, 1.08]],
      [hoop(1.09, 0.028), 'main', [0, 0, 0], [1, 1, 0.98]],
      ['sphere', 'main', [0, 0.02, 0.8], [0.84, 0.05, 0.84], [0.16, 0, 0]],
      ['sphere', 'main', [0, 0.82, 0], [0.1, 0.06, 0.1]],
    ]),
    press: { ...CAP, room: DOME_ROOM, isClosed: true, hasBrim: true },
  },
  {
    pieces: positionPieces(WIZARD, [
      [
        bent(
          turned([
            [0.9, 0],
            [1.48, -0.06],
            [1.6, -0.05],
            [1.62, -0.01],
            [1.56, 0.02],
            [1.12, 0.07],
            [1.04, 0.13],
            [0.82, 0.55],
            [0.55, 1.05],
            [0.29, 1.55],
            [0.1, 1.95],
            [0, 2],
          ]),
          { up: -0.14 },
        ),
        'main',
        [0, 0, 0],
      ],
      [hoop(1.03, 0.06, 1.3), 'gold', [0, 0.15, 0]],
      ['sphere', 'gold', [0.3, 0.52, 0.74], [0.09, 0.09, 0.05], [-0.45, 0.4, 0]],
      ['sphere', 'gold', [-0.2, 0.85, 0.56], [0.075, 0.075, 0.05], [-0.45, -0.3, 0]],
      ['sphere', 'gold', [0.13, 1.2, 0.3], [0.06, 0.06, 0.05], [-0.45, 0.3, 0]],
    ]),
    press: {
      ...WIZARD,
      room: [
        [-0.1, 1.5],
        [-0.01, 1],
        [0.12, 0.98],
        [0.5, 0.78],
        [0.8, 0.52],
        [0.95, 0.2],
      ],
      isClosed: true,
      hasBrim: true,
    },
  },
  {
    pieces: positionPieces(PARTY, [
      [
        turned([
          [0, 0],
          [0.42, 0],
          [0.43, 0.04],
          [0.2, 0.62],
          [0.04, 1.04],
          [0, 1.06],
        ]),
        'main',
        [0, 0, 0],
      ],
      [hoop(0.42, 0.07), 'white', [0, 0.05, 0]],
      ['sphere', 'white', [0, 1.1, 0], [0.14, 0.14, 0.14]],
      ['sphere', 'gold', [0.12, 0.32, 0.28], [0.06, 0.06, 0.04], [-0.35, 0.4, 0]],
      ['sphere', 'gold', [-0.1, 0.55, 0.2], [0.055, 0.055, 0.04], [-0.35, -0.4, 0]],
      ['sphere', 'gold', [0.06, 0.78, 0.11], [0.05, 0.05, 0.04], [-0.35, 0.4, 0]],
    ]),
    press: {
      ...PARTY,
      room: [
        [0.02, 0.4],
        [0.6, 0.2],
        [1, 0.04],
      ],
      beside: [0.43, 0.55],
    },
  },
  {
    pieces: positionPieces(CROWN, [
      [
        turned([
          [0.7, 0.02],
          [0.74, -0.02],
          [0.78, 0.02],
          [0.8, 0.24],
          [0.77, 0.27],
          [0.74, 0.24],
          [0.7, 0.02],
        ]),
        'gold',
        [0, 0, 0],
      ],
      ...repeat(8, k => {
        // Eight points, 45 degrees apart, starting at the front. The radius 0.775 keeps them
        // inside the wall of the crown, which reaches from about 0.7 to 0.8.
        const [x, z] = [sin((PI * k) / 4) * 0.775, cos((PI * k) / 4) * 0.775];
        // A cone is centred on its position, so this one spans y 0.2 to 0.56. Its base is hidden
        // below the rim at 0.27, and the upper ball sits on its tip. The factor 1.03 moves the
        // lower ball out to 0.8, where it shows on the outer wall.
        return [
          ['cone', 'gold', [x, 0.38, z], [0.14, 0.36, 0.14]],
          ['sphere', 'main', [x, 0.56, z], [0.055, 0.055, 0.055]],
          ['sphere', 'main', [x * 1.03, 0.13, z * 1.03], [0.06, 0.06, 0.06]],
        ] as const;
      }).flat(),
    ]),
    press: {
      ...CROWN,
      room: [
        [-0.1, 1.2],
        [0, 0.74],
        [0.3, 0.7],
      ],
      beside: [0.85, 1.05],
    },
  },
  {
    pieces: positionPieces(WREATH, [
      [hoop(1.09, 0.05), 'leaf', [0, 0, 0]],
      ...repeat(11, k => {
        // Starts at the front. Because 11 is odd, the alternating colours meet at the seam:
        // flowers 10 and 0 both have the main colour.
        const angle = (2 * PI * k) / 11;
        const at = (out: number) => [out * sin(angle), 0, out * cos(angle)] as const;
        // Turning a flower by its own angle points its +z side away from the head. The bead's
        // centre is 0.07 further out, so it shows in front of the petals.
        return [
          [blossom(), k % 2 ? 'white' : 'main', at(1.13), [0.22, 0.22, 0.2], [0, angle, 0]],
          ['bead', 'gold', at(1.2), [0.075, 0.075, 0.075]],
        ] as const;
      }).flat(),
    ]),
    press: { ...WREATH, room: band(1.06, 0.12), ...TIES_HAIR },
  },
  {
    pieces: positionPieces(STRAW, [
      [
        turned([
          [0.9, 0],
          [1.62, -0.1],
          [1.74, -0.1],
          [1.76, -0.07],
          [1.7, -0.04],
          [1.1, 0.05],
          [1.04, 0.1],
          [1, 0.42],
          [0.9, 0.58],
          [0.66, 0.67],
          [0, 0.71],
        ]),
        'main',
        [0, 0, 0],
      ],
      [hoop(1.02, 0.05, 2), 'pink', [0, 0.15, 0]],
    ]),
    press: {
      ...STRAW,
      room: [
        [-0.1, 1.5],
        [-0.01, 1],
        [0.3, 0.94],
        [0.52, 0.78],
        [0.64, 0.3],
      ],
      isClosed: true,
      hasBrim: true,
    },
  },
  {
    pieces: positionPieces(HEADBAND, [
      [hoop(1.07, 0.07, 2), 'main', [0, 0, 0]],
      ['sphere', 'main', [0.5, 0.12, 1.07], [0.2, 0.13, 0.09], [0, 0.45, 0.45]],
      ['sphere', 'main', [0.78, 0.08, 0.88], [0.2, 0.13, 0.09], [0, 0.75, -0.35]],
      ['sphere', 'main', [0.64, 0.06, 1], [0.08, 0.09, 0.08]],
    ]),
    press: { ...HEADBAND, room: band(1.04, 0.13), ...TIES_HAIR },
  },
  {
    pieces: [
      [arch(1.16, 0.06), 'dark', [0, 0, 0]],
      ...mirror(m => [
        [
          turned([
            [0, -0.13],
            [0.26, -0.13],
            [0.33, -0.08],
            [0.33, 0.05],
            [0.27, 0.12],
            [0, 0.14],
          ]),
          'main',
          [1.19 * m, 0, 0],
          [1, 1, 1],
          [0, 0, (-m * PI) / 2],
        ],
        [hoop(0.24, 0.07), 'dark', [1.08 * m, 0, 0], [1, 1, 1], [0, 0, PI / 2]],
      ]),
    ],
    press: { turn: [PI / 2, 0, 0], room: band(1.07, 0.3), ...TIES_HAIR, above: -0.32 },
  },
  {
    pieces: [
      ...HAIR_BAND,
      ...mirror(m => {
        // A profile of radius and height, used for both the ear and its pink inside, so the two
        // keep the same outline.
        const ear = turned([
          [0, 0],
          [0.28, 0],
          [0.31, 0.06],
          [0.21, 0.36],
          [0.08, 0.62],
          [0, 0.67],
        ]);
        // The depth scale flattens the round ear. The pink copy is smaller and set forwards: it
        // reaches z 0.19 while the ear ends at 0.155, so it shows in front, and its back stays
        // hidden inside. The bases start within the hair band's radius, which leaves no gap, and
        // the turn leans both ears outwards.
        return [
          [ear, 'main', [0.56 * m, 0.78, 0], [1, 1, 0.5], [0, 0, -0.34 * m]],
          [ear, 'pink', [0.575 * m, 0.83, 0.1], [0.66, 0.76, 0.3], [0, 0, -0.34 * m]],
        ];
      }),
    ],
    press: UNDER_HAIR_BAND,
  },
  {
    pieces: [
      ...HAIR_BAND,
      ...mirror(m => [
        ['sphere', 'main', [0.36 * m, 1.58, -0.02], [0.2, 0.64, 0.13], [0, 0, -0.14 * m]],
        ['sphere', 'pink', [0.36 * m, 1.58, 0.07], [0.115, 0.5, 0.08], [0, 0, -0.14 * m]],
      ]),
    ],
    press: UNDER_HAIR_BAND,
  },
  {
    pieces: [
      ...HAIR_BAND,
      ...mirror(m => [
        ['sphere', 'main', [0.72 * m, 0.92, 0], [0.3, 0.3, 0.19]],
        ['sphere', 'pink', [0.72 * m, 0.92, 0.12], [0.19, 0.19, 0.11]],
      ]),
    ],
    press: UNDER_HAIR_BAND,
  },
  { pieces: [[hoop(0.6, 0.06), 'gold', [0, 1.5, 0], [1, 1, 1], [-0.12, 0, 0]]] },
  {
    pieces: mirror(m => [
      [
        cord(
          [
            [0.44 * m, 0.72, 0.16],
            [0.62 * m, 1.05, 0.18],
            [0.66 * m, 1.3, 0.14],
            [0.54 * m, 1.52, 0.12],
          ],
          along => 0.17 * (1 - along) + 0.025,
        ),
        'main',
        [0, 0, 0],
      ],
    ]),
  },
  {
    pieces: [
      ...HAIR_BAND,
      ...mirror(m => [
        [
          cord(
            [
              [0.24 * m, 1.02, 0],
              [0.3 * m, 1.32, 0],
              [0.46 * m, 1.6, 0],
            ],
            0.032,
          ),
          'dark',
          [0, 0, 0],
        ],
        ['sphere', 'main', [0.48 * m, 1.64, 0], [0.14, 0.14, 0.14]],
      ]),
    ],
    press: UNDER_HAIR_BAND,
  },
];
