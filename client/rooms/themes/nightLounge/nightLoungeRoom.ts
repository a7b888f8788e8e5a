/*
 * Assembles the night lounge under one root group: first the shell and rugs, then seats, tables,
 * window, prints and plants, and finally the lamps. Each step adds its parts through one shared
 * kit, which is also what the room is disposed of with. Wood grain and batching come after all
 * furniture, since they work on what has been built by then. The ceiling and the hanging lamps
 * stay separate objects throughout, because the view from above hides them.
 */
import { Group, type Scene } from 'three';
import { strokeCircle } from '#scene/painting.ts';
import { addBoxes, addLights, type BoxRow } from '../kit/boxes.ts';
import type { BuiltRoom } from '../kit/builtRoom.ts';
import { layFlatRing } from '../kit/furnishings/flatRing.ts';
import { addHalos } from '../kit/halos.ts';
import { createRoomKit, type RoomKit } from '../kit/roomKit.ts';
import { addSheet, FACING_DOWN, FACING_UP } from '../kit/sheets.ts';
import { HANGING_HALOS, lightNightLounge, NIGHT_HALOS } from './lamps.ts';
import { placeNightSeats } from './seats.ts';
import { openWindow } from './skyline.ts';
import { placeNightPlant, placeNightTables } from './tables.ts';

const { PI } = Math;
const SEED = 2401;
/** The colours of materials that get a wood grain. */
const WOODS = ['#d4c2b2', '#72482f', '#9b7147', '#6b432b', '#765035', '#98633d', '#71432e', '#ad784a'];
const NIGHT = { dusk: '#1c0c30', air: '#b07bff' };
const HEIGHT = 5.5;

/**
 * Each heading turns a wall's local +z into the room, so parts with a positive z stand out from
 * the wall.
 */
const WALLS = [
  [0, -10, 0],
  [0, 10, PI],
  [-10, 0, PI / 2],
  [10, 0, -PI / 2],
] as const;

/**
 * Drawer fronts are 1.15 wide at steps of 1.35, which leaves 0.2 between them. They stand out 0.03
 * from the front of the console at -9.075.
 */
const CONSOLE: readonly BoxRow[] = [
  [[7, 0.48, 0.65], [0, 0.28, -9.4], '#514358', 0.04],
  ...[-2.7, -1.35, 0, 1.35, 2.7].map((x): BoxRow => [[1.15, 0.28, 0.03], [x, 0.28, -9.06], '#241c2a', 0.015]),
];
/** Strips of light below the TV, and along the platform at the window. */
const STRIPS: readonly BoxRow[] = [
  [[6.7, 0.035, 0.035], [0, 1.05, -9.55], '#c3a4ff'],
  [[0.035, 0.035, 12.8], [7.64, 0.29, 0], '#ffd192'],
];

function buildShell(kit: RoomKit) {
  kit.box([20.4, 0.24, 20.4], [0, -0.16, 0], '#241625');
  const boards = kit.surface({ color: '#b28b68', roughness: 0.8 }, 0);
  addSheet(kit, { size: [20, 20], material: boards, at: [0, 0, 0], turn: FACING_UP });
  const plum = kit.material('#422039');
  plum.emissive.set('#32172d');
  plum.emissiveIntensity = 0.16;
  for (const [x, z, heading] of WALLS) {
    const wall = kit.group(x, z, heading);
    addSheet(kit, { size: [20, HEIGHT], material: plum, at: [0, HEIGHT / 2, 0], parent: wall });
    kit.box([20, 1.15, 0.09], [0, 0.575, 0.06], '#2b172d', 0, wall);
    kit.box([20, 0.13, 0.12], [0, 0.09, 0], '#765035', 0, wall);
    // Colliders take room coordinates and don't follow the wall's group, so the position and
    // heading are passed again.
    kit.collider([20, HEIGHT, 0.2], [x, HEIGHT / 2, z], heading);
  }
  const paint = kit.surface({ color: '#211727' });
  const ceiling = addSheet(kit, { size: [20, 20], material: paint, at: [0, HEIGHT, 0], turn: FACING_DOWN });
  return { boards, ceiling };
}

function layRugs(kit: RoomKit): void {
  for (const [x, z, radius, color, stripe] of [
    [-0.7, 0, 4.5, '#352360', '#4a3384'],
    [-5.6, 5.9, 2.8, '#701e3c', '#8f2f52'],
  ] as const) {
    // The stripes spread this too, but their own `material` comes later in the object and replaces
    // this one.
    const rug = { x, z, material: kit.material(color, true) };
    layFlatRing(kit, { ...rug, y: 0.018, radii: [radius, radius] });
    // Shares of the rug's radius: the large rug of 4.5 gets stripes that end at 4.05 and 2.7. They
    // lie 0.003 above the rug so that the two don't flicker.
    for (const [share, hole] of [
      [0.9, 0.955],
      [0.6, 0.925],
    ] as const)
      layFlatRing(kit, {
        ...rug,
        y: 0.021,
        radii: [radius * share, radius * share],
        hole,
        material: kit.material(stripe, true),
      });
  }
}

function hangPrints(kit: RoomKit): void {
  for (const [z, block] of [
    [-7, '#4b8caa'],
    [-2, '#598e7b'],
  ] as const) {
    kit.box([0.09, 1.2, 0.88], [-9.84, 3, z], '#ad784a', 0.025);
    const map = kit.canvasTexture(128, context => {
      context.fillStyle = '#e7dfca';
      context.fillRect(0, 0, 128, 128);
      context.strokeStyle = '#b67d50';
      context.lineWidth = 5;
      strokeCircle(context, [64, 48], 26);
      context.fillStyle = block;
      context.fillRect(48, 70, 32, 28);
    });
    const print = kit.surface({ map }, 0);
    // The frame's front is at -9.84 + 0.045 = -9.795, so the print hangs 0.015 in front of it and
    // leaves a wooden border visible.
    addSheet(kit, { size: [0.72, 1.02], material: print, at: [-9.78, 3, z], turn: [0, PI / 2, 0] });
  }
}

export function buildNightLoungeRoom(scene: Scene, colliders: Group): BuiltRoom {
  const root = new Group();
  root.name = 'night-lounge';
  scene.add(root);
  const kit = createRoomKit(root, colliders, SEED, NIGHT);
  const { boards, ceiling } = buildShell(kit);
  layRugs(kit);
  placeNightSeats(kit);
  placeNightTables(kit);
  // The platform's front edge is at 8.4 - 0.75 = 7.65. The light strip at 7.64 and the row of
  // halos at 7.5 in lamps.ts follow that edge, so they have to move with it.
  kit.box([1.5, 0.3, 13], [8.4, 0.15, 0], '#6b432b', 0.05);
  kit.collider([1.5, 0.3, 13], [8.4, 0.15, 0]);
  openWindow(kit);
  hangPrints(kit);
  addBoxes(kit, CONSOLE);
  addLights(kit, STRIPS);
  placeNightPlant(kit, 2.8, -9.35, 0.28, 0.55);
  for (const [x, z] of [
    [-8.8, -8.7],
    // This plant is behind the camera when people sit in front of it.
    [-9.35, 9.4],
    [9, 8.4],
  ] as const)
    placeNightPlant(kit, x, z, 1.45);
  const hanging = lightNightLounge(kit, root);
  // Grain is chosen by colour, not by object. Any part that uses the kit's plain material in one
  // of these colours gets it, such as the platform and the legs of the tripod lamps.
  kit.growWood(...WOODS.map(color => kit.material(color)));
  // Picks out the ceiling and the direct children of `hanging`. They must remain objects of their
  // own, or `setOverview` couldn't hide them without the rest of the room.
  kit.batch(mesh => mesh === ceiling || mesh.parent === hanging, 'Night Lounge');

  addHalos(kit, root, NIGHT_HALOS);
  // These halos are children of `hanging`, so they vanish together with their lamps.
  addHalos(kit, hanging, HANGING_HALOS);
  // The room is already in the scene at this point, and `ready` lets the caller wait for the
  // floor.
  return {
    ready: kit.loadFloor(boards, 'laminate_floor_02', [4, 4]),
    setOverview(on) {
      ceiling.visible = hanging.visible = !on;
    },
    dispose: kit.dispose,
  };
}
