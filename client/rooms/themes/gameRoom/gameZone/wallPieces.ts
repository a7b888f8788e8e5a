/*
 * Furnishes the games wall with posters, two shelves of small objects, and a low cabinet with two
 * soft seats in front of it. Each function takes the same `WallTools` and runs once while the wall
 * is built. Pieces that belong to the wall are placed through `at` and have the wall group as
 * their parent. Colliders, contact shadows and the seats are given in room coordinates, so moving
 * the wall means changing those numbers too.
 */
import { SIDES, type Triple } from '#scene/pieces.ts';
import type { createPartBuilder, Part } from '../../kit/parts.ts';
import type { RoomKit } from '../../kit/roomKit.ts';
import { addSheet } from '../../kit/sheets.ts';
import { TOY_COLORS } from '../furniture.ts';
import { drawGamePoster, GAME_POSTERS, POSTER_SIZE } from './gamePosters.ts';

/** Converts a position on the wall to coordinates: the `z` in the room, the height, and the distance from the wall. */
type OnWall = (z: number, height: number, distance: number) => Triple;
/**
 * `at` returns coordinates inside `wall`, so its results fit only pieces that have this group as
 * their parent.
 */
export type WallTools = {
  readonly kit: RoomKit;
  readonly wall: ReturnType<RoomKit['group']>;
  readonly add: ReturnType<typeof createPartBuilder>;
  readonly at: OnWall;
};

/**
 * The `z` and the height of each poster, four on either side of the board. The position in this
 * list is also the poster's index in the texture, whose 4 by 2 cells have room for these eight and
 * no more.
 */
const PLACES = [
  [-3.95, 3.5],
  [-4.85, 3.5],
  [-3.95, 2.4],
  [-4.85, 2.4],
  [0.75, 3.5],
  [1.65, 3.5],
  [0.75, 2.4],
  [1.65, 2.4],
] as const;
const DARK = '#2a2d36';

/** Hangs the game posters. They share one texture, so that they can be drawn as one mesh. */
export function hangGamePosters({ kit, wall, at }: WallTools): void {
  const { width, height } = POSTER_SIZE;
  const atlas = kit.canvasTexture(
    4 * width,
    paint => {
      for (const index of GAME_POSTERS.keys()) {
        // Without saving and restoring, each translation would add to the one before and move
        // later posters out of their cells.
        paint.save();
        paint.translate((index % 4) * width, Math.floor(index / 4) * height);
        drawGamePoster(paint, index);
        paint.restore();
      }
    },
    2 * height,
  );
  atlas.anisotropy = 8;
  const material = kit.surface(
    { map: atlas, emissiveMap: atlas, emissive: '#ffffff', emissiveIntensity: 0.22, roughness: 0.8 },
    0,
  );
  for (const [index, [z, y]] of PLACES.entries()) {
    kit.box([0.7, 1.01, 0.05], at(z, y, 0.025), '#8a4a24', 0.02, wall);
    // Lies 0.002 in front of the frame, whose front is at 0.05, so that the two surfaces don't
    // flicker.
    const poster = addSheet(kit, { size: [0.62, 0.93], material, at: at(z, y, 0.052), parent: wall });
    const uvs = poster.geometry.getAttribute('uv');
    const [column, row] = [index % 4, Math.floor(index / 4)];
    // Narrows the sheet's texture coordinates to one cell, so each sheet needs a geometry of its
    // own. Index 5 is column 1, row 1: u goes from 0.25 to 0.5, and v from 0 to 0.5. Rows count
    // down from the top of the canvas while v counts up, hence the subtraction from 1.
    for (let corner = 0; corner < uvs.count; corner++)
      uvs.setXY(corner, (column + uvs.getX(corner)) / 4, 1 - (row + 1) / 2 + uvs.getY(corner) / 2);
  }
}

/** Figures of game heroes, next to upright game boxes. */
const HEROES = [
  { color: '#3d7bd6', z: 1.48 },
  { color: '#6b4aa6', z: 1.62 },
  { color: '#4fae8c', z: 1.76 },
] as const;

export function fillGamingShelves({ kit, wall, add, at }: WallTools): void {
  for (const [z, color] of [
    [-4.4, '#ff9ad5'],
    [1.2, '#7fd6ff'],
  ] as const) {
    // One board with two brackets, and a glowing strip along the lower front edge.
    add(wall, [
      ['box', [1.7, 0.05, 0.3], at(z, 1.52, 0.15), '#5a3420', { corner: 0.015 }],
      ...SIDES.map(
        (side): Part => [
          'box',
          [0.04, 0.16, 0.26],
          at(z + 0.7 * side, 1.43, 0.13),
          '#7a4430',
          { corner: 0.01 },
        ],
      ),
      ['box', [1.6, 0.02, 0.02], at(z, 1.49, 0.29), color, { glow: true }],
    ]);
    // Reaches from 1.4 to 1.8 in height, so it covers the board, its brackets and most of the
    // objects on it. The long side of 1.7 runs along the room's z axis.
    kit.collider([0.35, 0.4, 1.7], [-11.8, 1.6, z]);
  }
  // The top of the shelf boards: their centre at 1.52 plus half their thickness of 0.05.
  const y = 1.545;
  // Heights are centres, so an object stands on the shelf if it is raised by half its height: the
  // console is 0.13 high and is at `y + 0.065`. The toy-coloured boxes are 0.075 apart from 0.62
  // on; a sixth would end at 1.025, and a seventh would run into the arcade stick, which begins at
  // 1.06. The heroes' accessories are matched by index, so reordering `HEROES` would give them to
  // other figures.
  add(wall, [
    // A handheld console and a controller.
    ['box', [0.3, 0.13, 0.04], at(-4.9, y + 0.065, 0.15), DARK, { corner: 0.018, turn: [-0.15, 0, 0] }],
    ['box', [0.18, 0.09, 0.005], at(-4.9, y + 0.07, 0.173), '#3b4250', { turn: [-0.15, 0, 0] }],
    ['box', [0.18, 0.01, 0.01], at(-4.9, y + 0.115, 0.166), '#7fd6ff', { glow: true, turn: [-0.15, 0, 0] }],
    ['box', [0.17, 0.05, 0.09], at(-4.55, y + 0.035, 0.16), '#3d7bd6', { corner: 0.024 }],
    ...SIDES.map(
      (side): Part => ['ellipsoid', [0.035, 0.03, 0.06], at(-4.55 + 0.08 * side, y + 0.035, 0.19), '#3d7bd6'],
    ),
    // Headphones on a stand.
    ['cylinder', [0.06, 0.07, 0.015], at(-4.2, y + 0.01, 0.15), DARK],
    ['cylinder', [0.01, 0.01, 0.22], at(-4.2, y + 0.12, 0.15), DARK],
    ['ring', [0.085, 0.014, Math.PI], at(-4.2, y + 0.15, 0.15), '#3b3f47'],
    ...SIDES.map(
      (side): Part => ['ellipsoid', [0.025, 0.045, 0.04], at(-4.2 + 0.085 * side, y + 0.13, 0.15), '#e8524a'],
    ),
    // A trophy.
    ['box', [0.09, 0.04, 0.09], at(-3.87, y + 0.02, 0.15), '#5a3420', { corner: 0.008 }],
    ['cylinder', [0.014, 0.022, 0.06], at(-3.87, y + 0.07, 0.15), '#e9c85a'],
    ['cylinder', [0.055, 0.02, 0.09], at(-3.87, y + 0.14, 0.15), '#e9c85a'],
    ...SIDES.map(
      (side): Part => ['ring', [0.028, 0.006], at(-3.87 + 0.055 * side, y + 0.145, 0.15), '#e9c85a'],
    ),

    ...TOY_COLORS.map(
      (color, box): Part => [
        'box',
        [0.06, 0.13, 0.1],
        at(0.62 + 0.075 * box, y + 0.065, 0.15),
        color,
        { corner: 0.006 },
      ],
    ),
    // An arcade stick.
    ['box', [0.28, 0.06, 0.18], at(1.2, y + 0.03, 0.15), DARK, { corner: 0.015 }],
    ['cylinder', [0.008, 0.008, 0.07], at(1.28, y + 0.09, 0.15), '#c9ced4'],
    ['ellipsoid', [0.026, 0.026, 0.026], at(1.28, y + 0.13, 0.15), '#e8524a'],
    ...['#f2c14e', '#3d7bd6', '#7fbf6a'].map(
      (color, button): Part => [
        'cylinder',
        [0.017, 0.017, 0.012],
        at(1.19 - 0.045 * button, y + 0.063, 0.15 + 0.02 * (button % 2)),
        color,
      ],
    ),
    ...HEROES.flatMap(({ color, z }): Part[] => [
      ['cylinder', [0.025, 0.042, 0.11], at(z, y + 0.055, 0.15), color],
      ['ellipsoid', [0.04, 0.038, 0.038], at(z, y + 0.145, 0.15), '#f4e2c8'],
    ]),
    // The things that the heroes hold or wear: a sword, a wizard's hat and a flat cap.
    ['box', [0.01, 0.13, 0.008], at(HEROES[0].z - 0.045, y + 0.11, 0.18), '#c9ced4', { turn: [0, 0, 0.25] }],
    ['cylinder', [0.002, 0.045, 0.09], at(HEROES[1].z, y + 0.21, 0.15), '#6b4aa6'],
    ['cylinder', [0.04, 0.042, 0.022], at(HEROES[2].z, y + 0.175, 0.15), '#2f7a5c'],
    ['box', [0.05, 0.008, 0.03], at(HEROES[2].z, y + 0.168, 0.19), '#2f7a5c'],
  ]);
}

export function placeMediaCorner({ kit, wall, add, at }: WallTools): void {
  // Centred below the board. The cabinet's front is at 0.46, and the two doors lie directly on it.
  add(wall, [
    ['box', [2.2, 0.5, 0.42], at(-1.6, 0.25, 0.25), '#5a3420', { corner: 0.04 }],
    ...SIDES.map(
      (side): Part => [
        'box',
        [1.02, 0.38, 0.02],
        at(-1.6 + 0.54 * side, 0.25, 0.47),
        '#6e3a2c',
        { corner: 0.01 },
      ],
    ),
    ['box', [0.4, 0.08, 0.28], at(-2.2, 0.54, 0.25), '#f4efe6', { corner: 0.03 }],
    ['box', [0.3, 0.12, 0.24], at(-1, 0.56, 0.25), DARK, { corner: 0.03 }],
    ['box', [0.24, 0.01, 0.01], at(-1, 0.58, 0.372), '#ff9ad5', { glow: true }],
  ]);
  // The cabinet in room coordinates: the wall's x of -11.96 plus the distance of 0.25 is about
  // -11.7.
  kit.collider([0.5, 0.55, 2.2], [-11.7, 0.27, -1.6]);
  // The quarter turn lays the long side of the shadow along the wall.
  kit.contactShadow(-11.7, -1.6, 2.5, 0.8, Math.PI / 2);
  for (const [z, color] of [
    [-2.5, '#5b8fd6'],
    [-0.7, '#f1d98a'],
  ] as const) {
    kit.ellipsoid([-9.7, 0.3, z], [0.55, 0.32, 0.5], color, undefined, true);
    // The higher, smaller part is farther from the wall than the seat, so it forms a backrest and
    // the seat faces the board.
    kit.ellipsoid([-9.45, 0.52, z], [0.3, 0.34, 0.42], color, undefined, true);
    kit.collider([0.9, 0.7, 0.9], [-9.75, 0.35, z]);
    kit.contactShadow(-9.7, z, 1.4, 1.3);
  }
}
