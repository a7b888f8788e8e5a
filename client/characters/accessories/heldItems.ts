/*
 * Describes the things a character can hold as plain data: each item is a list of coloured solids,
 * given as shape, paint, position, and optionally size and rotation. Shapes made with helpers such
 * as `turned`, `slab` and `cord` are functions that build their geometry when called, so loading
 * this list builds none of those meshes. Items that lean as a whole are laid out around their own
 * origin and then placed by `positionPieces`, while the others give their positions directly in
 * hand space. The tablet stands apart from the list, because it is held for an activity and not
 * picked by its place in the array.
 */
import { type AccessoryPieces, mirror, positionPieces, repeat } from './accessoryPieces.ts';
import { blossom, cord, hoop, slab, turned } from './shapes.ts';

const { PI } = Math;

/**
 * An item carries no name, so its place in `HELD_ITEMS_MADE` is all that identifies it, and
 * inserting one in the middle shifts all that follow. `overhead` uses the same units as the
 * pieces. The wide canopy, for example, has its rim at 5.75 and its underside at 6.85 in the
 * middle, and its 6.2 lies between the two.
 */
type HeldItem = {
  /** Modelled in hand sizes, around the right wrist. Items for both hands reach towards +x, as far as the left hand. */
  readonly pieces: AccessoryPieces;
  /** The part of the item at this height must clear the head, so the item is scaled up if necessary. */
  readonly overhead?: number;
};

/** Tilts items towards the face of the person who holds them. In radians. */
const TIPPED = -0.55;

/** In the order of the names in `HELD_ITEMS`. The first is "none". */
export const HELD_ITEMS_MADE: readonly HeldItem[] = [
  { pieces: [] },
  {
    pieces: positionPieces({ at: [1.3, 0.35, 0.75], turn: [TIPPED, 0, 0] }, [
      ...mirror(m => [
        [slab(1.35, 0.1, 1.9, 0.05), 'main', [0.64 * m, 0.1, 0], [1, 1, 1], [0, 0, 0.16 * m]],
        [slab(1.24, 0.16, 1.74, 0.07), 'white', [0.62 * m, 0.2, 0], [1, 1, 1], [0, 0, 0.16 * m]],
      ]),
    ]),
  },
  {
    pieces: [
      [
        turned([
          [0, 0],
          [0.44, 0],
          [0.52, 0.08],
          [0.54, 1],
          [0.5, 1.06],
          [0.45, 1],
          [0.44, 0.82],
        ]),
        'main',
        [0, -0.05, 0.85],
      ],
      ['torus', 'main', [0.58, 0.47, 0.85], [0.29, 0.29, 0.4]],
      ['cyl', 'dark', [0, 0.8, 0.85], [0.46, 0.04, 0.46]],
    ],
  },
  {
    pieces: positionPieces({ at: [0.9, 0.3, 0.75], turn: [TIPPED, 0, 0] }, [
      [slab(1.9, 0.4, 0.95, 0.2), 'main', [0, 0, 0]],
      ...mirror(m => [
        ['sphere', 'main', [0.86 * m, -0.03, -0.3], [0.36, 0.27, 0.62], [0, -0.25 * m, 0]],
        ['cyl', 'dark', [0.36 * m, 0.24, -0.18], [0.17, 0.12, 0.17]],
      ]),
      ...repeat(4, k => {
        // Quarter turns put the four beads in a diamond: k = 0 lies towards +x, 1 towards +z, 2
        // towards -x and 3 towards -z.
        const angle = (PI * k) / 2;
        // The middle of the diamond, x 0.72 and z 0.14, mirrors the cross of two dark slabs at x
        // -0.72, so move both together. For k = 0 this gives [0.86, 0.22, 0.14]. Without `as
        // const` the type would widen to a list of numbers of unknown length, which doesn't fit a
        // position.
        const at = [0.72 + 0.14 * Math.cos(angle), 0.22, 0.14 + 0.14 * Math.sin(angle)] as const;
        // Odd beads are pink and even ones leaf, so the two beads opposite each other share a
        // colour.
        return ['bead', k % 2 ? 'pink' : 'leaf', at, [0.08, 0.06, 0.08]] as const;
      }),
      [slab(0.36, 0.1, 0.12, 0.04), 'dark', [-0.72, 0.2, 0.14]],
      [slab(0.12, 0.1, 0.36, 0.04), 'dark', [-0.72, 0.2, 0.14]],
    ]),
  },
  {
    pieces: positionPieces({ at: [0, 0.75, 0.75], turn: [0.5, 0, 0] }, [
      [slab(0.86, 1.6, 0.16, 0.08), 'main', [0, 0, 0]],
      [slab(0.74, 1.46, 0.06, 0.03), 'dark', [0, 0, -0.07]],
      ['bead', 'dark', [-0.24, 0.58, 0.08], [0.1, 0.1, 0.04]],
    ]),
  },
  {
    pieces: [
      ['sphere', 'main', [0.9, 0.2, 0.65], [0.8, 0.9, 0.62]],
      ['sphere', 'main', [0.9, 1.35, 0.75], [0.72, 0.66, 0.62]],
      ['sphere', 'white', [0.9, 0.2, 1.02], [0.5, 0.6, 0.32]],
      ['sphere', 'white', [0.9, 1.2, 1.27], [0.3, 0.22, 0.18]],
      ['bead', 'dark', [0.9, 1.28, 1.45], [0.09, 0.06, 0.05]],
      ...mirror(m => [
        ['sphere', 'main', [0.9 + 0.55 * m, 1.9, 0.72], [0.27, 0.27, 0.18]],
        ['sphere', 'pink', [0.9 + 0.55 * m, 1.9, 0.83], [0.16, 0.16, 0.1]],
        ['bead', 'dark', [0.9 + 0.27 * m, 1.47, 1.31], [0.08, 0.1, 0.05]],
        ['sphere', 'main', [0.9 + 0.74 * m, 0.5, 0.95], [0.24, 0.42, 0.24], [0.3, 0, 0.6 * m]],
        ['sphere', 'main', [0.9 + 0.45 * m, -0.55, 0.95], [0.28, 0.3, 0.42], [-0.3, 0.25 * m, 0]],
      ]),
    ],
  },
  {
    pieces: [
      ['arc', 'dark', [0, -0.2, 0.5], [0.42, 0.5, 0.42]],
      [
        turned([
          [0, 0],
          [0.5, 0],
          [0.56, 0.06],
          [0.5, 0.14],
          [0.2, 0.4],
          [0.07, 0.5],
          [0, 0.52],
        ]),
        'main',
        [0, -0.42, 0.5],
      ],
      ['cyl', 'gold', [0, -0.93, 0.5], [0.4, 1, 0.4]],
      ...repeat(4, k => {
        // Odd multiples of 45 degrees point the rods at the corners of the square base instead of
        // the middles of its sides. For k = 0 the offset is 0.42 * 0.707, about 0.3 along both x
        // and z, well within the base's half width of 0.5.
        const angle = (PI * (2 * k + 1)) / 4;
        // The height and the vertical size equal those of the gold cylinder, so the rods span
        // exactly the same stretch. Change them together.
        return [
          'cyl',
          'dark',
          [0.42 * Math.cos(angle), -0.93, 0.5 + 0.42 * Math.sin(angle)],
          [0.04, 1, 0.04],
        ] as const;
      }),
      [slab(1, 0.16, 1, 0.08), 'main', [0, -1.45, 0.5]],
    ],
  },
  {
    pieces: [
      ['cyl', 'dark', [0, 3.4, 0.5], [0.07, 8, 0.07]],
      [hoop(0.24, 0.08), 'dark', [0.24, -0.6, 0.5], [1, 1, 1], [PI / 2, 0, 0]],
      [
        turned([
          [0, 6.85],
          [2.4, 6.35],
          [3.7, 5.75],
          [3.8, 5.8],
          [3.55, 6.3],
          [2.7, 6.95],
          [1.5, 7.4],
          [0, 7.55],
        ]),
        'main',
        [0, 0, 0.5],
      ],
      ...repeat(8, k => {
        // Steps of 45 degrees spread eight beads over the full circle. Another number of beads
        // needs another divisor, or they bunch up or leave a gap.
        const angle = (PI * k) / 4;
        // The beads follow the canopy's widest profile point, [3.8, 5.8]: a radius of 3.78 and a
        // height of 5.74 put them right at its rim. The 0.5 in z is the canopy's own offset, so k
        // = 2 ends up at z 4.28. If the profile or the offset changes, these numbers must follow.
        return [
          'bead',
          'white',
          [3.78 * Math.cos(angle), 5.74, 0.5 + 3.78 * Math.sin(angle)],
          [0.11, 0.11, 0.11],
        ] as const;
      }),
      ['sphere', 'dark', [0, 7.6, 0.5], [0.15, 0.25, 0.15]],
    ],
    overhead: 6.2,
  },
  {
    pieces: positionPieces({ at: [1.1, 0.72, 0.15], turn: [0, 0, 0.588] }, [
      [
        turned([
          [0, -0.28],
          [1.12, -0.28],
          [1.2, -0.2],
          [1.2, 0.2],
          [1.12, 0.28],
          [0, 0.28],
        ]),
        'main',
        [-1.75, 0, 0],
        [1, 1, 1],
        [PI / 2, 0, 0],
      ],
      [
        turned([
          [0, -0.26],
          [0.82, -0.26],
          [0.9, -0.18],
          [0.9, 0.18],
          [0.82, 0.26],
          [0, 0.26],
        ]),
        'main',
        [-0.55, 0, 0],
        [1, 1, 1],
        [PI / 2, 0, 0],
      ],
      ['sphere', 'dark', [-0.95, 0, 0.27], [0.38, 0.38, 0.06]],
      [slab(0.16, 0.7, 0.12, 0.05), 'dark', [-2.1, 0, 0.32]],
      [slab(3.6, 0.3, 0.2, 0.08), 'dark', [1.4, 0, 0.2]],
      [slab(0.7, 0.46, 0.2, 0.08), 'main', [3.3, 0, 0.18]],
      ...mirror(m =>
        repeat(2, k => ['bead', 'gold', [3.15 + 0.3 * k, 0.27 * m, 0.18], [0.08, 0.1, 0.08]] as const),
      ),
    ]),
  },
  {
    pieces: [
      [
        cord(
          [
            [0, -0.2, 0.5],
            [-0.5, 1.8, 0.5],
            [-1.3, 3.6, 0.45],
            [-1.9, 5.2, 0.4],
          ],
          0.035,
          6,
        ),
        'white',
        [0, 0, 0],
      ],
      ['sphere', 'main', [-2.25, 6.6, 0.4], [1.25, 1.45, 1.25], [0, 0, 0.2]],
      ['cone', 'main', [-1.93, 5.13, 0.4], [0.2, 0.26, 0.2], [0, 0, 0.2]],
      ['sphere', 'white', [-2, 7.2, 1.43], [0.18, 0.28, 0.08], [-0.4, 0.2, -0.5]],
    ],
    overhead: 6.8,
  },
  {
    pieces: [
      [
        cord(
          [
            [0, -0.5, 0.5],
            [0, 0.9, 0.55],
            [0.04, 2.1, 0.75],
          ],
          0.07,
        ),
        'leaf',
        [0, 0, 0],
      ],
      ['sphere', 'leaf', [0.34, 1, 0.55], [0.38, 0.1, 0.2], [0, 0, 0.6]],
      [blossom(6), 'main', [0.04, 2.3, 0.85], [0.72, 0.72, 0.5], [-0.35, 0, 0]],
      ['sphere', 'gold', [0.04, 2.37, 1.03], [0.25, 0.25, 0.12], [-0.35, 0, 0]],
    ],
  },
];

/** The tablet that people hold while they look something up in a room. */
export const TABLET_PIECES: AccessoryPieces = positionPieces({ at: [1.3, 0.4, 0.75], turn: [0.75, 0, 0] }, [
  [slab(2.8, 1.95, 0.16, 0.08), 'dark', [0, 0, 0]],
  [slab(2.5, 1.68, 0.06, 0.03), 'main', [0, 0, -0.07]],
]);
