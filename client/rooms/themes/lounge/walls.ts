/*
 * Furnishes the sides of the lounge with built-in pieces: the window wall, the TV wall, sideboard,
 * shelves with books, benches and a chest. Most pieces are rows of data with a size, a centre and
 * a colour, computed when the module loads and handed to the kit's box helpers in one go. Curtains
 * and glass need other shapes and get their own functions. Colliders are listed separately at the
 * end, so a piece that moves or grows needs its collider changed by hand.
 */
import { DoubleSide, MeshBasicMaterial, PlaneGeometry } from 'three';
import { SIDES } from '#scene/pieces.ts';
import { addBoxes, addLights, type BoxRow } from '../kit/boxes.ts';
import type { RoomKit } from '../kit/roomKit.ts';

const MULLIONS = [-12.9, -8.6, -4.3, 0, 4.3, 8.6, 12.9];
/**
 * Each pane is centred between two mullions: (-12.9 - 8.6) / 2 = -10.75. The sunbeams in
 * sunlight.ts start from a list with the same numbers, so both must change together.
 */
const PANES = [-10.75, -6.45, -2.15, 2.15, 6.45, 10.75];

const EDGES: readonly BoxRow[] = SIDES.flatMap((side): BoxRow[] => [
  [[0.12, 0.14, 25.8], [side * 10.85, 0.1, 0], '#89745b'],
  [[21.8, 0.14, 0.12], [0, 0.1, side * 12.85], '#89745b'],
  [[0.22, 0.25, 26], [side * 10.8, 4.8, 0], '#7a624b'],
]);

const WINDOW_WALL: readonly BoxRow[] = [
  [[0.22, 0.58, 26], [-11, 0.29, 0], '#e0d5c3'],
  [[0.32, 0.12, 26], [-10.95, 0.63, 0], '#b28b60', 0.03],
  [[0.24, 0.45, 26], [-11, 4.77, 0], '#ded3c0'],
  ...MULLIONS.map((z): BoxRow => [[0.16, 4.25, 0.1], [-10.97, 2.6, z], '#494d47', 0.02]),
  ...SIDES.map((side): BoxRow => [[2.5, 0.5, 1.3], [-9, 0.25, side * 11], '#a99274', 0.09]),
];

const TV_WALL: readonly BoxRow[] = [
  [[9.5, 4.6, 0.18], [0, 2.3, -12.78], '#65503e'],
  ...Array.from({ length: 48 }, (_, slat): BoxRow => {
    // Slats are 0.065 wide and 0.2 apart, so the dark board behind them shows through gaps of
    // 0.135. Every third slat is darker, starting with the first.
    const color = slat % 3 === 0 ? '#806446' : '#9a7956';
    return [[0.065, 4.6, 0.1], [-4.65 + 0.2 * slat, 2.3, -12.62], color];
  }),
  [[8.6, 0.62, 0.85], [0, 0.37, -12], '#b49872', 0.09],
  [[8.8, 0.07, 0.95], [0, 0.72, -12], '#d3b88f', 0.023],
  ...[-2.7, 0, 2.7].map((x): BoxRow => [[0.8, 0.025, 0.04], [x, 0.4, -11.55], '#695541']),
];

const SIDEBOARD: readonly BoxRow[] = [
  [[5.4, 0.75, 0.85], [0, 0.4, 11.6], '#a88a64', 0.09],
  [[5.6, 0.08, 0.95], [0, 0.83, 11.6], '#e0cfb0', 0.026],
];

const SHELF_WALL: readonly BoxRow[] = [
  [[0.75, 0.58, 5.2], [9.5, 0.29, 7.8], '#b79b77', 0.09],
  ...[0.35, 1.15, 1.95, 2.75, 3.55].map((y): BoxRow => [[0.65, 0.09, 3], [10.3, y, -6], '#a48a65', 0.02]),
  ...[-7.55, -4.45].map((z): BoxRow => [[0.7, 3.8, 0.12], [10.3, 1.9, z], '#6c614e', 0.02]),
  ...[-1.7, 3.4].map((z): BoxRow => [[0.12, 2.8, 2.25], [10.82, 2.85, z], '#6b5640']),
];

const SPINES = ['#c8503c', '#e8b04a', '#3f8f86', '#d8a0a8', '#7fb2d8', '#efe0cb', '#768879'];
/** Upright books between the stacks on the lowest four shelves. */
const BOOKS: readonly BoxRow[] = [0.395, 1.195, 1.995, 2.795].flatMap((shelf, row) =>
  [-7.4, -6.58, -5.02].flatMap((from, group) =>
    Array.from({ length: [4, 11, 6][group] ?? 0 }, (_, book): BoxRow => {
      // The remainder varies the heights from 0.36 to 0.5 without randomness, so the shelves look
      // the same each time. Book 3 in row 1 and group 2 gives (21 + 5 + 6) % 6 = 2, a height of
      // 0.416.
      const tall = 0.36 + 0.028 * ((7 * book + 5 * row + 3 * group) % 6);
      const color = SPINES[(3 * book + 2 * row + group) % SPINES.length] ?? '#efe0cb';
      // `shelf` is the top of a board, and a box is placed by its centre, hence half the height.
      // Books are 0.062 thick at steps of 0.07, which leaves a thin gap between them.
      return [[0.4, tall, 0.062], [10.28, shelf + tall / 2, from + 0.07 * book], color, 0.01];
    }),
  ),
);

/** A low chest between the ring of armchairs and the shelves. */
const CHEST: readonly BoxRow[] = [
  [[1.3, 0.46, 3.1], [7.7, 0.27, 1], '#a99274', 0.09],
  [[1.4, 0.07, 3.2], [7.7, 0.53, 1], '#d3b88f', 0.023],
];
const CHEST_CUSHIONS: readonly BoxRow[] = [-0.98, 0, 0.98].map(z => [
  [1.24, 0.2, 0.96],
  [7.7, 0.66, 1 + z],
  z === 0 ? '#c5a17d' : '#9b9e83',
  0.09,
]);
const DAYBED_CUSHIONS: readonly BoxRow[] = [6.4, 7.8, 9.2].map(z => [
  [0.76, 0.16, 1.3],
  [9.5, 0.65, z],
  '#9b9e83',
  0.07,
]);
const BENCH_CUSHIONS: readonly BoxRow[] = SIDES.map(side => [
  [2.42, 0.1, 1.22],
  [-9, 0.52, side * 11],
  '#e7d9bf',
  0.045,
]);

/**
 * The long strips run just below and inside the beams at the top of the side walls.
 */
const LAMPS: readonly BoxRow[] = [
  ...SIDES.map((side): BoxRow => [[0.04, 0.035, 25.6], [side * 10.638, 4.63, 0], '#ffdb99']),
  ...[-1.7, 3.4].map((z): BoxRow => [[0.18, 0.06, 1.2], [10.6, 4.4, z], '#ffdda3']),
];

function hangCurtains(kit: RoomKit): void {
  for (const side of SIDES)
    for (let fold = 0; fold < 9; fold++) {
      // Every other fold is darker and stands 0.07 further into the room, which makes a row of
      // plain cylinders look like pleats.
      const color = fold % 2 ? '#c3b9a2' : '#d2c8b2';
      const place = [-10.65 + 0.07 * (fold % 2), 2.65, side * 12.2 - 0.48 + 0.12 * fold] as const;
      kit.cylinder(0.075, 0.095, 4.25, place, color).material = kit.material(color, true);
    }
}

function glaze(kit: RoomKit): void {
  // The glass doesn't write depth, so it can't hide transparent things behind it that are drawn
  // later. One material and one geometry serve all six panes.
  const glass = kit.track(
    new MeshBasicMaterial({
      color: '#a8cfce',
      opacity: 0.065,
      transparent: true,
      side: DoubleSide,
      forceSinglePass: true,
      depthWrite: false,
    }),
  );
  // Mullions are 4.3 apart and 0.1 thick, so a width of 4.2 fills the gap exactly. The height
  // spans 0.65 to 4.55, which tucks the edges into the sill and the beam above.
  const pane = kit.track(new PlaneGeometry(4.2, 3.9));
  for (const z of PANES) {
    const mesh = kit.mesh(pane, glass, [-11, 2.6, z]);
    mesh.rotation.y = Math.PI / 2;
    mesh.castShadow = mesh.receiveShadow = false;
  }
}

export function furnishWalls(kit: RoomKit): void {
  for (const rows of [EDGES, WINDOW_WALL, TV_WALL, SIDEBOARD, SHELF_WALL, BOOKS, CHEST]) addBoxes(kit, rows);
  // Cushions have their own lists because they pass a last argument that the other furniture
  // doesn't.
  for (const rows of [CHEST_CUSHIONS, DAYBED_CUSHIONS, BENCH_CUSHIONS]) addBoxes(kit, rows, undefined, true);
  addLights(kit, LAMPS);
  hangCurtains(kit);
  glaze(kit);

  // All four sides block the way, including the window wall, whose glass has no collider of its
  // own.
  for (const side of SIDES) {
    kit.collider([22, 5, 0.3], [0, 2.5, side * 13]);
    kit.collider([0.3, 5, 26], [side * 11, 2.5, 0]);
    kit.collider([2.5, 0.6, 1.3], [-9, 0.3, side * 11]);
  }
  // The height of 0.8 covers the chest with its cushions, which end at 0.66 + 0.1 = 0.76.
  kit.collider([1.4, 0.8, 3.2], [7.7, 0.4, 1]);
  kit.collider([8.8, 0.8, 1], [0, 0.4, -12]);
  kit.collider([5.6, 0.9, 1], [0, 0.45, 11.6]);
  kit.collider([0.9, 0.65, 5.2], [9.5, 0.325, 7.8]);
  kit.collider([0.8, 3.9, 3.2], [10.3, 1.95, -6]);
}
