/*
 * Fills walls that have windows, working along each wall from one side to the other. The materials
 * for cloth, glass and light are made once and shared by every wall that the returned function
 * builds. For each window it papers the gap before it and the strips below and above, then adds
 * the frame, plants, curtains, pane and a patch of light on the floor. The paper after the last
 * window closes the wall.
 */
import { DoubleSide, type Group, type Material, MeshBasicMaterial } from 'three';
import { LYING_ACROSS, type Part } from '#rooms/themes/kit/parts.ts';
import { FACING_UP } from '#rooms/themes/kit/sheets.ts';
import { DEFAULT_PLANT_POT_COLOR } from '#rules/den/room/styles.ts';
import type { WindowInWall } from '#rules/den/room/windows.ts';
import { ADDED_LIGHT } from '#scene/addedLight.ts';
import { type Context, withStops } from '#scene/painting.ts';
import { SIDES } from '#scene/pieces.ts';
import { curtainGeometry, ROD_COLOR } from './curtain.ts';
import { type DenSite, TRIM_COLOR, WALL_HEIGHT } from './site.ts';
import type { Wallpaper } from './wallpaper.ts';

const SILL_HEIGHT = 0.8;
export const PANE_HEIGHT = 1.8;
/**
 * The middle is at 1.7, so the pane spans heights from 0.8 to 2.6.
 */
export const PANE_MIDDLE = SILL_HEIGHT + PANE_HEIGHT / 2;
/** How far the pieces of wallpaper overlap, so that no light shows between them. */
const OVERLAP = 0.003;
const LEAVES = [0, 1, 2, 3];

/** A wall with windows. In its own coordinates, x runs along the wall, and the room is towards smaller z. */
export type WindowWall = {
  readonly frame: Group;
  /** The wall's windows, sorted by x. */
  readonly windows: readonly Pick<WindowInWall, 'x' | 'w'>[];
};

function frameParts(x: number, w: number, half: number): readonly Part[] {
  // Each row holds width, height, position along the wall and height of the middle. The first four
  // surround the opening and overlap its edges, and the last two divide the pane into four.
  const trims = [
    [w + 0.2, 0.12, x, 2.62],
    [w + 0.2, 0.1, x, SILL_HEIGHT],
    [0.12, PANE_HEIGHT, x - w / 2 - 0.02, PANE_MIDDLE],
    [0.12, PANE_HEIGHT, x + w / 2 + 0.02, PANE_MIDDLE],
    [0.05, PANE_HEIGHT, x, PANE_MIDDLE],
    [w, 0.05, x, 1.85],
  ] as const;
  return [
    ...trims.map(
      ([width, height, at, up]): Part => [
        'box',
        [width, height, 0.28],
        [at, up, half + 0.02],
        TRIM_COLOR,
        { corner: 0.01 },
      ],
    ),
    ['box', [w + 0.4, 0.07, 0.38], [x, 0.76, half - 0.16], TRIM_COLOR, { corner: 0.02 }],
    ['cylinder', [0.02, 0.02, w + 1.2], [x, 2.82, half - 0.14], ROD_COLOR, { turn: LYING_ACROSS }],
    ...SIDES.map(
      (side): Part => [
        'box',
        [0.06, 0.05, 0.12],
        [x + side * (w / 2 + 0.3), 1.15, half - 0.12],
        ROD_COLOR,
        { corner: 0.012 },
      ],
    ),
  ];
}

/**
 * The leaves climb by 0.02 each and turn by 1.7 radians, so the four spread around the stem
 * without lining up.
 */
const sillPlant = (x: number, z: number, potColor: string): readonly Part[] => [
  ['cylinder', [0.07, 0.055, 0.12], [x, 0.85, z], potColor],
  ['cylinder', [0.012, 0.009, 0.16], [x, 0.95, z], '#3f6b3f'],
  ...LEAVES.map((leaf): Part => {
    const at = [
      x + 0.04 * Math.cos(1.7 * leaf),
      0.96 + 0.02 * leaf,
      z + 0.03 * Math.sin(1.7 * leaf),
    ] as const;
    return ['ellipsoid', [0.06, 0.04, 0.06], at, leaf % 2 ? '#4f7d4a' : '#6b9a5a'];
  }),
];

/** Paints light that is brightest near the window and fades towards its sides. */
function paintWindowLight(context: Context): void {
  const light = (strength: number) => `rgba(255,236,196,${strength})`;
  context.fillStyle = withStops(context.createLinearGradient(0, 0, 0, 64), [
    [0, light(0)],
    [0.25, light(0.9)],
    [1, light(0)],
  ]);
  context.fillRect(0, 0, 64, 64);
  // From here on, painting only keeps what is already there, in proportion to the new alpha. The
  // second gradient therefore fades the sides, and its colour doesn't matter. It has to come after
  // the first fill, as there would be nothing to keep otherwise.
  context.globalCompositeOperation = 'destination-in';
  context.fillStyle = withStops(context.createLinearGradient(0, 0, 64, 0), [
    [0, light(0)],
    [0.14, light(1)],
    [0.86, light(1)],
    [1, light(0)],
  ]);
  context.fillRect(0, 0, 64, 64);
}

/**
 * Creates a function that builds walls with windows: frames, glass, curtains, plants on the sill,
 * and the light on the floor.
 */
export function createWindowWalls(site: DenSite, wallpaper: Wallpaper, isDaytime: boolean) {
  const { den, half, kit, tools } = site;
  const cloth = kit.surface({ color: '#efe1c6', roughness: 1, side: DoubleSide }, 1);
  // Clearer than other glass, because everything outside is seen through it.
  const glass = kit.track(tools.clearGlassMaterial.clone());
  // Set on the clone, so the toolkit's shared glass keeps its own opacity.
  glass.opacity = 0.1;
  // Both sides are drawn in a single pass, where three.js would otherwise draw a transparent
  // double-sided material twice.
  const light = kit.track(
    new MeshBasicMaterial({
      map: tools.painted('window light', [64, 64], paintWindowLight),
      opacity: isDaytime ? 0.3 : 0.08,
      ...ADDED_LIGHT,
      side: DoubleSide,
      forceSinglePass: true,
    }),
  );
  // Hangs paper between two positions along the wall, over the full height unless a range is
  // given. Half of the overlap goes to each side, and the half turn makes the paper face the room.
  const paperOver = (frame: Group, from: number, to: number, [bottom, top] = [0, WALL_HEIGHT]) =>
    wallpaper.hang({
      size: [to - from + OVERLAP, top - bottom + OVERLAP],
      at: [(from + to) / 2, (bottom + top) / 2, half],
      turn: Math.PI,
      parent: frame,
    });

  function glaze(frame: Group, x: number, w: number): void {
    const sheet = (size: readonly [number, number], at: readonly [number, number, number], paint: Material) =>
      tools.add(frame, [['plane', size, at, paint]])[0];
    sheet([w, PANE_HEIGHT], [x, PANE_MIDDLE, half + 0.1], glass);
    // The patch covers the floor from 0.3 to 2.7 in front of the wall. At 0.02 it lies just above
    // the wall shades, which are at 0.015.
    const patch = sheet([1.1 * w, 2.4], [x, 0.02, half - 1.5], light);
    // The bright end, at the top of the canvas, is near the window.
    patch?.rotation.set(FACING_UP[0], 0, Math.PI);
    if (patch) patch.renderOrder = 2;
  }

  return ({ frame, windows }: WindowWall): void => {
    // `from` is the right edge of what is already covered, so windows must be sorted and must not
    // overlap. With a half size of 6 and one window of width 2 at 0, full-height paper goes from
    // -6 to -1 and from 1 to 6. Without windows, one piece covers the whole wall.
    let from = -half;
    for (const { x, w } of windows) {
      paperOver(frame, from, x - w / 2);
      from = x + w / 2;
      paperOver(frame, x - w / 2, from, [0, SILL_HEIGHT]);
      paperOver(frame, x - w / 2, from, [SILL_HEIGHT + PANE_HEIGHT, WALL_HEIGHT]);
      const potColor = den.windowPlantPotColor ?? DEFAULT_PLANT_POT_COLOR;
      tools.add(frame, [
        ...frameParts(x, w, half),
        ...sillPlant(x - 0.6, half - 0.2, potColor),
        ...sillPlant(x + 0.55, half - 0.2, potColor),
      ]);
      // All windows share this geometry under one name, so its size must not depend on the window.
      const curtain = tools.cachedGeometry('window curtain', () => curtainGeometry(0.55, 2.8));
      for (const side of SIDES)
        kit.mesh(curtain, cloth, [x + side * (w / 2 + 0.32), 1.4, half - 0.16], frame);
      glaze(frame, x, w);
    }
    paperOver(frame, from, half);
  };
}
