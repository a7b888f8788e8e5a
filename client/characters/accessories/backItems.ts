/*
 * Builds the table of things worn on the chest and back, from scarf and bag to wings, cape and
 * tails. `accessoryKit.ts` picks a row by the number in `look.backItem`, so the order of rows
 * decides what a saved appearance wears. A piece names a ready shape or holds a function that
 * builds its own geometry, as `drape` does. Paired parts are written once for a `side` of 1 or -1
 * and repeated through `mirror`. `isTail` is read from this table by `attach`, which then hands
 * the item to `dress.ts` for flattening.
 */
import { LatheGeometry, type Shape, Vector2 } from 'three';
import { type AccessoryPieces, mirror, positionPieces, repeat } from './accessoryPieces.ts';
import { cord, cut, hoop, slab } from './shapes.ts';

/**
 * One unit is the trunk's radius, and heights are also stretched by the frame's `high`. With the
 * classic radius of 0.25 the origin is 0.2775 m below the head bone, so y 0.95 lands 0.2375 m
 * higher, at the collar distance of 0.04 m.
 */
type BackItem = {
  /** Modelled around the chest: the collar is at y 0.95, the hips at y -0.6, the back at z -0.6. */
  readonly pieces: AccessoryPieces;
  /** True for tails, which are flattened while their wearer lies on them. */
  readonly isTail?: true;
};

const { sin, cos, PI } = Math;

/** The feathers of a wing, from the shoulder outwards and down. */
const feathers = (side: 1 | -1): AccessoryPieces =>
  repeat(5, k => {
    // The angles run from 1.1 down to -0.58 radians, so the first feather points steeply up and
    // the last one below the horizontal.
    const angle = 1.1 - 0.42 * k;
    // Half the feather's length, because it scales a sphere of radius 1. The fallback is not
    // reached while there are five feathers.
    const long = [0.6, 0.84, 0.86, 0.72, 0.52][k] ?? 0.5;
    // The centre lies one half-length out from the root, so the inner ends stay together at the
    // shoulder whatever the length. For k = 0 on the right this gives x 0.42 and y 0.98. Each
    // feather sits 0.035 further back than the one before, so they overlap like a fan.
    const at = [
      side * (0.15 + cos(angle) * long),
      0.45 - 0.06 * k + sin(angle) * long,
      -0.76 - 0.035 * k,
    ] as const;
    return ['sphere', 'white', at, [long, 0.27 - 0.02 * k, 0.075], [0, 0, side * angle]];
  });

const batWing = (side: 1 | -1) => (outline: Shape) => {
  outline.moveTo(0, 0.1);
  // Each row is a control point and an end point, and starts where the previous row ended. The
  // third to fifth rows pull the lower edge inwards, which makes the scallops between the wing's
  // fingers.
  const bends = [
    [0.35, 0.75, 0.8, 0.95],
    [1.25, 0.75, 1.75, 0.55],
    [1.35, 0.3, 1.4, -0.2],
    [1.05, 0.1, 0.85, -0.38],
    [0.62, -0.02, 0.32, -0.45],
    [0.2, -0.15, 0, -0.2],
  ] as const;
  for (const [throughX, throughY, x, y] of bends)
    outline.quadraticCurveTo(side * throughX, throughY, side * x, y);
};

/** A cape that hangs from the shoulders in soft folds, wider at the bottom. */
function drape() {
  const rim = [
    [0.5, 0.98],
    [0.74, 0.8],
    [0.92, 0.3],
    [1.12, -0.4],
    [1.24, -1.4],
  ] as const;
  const inside = rim.map(([out, y]) => [out - 0.05, y] as const).reverse();
  // The profile climbs the outside, crosses the collar and descends the inside. `LatheGeometry`
  // faces outwards where a profile runs upwards, so the reversed order would turn the cape inside
  // out.
  const points = [...inside, ...rim].map(([out, y]) => new Vector2(out, y)).reverse();
  // The sweep covers 0.58π to 1.42π. Its middle, π, is straight behind the wearer, so the front
  // stays open evenly on both sides.
  const sheet = new LatheGeometry(points, 40, PI * 0.58, PI * 0.84);
  const positions = sheet.getAttribute('position');
  for (let at = 0; at < positions.count; at += 1) {
    const [x, y, z] = [positions.getX(at), positions.getY(at), positions.getZ(at)];
    // Folds start below y 0.8 and deepen downwards: at the hem, y -1.4, the radius varies by 11
    // percent either way. The angle is measured from the middle of the back, which keeps the folds
    // symmetrical.
    const fold = 1 + 0.05 * Math.max(0, 0.8 - y) * cos(9 * Math.atan2(x, -z));
    positions.setXYZ(at, x * fold, y, z * fold);
  }
  // The lathe's normals belong to the smooth sheet, so they are recalculated once the vertices
  // have moved.
  sheet.computeVertexNormals();
  return sheet;
}

const TAIL = [
  [0, -0.7, -0.15],
  [0, -0.98, -0.85],
  [0.08, -0.7, -1.45],
  [0.16, 0.05, -1.62],
  [0.08, 0.6, -1.42],
] as const;
/**
 * Tail radius for `along` from 0 to 1; outside that range the fractional powers give NaN. It is
 * 0.07 at both ends and peaks at 0.38 near 0.57, past the middle because of the exponent 1.25. The
 * white tip uses the same curve plus 0.02, so it covers the coloured tail.
 */
const bushy = (along: number) => 0.07 + 0.31 * sin(PI * along ** 1.25) ** 0.9;

/** In the order of the names in `ACCESSORIES`. The first is "none". */
export const BACK_ITEMS: readonly BackItem[] = [
  { pieces: [] },
  {
    pieces: [
      [hoop(0.56, 0.15, 1.05), 'main', [0, 0.93, 0.02]],
      [hoop(0.56, 0.14), 'main', [0, 1.02, 0.02], [1, 1, 1], [0.1, 0, 0.03]],
      [slab(0.3, 0.95, 0.12, 0.06), 'main', [0.27, 0.42, 0.68], [1, 1, 1], [-0.12, 0.15, 0.08]],
      [slab(0.28, 0.62, 0.12, 0.06), 'main', [0.12, 0.58, 0.72], [1, 1, 1], [-0.08, 0.05, -0.12]],
      ['sphere', 'main', [0.2, 0.86, 0.66], [0.17, 0.16, 0.13]],
    ],
  },
  {
    pieces: positionPieces({ at: [0, 0.74, 0.68], turn: [-0.2, 0, 0] }, [
      ...mirror(m => [
        ['sphere', 'main', [0.17 * m, 0.04, 0], [0.17, 0.11, 0.07], [0, 0, 0.35 * m]],
        ['sphere', 'main', [0.17 * m, -0.04, 0], [0.17, 0.11, 0.07], [0, 0, -0.35 * m]],
      ]),
      ['sphere', 'main', [0, 0, 0.03], [0.08, 0.09, 0.08]],
    ]),
  },
  {
    pieces: [
      [slab(1.15, 1.3, 0.52, 0.24), 'main', [0, 0.2, -0.9]],
      [slab(1.19, 0.5, 0.56, 0.2), 'main', [0, 0.66, -0.91]],
      [slab(0.8, 0.5, 0.26, 0.12), 'main', [0, -0.08, -1.18]],
      [slab(0.18, 0.2, 0.1, 0.04), 'gold', [0, 0.42, -1.2]],
      ...mirror(m => [
        [
          cord(
            [
              [0.4 * m, 0.7, -0.62],
              [0.46 * m, 1.01, -0.3],
              [0.46 * m, 1.01, 0.15],
              [0.43 * m, 0.72, 0.5],
              [0.5 * m, 0.36, 0.64],
              // The strap continues around the waist, and back to the bag.
              [0.71 * m, 0.06, 0.46],
              [0.87 * m, -0.08, 0],
              [0.75 * m, -0.15, -0.45],
              [0.45 * m, -0.2, -0.75],
            ],
            0.065,
          ),
          'dark',
          [0, 0, 0],
        ],
      ]),
    ],
  },
  { pieces: mirror(feathers) },
  {
    pieces: mirror(m => [
      [cut(batWing(m), 0.07), 'dark', [0.12 * m, 0.35, -0.7], [1, 1, 1], [0, 0.3 * m, 0]],
    ]),
  },
  {
    pieces: mirror(m => [
      ['sphere', 'main', [0.68 * m, 0.78, -0.78], [0.72, 0.5, 0.06], [0, 0.25 * m, 0.7 * m]],
      ['sphere', 'main', [0.52 * m, -0.05, -0.76], [0.5, 0.36, 0.06], [0, 0.25 * m, -0.75 * m]],
      ['sphere', 'pink', [0.82 * m, 0.92, -0.82], [0.34, 0.22, 0.06], [0, 0.25 * m, 0.7 * m]],
      ['sphere', 'white', [0.6 * m, -0.12, -0.81], [0.2, 0.14, 0.05], [0, 0.25 * m, -0.75 * m]],
    ]),
  },
  {
    pieces: [
      [drape, 'main', [0, 0, 0]],
      [hoop(0.55, 0.08), 'gold', [0, 0.98, 0], [1, 1, 1]],
    ],
  },
  { isTail: true, pieces: [[cord(TAIL, along => 0.12 - 0.03 * along), 'main', [0, 0, 0]]] },
  {
    isTail: true,
    pieces: [
      [cord(TAIL, bushy, 14), 'main', [0, 0, 0]],
      [cord(TAIL, along => (along < 0.7 ? 0.02 : bushy(along) + 0.02), 14), 'white', [0, 0, 0]],
    ],
  },
];
