/*
 * Builds the lounge's plain shell: three walls, the floor with the lawn around it, the rug, and
 * the ceiling with two lamps. The fourth side, at x = -11, is left to the window wall in walls.ts.
 * Walls and floor return their materials and the ceiling returns its group, so that the caller can
 * go on working with them. Surfaces that lie on each other are kept slightly apart in height,
 * because they would flicker at equal heights.
 */
import { CircleGeometry, type Group, type MeshStandardMaterial, PlaneGeometry, RepeatWrapping } from 'three';
import { lathe } from '#scene/lathe.ts';
import { type Context, strokeLine } from '#scene/painting.ts';
import { SIDES } from '#scene/pieces.ts';
import type { RoomKit } from '../kit/roomKit.ts';
import { addSheet, FACING_DOWN, FACING_UP } from '../kit/sheets.ts';

const { PI } = Math;

export function buildWalls(kit: RoomKit): MeshStandardMaterial {
  const plaster = kit.surface({ color: '#e5dbca', roughness: 0.96 });
  // A sheet without a turn faces +z, so these turns point the front of each wall into the room.
  for (const [width, x, z, turn] of [
    [22, 0, -13, 0],
    [22, 0, 13, PI],
    [26, 11, 0, -PI / 2],
  ] as const)
    addSheet(kit, { size: [width, 5], material: plaster, at: [x, 2.5, z], turn: [0, turn, 0] });
  return plaster;
}

export function layFloor(kit: RoomKit): MeshStandardMaterial {
  const boards = kit.surface({ color: '#c4ae91', roughness: 0.78 }, 0);
  addSheet(kit, { size: [22, 26], material: boards, at: [0, 0, 0], turn: FACING_UP });
  // The top of this slab is at -0.16 + 0.125 = -0.035, just below the boards. It reaches 0.2
  // beyond them on each side.
  kit.box([22.4, 0.25, 26.4], [0, -0.16, 0], '#53483b').castShadow = false;
  const grass = kit.surface({ color: '#5e735a' });
  const lawn = kit.mesh(kit.track(new PlaneGeometry(1200, 1200)), grass, [0, -0.3, 0]);
  lawn.name = 'lounge-ground';
  lawn.castShadow = false;
  // A plane stands upright at first. This turn lays it flat with its front up.
  lawn.rotation.x = -PI / 2;
  return boards;
}

/** Paints the texture of the rug: dense wool with a diamond pattern. */
function paintWool(context: Context): void {
  const { width } = context.canvas;
  const middle = width / 2;
  context.fillStyle = '#b7ad94';
  context.fillRect(0, 0, width, width);
  for (let thread = 0; thread < width; thread += 2) {
    context.fillStyle = thread % 4 ? '#b9b099' : '#a9a189';
    context.fillRect(0, thread, width, 1);
    context.fillStyle = '#c9bea31c';
    context.fillRect(thread, 0, 1, width);
  }
  context.strokeStyle = 'rgba(255,250,240,.42)';
  context.lineWidth = 4;
  context.lineCap = 'round';
  context.setLineDash([3, 7]);
  // Four double lines join the middles of the edges. They meet the lines of the neighbouring tiles
  // there, so the repeated texture shows an unbroken lattice.
  for (const [x, y, toX, toY] of [
    [0, middle, middle, 0],
    [middle, 0, width, middle],
    [width, middle, middle, width],
    [middle, width, 0, middle],
  ] as const)
    for (const offset of [-5, 5])
      strokeLine(context, [
        [x, y + offset],
        [toX, toY + offset],
      ]);
}

export function layRug(kit: RoomKit): void {
  const map = kit.canvasTexture(256, paintWool);
  // Without this wrapping, the edge pixels would be stretched instead of the pattern repeating.
  // Ten repeats over 13 metres make tiles of 1.3 metres.
  map.wrapS = map.wrapT = RepeatWrapping;
  map.repeat.set(10, 10);
  map.anisotropy = 8;
  const wool = kit.surface(
    // Makes the wool glow slightly, as if it reflected the afternoon sun.
    { color: '#eee3cc', roughness: 1, map, emissive: '#f4e9e2', emissiveMap: map, emissiveIntensity: 0.3 },
    1,
  );
  // The rug's body ends at 0.021 + 0.0175 = 0.0385, so the wool lies 0.001 above it. Props stand
  // at 0.04 by default, just above the wool.
  addSheet(kit, { size: [13, 13], material: wool, at: [0, 0.0395, 0], turn: FACING_UP });
  kit.box([13, 0.035, 13], [0, 0.021, 0], '#d8ccb4', 0.015).castShadow = false;
}

/** Adds the ceiling and its lamps, which are hidden in the view from above. */
export function hangCeiling(kit: RoomKit): Group {
  const ceiling = kit.group(0, 0, 0);
  const paint = kit.surface({ color: '#e9dfcf', emissive: '#c9a684', emissiveIntensity: 0.34 });
  // The ceiling casts no shadow, because the windows alone wouldn't let in enough sunlight.
  addSheet(kit, { size: [26, 26], material: paint, at: [0, 5, 0], turn: FACING_DOWN, parent: ceiling });
  // The profile runs down the outside to the rim and back up the inside, which gives the shade a
  // visible thickness.
  const shade = kit.track(
    lathe([
      [0.1, 0.3],
      [0.62, 0.26],
      [0.88, 0],
      [0.84, 0],
      [0.6, 0.22],
      [0, 0.25],
    ]),
  );
  const disc = kit.track(new CircleGeometry(0.79, 32));
  for (const side of SIDES) {
    kit.mesh(shade, kit.material('#4f5b50'), [side * 2.1, 3.85, -0.4], ceiling).castShadow = false;
    // The disc closes the shade just below its rim at 3.85. Its radius of 0.79 fits inside the
    // inner rim of 0.84.
    const light = kit.mesh(disc, kit.material('#ffe2a9', false, true), [side * 2.1, 3.845, -0.4], ceiling);
    light.rotation.x = PI / 2;
    light.castShadow = false;
    // The rod spans 4.125 to 4.975, from inside the shade's top at 4.15 to just below the ceiling.
    kit.box([0.025, 0.85, 0.025], [side * 2.1, 4.55, -0.4], '#514b40', 0, ceiling).castShadow = false;
  }
  return ceiling;
}
