/*
 * Scatters the small objects of the camp: a woodshed, a signpost, a woodpile, mushrooms, boulders
 * and a few belongings. Each helper places groups on the ground and fills them with parts in local
 * coordinates. Colliders and shadows are separate calls in world coordinates, so moving or turning
 * an object means changing those calls too. Mushroom caps and boulders reuse one geometry each,
 * scaled for every copy.
 */
import { DodecahedronGeometry } from 'three';
import { campfireEarthHeight } from '#rules/rooms/campfire.ts';
import { lathe } from '#scene/lathe.ts';
import { repeatAround } from '../../kit/furnishings/legs.ts';
import { FACING_FRONT, LYING_ACROSS, type Part } from '../../kit/parts.ts';
import { type CampPieces, DARK_WOOD, IRON, LIGHT_WOOD, WOOD } from './pieces.ts';

const { PI } = Math;
/**
 * The x and z of each clump, then its scale.
 */
const MUSHROOMS = [
  [-6.5, -4.6, 1],
  [7.8, 4.2, 0.8],
  [-8.4, 13.2, 1.2],
  [11.5, -5.5, 0.9],
  [-11, -2.5, 1],
  [5.2, 10.4, 0.8],
  [-3.8, -14.6, 1],
] as const;
/**
 * The x and z of each boulder, then its size, which scales the mesh, the collider and the shadow
 * alike.
 */
const BOULDERS = [
  [-9.5, -6.5, 0.8],
  [10.5, 8, 1],
  [-7, 16, 0.7],
  [6.5, -14.5, 0.9],
  [-19.5, -1.5, 1.2],
  [20, -6, 1.1],
  [-4.5, 24, 1.3],
  [19, 13, 0.9],
] as const;

function buildWoodshed({ kit, add, place, shadow, logBench }: CampPieces): void {
  const [x, z] = [-2.4, 20.2];
  // The half turn makes the slatted front, at local z 0.66, face towards negative z in the world.
  const shed = place(x, z, PI);
  // Slat 5 is in the middle, so the eleven slats run from x -1.475 to 1.475. They are 0.22 wide
  // and 0.295 apart, which leaves gaps of 0.075.
  add(shed, [
    ['box', [3.1, 1.8, 1.4], [0, 0.95, -0.08], DARK_WOOD],
    ...Array.from(
      { length: 11 },
      (_, slat): Part => [
        'box',
        [0.22, 1.9, 0.05],
        [(slat - 5) * 0.295, 0.95, 0.66],
        slat % 2 ? WOOD : '#7d5031',
        { corner: 0.015 },
      ],
    ),
    ['box', [3.7, 0.1, 2.1], [0, 2.08, 0], WOOD, { corner: 0.03, turn: [0.16, 0, 0] }],
  ]);
  // The centre is at half the height, so the box starts at y 0. It repeats the turn of the shed.
  kit.collider([3.4, 2, 1.8], [x, 1, z], PI);
  shadow(x, z, 4.2, 2.6);

  for (const [dx, color] of [
    [-2.3, '#2f6a78'],
    [-3, '#a8482f'],
  ] as const) {
    // The drums stand slightly askew: `dx` -2.3 gives a z offset of -0.21, and -3 gives 0.
    const [drumX, drumZ] = [x + dx, z - 0.3 * dx - 0.9];
    add(place(drumX, drumZ), [
      ['cylinder', [0.3, 0.3, 0.86], [0, 0.43, 0], color],
      ...[0.08, 0.3, 0.56, 0.82].map(
        (y): Part => ['ring', [0.3, 0.014], [0, y, 0], IRON, { turn: FACING_FRONT }],
      ),
    ]);
    kit.collider([0.6, 0.9, 0.6], [drumX, 0.45, drumZ]);
    shadow(drumX, drumZ, 1);
  }
  const [crateX, crateZ] = [x + 2.5, z - 0.2];
  // Returns a crate with two dark bands. The bands are 0.02 wider than the box, so they stick out
  // 0.01 on each side instead of coinciding with its faces.
  const crate = (y: number, size: number, turn: number): Part[] => [
    ['box', [size, 0.42, size], [0, y, 0], WOOD, { corner: 0.02, turn: [0, turn, 0] }],
    ...[-0.12, 0.12].map(
      (line): Part => [
        'box',
        [size + 0.02, 0.02, size + 0.02],
        [0, y + line, 0],
        DARK_WOOD,
        { turn: [0, turn, 0] },
      ],
    ),
  ];
  // A crate is 0.42 high, so the lower centre is at 0.21 and the upper one at 0.42 + 0.21 = 0.63.
  add(place(crateX, crateZ), [...crate(0.21, 0.7, 0.1), ...crate(0.63, 0.6, -0.2)]);
  kit.collider([0.8, 0.9, 0.8], [crateX, 0.45, crateZ]);
  shadow(crateX, crateZ, 1.2);
  // The height equals the radius, so this log lies on the ground.
  logBench({ x: x + 0.3, y: 0.16, z: z - 1.5, heading: 0.1, length: 1.2, radius: 0.16 });
}

function standSignpost({ add, place, shadow }: CampPieces): void {
  const [x, z] = [1.6, 15.2];
  // Each board is given by its sideways offset, height and turn. The arrow tip is placed from the
  // same numbers: 1.54 times 0.26 is 0.4, half the length of the board, so the tip stays at its
  // outer end when the board turns.
  add(place(x, z), [
    ['cylinder', [0.05, 0.075, 2.2], [0, 1.1, 0], WOOD],
    ...[
      [0.26, 1.95, 0.25],
      [-0.26, 1.67, -0.15],
      [0.26, 1.39, -0.3],
    ].flatMap(([aside = 0, y = 0, turn = 0]): Part[] => [
      ['box', [0.8, 0.2, 0.05], [aside, y, 0.08], LIGHT_WOOD, { corner: 0.015, turn: [0, turn, 0] }],
      // The tip of the arrow.
      [
        'box',
        [0.14, 0.14, 0.05],
        [2.52 * aside * Math.cos(turn), y, 0.08 - 1.54 * aside * Math.sin(turn)],
        LIGHT_WOOD,
        { corner: 0.015, turn: [0, turn, PI / 4] },
      ],
    ]),
  ]);
  shadow(x, z, 0.7);
}

function stackWood({ kit, add, place, logBench }: CampPieces): void {
  const [x, z, heading] = [4.3, -6.9, 0.55];
  for (const [row, logs] of [4, 3, 2].entries())
    for (let log = 0; log < logs; log++) {
      // Centres the row on the pile. Four logs lie at -0.51, -0.17, 0.17 and 0.51, and the three
      // above at -0.34, 0 and 0.34, which is over the gaps.
      const aside = (log - (logs - 1) / 2) * 0.34;
      // The logs lie at right angles to their row. Rows rise by 0.29, less than the thickness of
      // 0.33, because the upper logs settle into the gaps.
      logBench({
        x: x + aside * Math.cos(heading),
        y: 0.17 + 0.29 * row,
        z: z - aside * Math.sin(heading),
        heading: heading + PI / 2,
        length: 1.2,
        radius: 0.165,
      });
    }
  add(place(x, z, heading), [
    ['cylinder', [0.022, 0.026, 0.8], [0.1, 1.2, 0.3], LIGHT_WOOD, { turn: [0.5, 0, 0.2] }],
    ['box', [0.04, 0.14, 0.22], [0.17, 0.9, 0.16], '#8f95a3', { corner: 0.015, turn: [0.5, 0, 0.2] }],
  ]);
  kit.collider([1.8, 1, 1.4], [x, 0.5, z], heading);
}

/** A guitar lying on its back, about 1.4 metres long. */
const GUITAR: readonly Part[] = [
  ['ellipsoid', [0.23, 0.055, 0.22], [0, 0.06, -0.42], '#c9803f'],
  ['ellipsoid', [0.17, 0.055, 0.17], [0, 0.06, -0.14], '#c9803f'],
  ['cylinder', [0.07, 0.07, 0.012], [0, 0.112, -0.24], '#3a2018'],
  ['box', [0.16, 0.02, 0.04], [0, 0.118, -0.5], '#3a2018', { corner: 0.006 }],
  ['box', [0.055, 0.03, 0.68], [0, 0.11, 0.22], '#5b3a24', { corner: 0.01 }],
  ['box', [0.09, 0.03, 0.18], [0, 0.105, 0.64], '#5b3a24', { corner: 0.012 }],
  ...Array.from(
    { length: 7 },
    (_, fret): Part => ['box', [0.054, 0.006, 0.006], [0, 0.127, 0.04 + 0.075 * fret], '#d9d2c4'],
  ),
  ...Array.from(
    { length: 6 },
    (_, string): Part => ['box', [0.003, 0.003, 1.14], [(string - 2.5) * 0.008, 0.133, 0.06], '#e9e2d2'],
  ),
  ...Array.from(
    { length: 6 },
    (_, peg): Part => [
      'cylinder',
      [0.011, 0.011, 0.05],
      [(peg % 2 ? 1 : -1) * 0.06, 0.105, 0.59 + 0.05 * Math.floor(peg / 2)],
      '#d9d2c4',
      { turn: LYING_ACROSS },
    ],
  ),
];

/**
 * The books are stacked 0.062 apart and turned by 0, about 0.27 and about -0.23 radians. The pages
 * are shifted by 0.012, so they show at the open side and stay hidden behind the spine.
 */
const BOOKS: readonly Part[] = ['#c8503c', '#3f8f86', '#e8b04a'].flatMap((cover, book): Part[] => {
  const turn = { turn: [0, 0.3 * Math.sin(2 * book), 0] } as const;
  return [
    ['box', [0.34, 0.06, 0.25], [0, 0.05 + 0.062 * book, 0], cover, { corner: 0.012, ...turn }],
    ['box', [0.325, 0.042, 0.255], [0.012, 0.05 + 0.062 * book, 0], '#fbf1df', turn],
  ];
});

function growMushrooms({ kit, add, place }: CampPieces): void {
  // The profile of the cap as pairs of radius and height, turned around the axis in 14 segments.
  // The mushrooms share this one geometry.
  const cap = kit.track(
    lathe(
      [
        [0, 0],
        [0.17, 0],
        [0.165, 0.05],
        [0.1, 0.12],
        [0, 0.15],
      ],
      14,
    ),
  );
  for (const [x, z, scale] of MUSHROOMS)
    repeatAround(3, (angle, at) => {
      // Three mushrooms stand 0.26 metres from the middle of the clump. Their index also serves as
      // the heading in radians, so they face different ways.
      const mushroom = place(x + 0.26 * Math.sin(angle), z + 0.26 * Math.cos(angle), at);
      // Within a clump the sizes are 1.2, 0.95 and 0.7 times the clump's scale.
      mushroom.scale.setScalar(scale * (1.2 - 0.25 * at));
      // The cap starts at 0.15 and is 0.12 high at radius 0.1, so dots at 0.262 sit partly in its
      // surface. Steps of 1.6 radians spread the four dots around the cap.
      add(mushroom, [
        ['cylinder', [0.04, 0.055, 0.18], [0, 0.09, 0], '#f3e7d6'],
        ['shape', cap, [0, 0.15, 0], '#d8412f'],
        ...[0, 1, 2, 3].map(
          (dot): Part => [
            'ellipsoid',
            [0.024, 0.014, 0.024],
            [0.1 * Math.sin(1.6 * dot), 0.262, 0.1 * Math.cos(1.6 * dot)],
            '#fff2e2',
          ],
        ),
      ]);
    });
}

function rollBoulders({ kit, shadow }: CampPieces): void {
  const rock = kit.track(new DodecahedronGeometry(1));
  for (const [x, z, size] of BOULDERS) {
    // The centre is lower than the boulder's half height of up to 0.6 times its size, so its base
    // is sunk in the ground.
    const boulder = kit.mesh(rock, kit.material('#59606a'), [x, campfireEarthHeight(x, z) + 0.35 * size, z]);
    boulder.scale.set(size, 0.6 * size, 0.85 * size);
    // The x position doubles as an angle in radians, which gives the boulders different turns. The
    // collider and the shadow must use the same angle.
    boulder.rotation.y = x;
    kit.collider([1.6 * size, size, 1.4 * size], [x, size / 2, z], x);
    shadow(x, z, 2.6 * size, 2.3 * size, x);
  }
}

export function scatterOddments(camp: CampPieces): void {
  const { kit, add, place, shadow } = camp;
  buildWoodshed(camp);
  standSignpost(camp);
  stackWood(camp);
  add(place(-6.4, 1.8, 0.3), [
    ['box', [0.72, 0.42, 0.44], [0, 0.22, 0], '#d85f4a', { corner: 0.06 }],
    ['box', [0.76, 0.1, 0.48], [0, 0.47, 0], '#f4eee6', { corner: 0.04 }],
  ]);
  // The heading of 0.3 appears in the group, the collider and the shadow, and has to be changed in
  // all three.
  kit.collider([0.8, 0.6, 0.5], [-6.4, 0.3, 1.8], 0.3);
  shadow(-6.4, 1.8, 1.1, 0.8, 0.3);
  // The guitar and the books get neither a collider nor a shadow here.
  add(place(1.7, 6.1, 0.9), GUITAR);
  add(place(-2.3, 6.3, 0.4), BOOKS);
  growMushrooms(camp);
  rollBoulders(camp);
}
