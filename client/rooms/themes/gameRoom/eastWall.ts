/*
 * Furnishes the east wall with a snack bar, a fridge, a cupboard and two arcade cabinets. Each
 * piece is modelled facing +z in its own group and then turned to face west, while its collider is
 * given directly in room axes. The halos of the cabinets are only described here and handed back
 * through furnishEastWall, so that the caller can add them together with those of other lights.
 */
import { MeshBasicMaterial, PlaneGeometry } from 'three';
import { type Context, fillRound, fillShape } from '#scene/painting.ts';
import { mirrorList, SIDES } from '#scene/pieces.ts';
import type { Halo } from '../kit/halos.ts';
import { createPartBuilder, type Part } from '../kit/parts.ts';
import type { RoomKit } from '../kit/roomKit.ts';
import { seededLcg } from '../kit/seededLcg.ts';
import { getSeatSpot, placeStool } from './seats.ts';

const { PI } = Math;
const BRASS = '#e9c85a';
/** The rotation of everything at the east wall. It is built facing +z. */
const FACING_WEST = -PI / 2;

/** Builds the snack bar. Its parts are listed from north to south, which is from left to right for people in the room. */
function buildSnackBar(kit: RoomKit): void {
  // After the turn, local +x points to +z in the room and local +z points west, towards the
  // people.
  const bar = kit.group(11.55, -7.35, FACING_WEST);
  // Converts a z of the room into the bar's local x. For example, -8.9 becomes -1.55, near the
  // north end.
  const along = (z: number) => z + 7.35;
  // The 14 scallops are centred around zero by subtracting 6.5, so they run from about -2 to 2
  // under the edge of the counter and overlap each other. In the plant, blossom - 1 gives -1, 0
  // and 1, which fans the stems out to both sides and leaves the middle one upright.
  createPartBuilder(kit)(bar, [
    ['box', [4.2, 0.86, 0.8], [0, 0.43, 0], '#5b2f24', { corner: 0.04 }],
    ...[-1.56, -0.52, 0.52, 1.56].flatMap((door): Part[] => [
      ['box', [0.92, 0.66, 0.03], [door, 0.45, 0.405], '#7a4433', { corner: 0.014 }],
      ['ellipsoid', [0.03, 0.03, 0.03], [door + 0.36, 0.6, 0.43], BRASS],
    ]),
    ['box', [4.3, 0.08, 0.9], [0, 0.9, 0], '#e05a4e', { corner: 0.035 }],
    ...Array.from(
      { length: 14 },
      (_, scallop): Part => [
        'ellipsoid',
        [0.15, 0.09, 0.045],
        [(scallop - 6.5) * 0.307, 0.84, 0.43],
        scallop % 2 ? '#e05a4e' : '#ec7a6c',
      ],
    ),
    ['box', [0.62, 0.36, 0.46], [along(-8.9), 1.12, -0.02], '#f2ece4', { corner: 0.04 }],
    ['box', [0.4, 0.25, 0.02], [along(-8.96), 1.12, 0.215], '#2b2b38', { corner: 0.008 }],
    ['box', [0.03, 0.2, 0.03], [along(-8.68), 1.12, 0.22], '#c9ced4', { corner: 0.01 }],
    ['box', [0.6, 0.03, 0.44], [along(-7.4), 0.95, 0.02], '#c9ced4', { corner: 0.013 }],
    ['box', [0.5, 0.02, 0.34], [along(-7.4), 0.96, 0.02], '#9aa2ad', { corner: 0.008 }],
    ['cylinder', [0.018, 0.018, 0.26], [along(-7.4), 1.07, -0.24], '#c9ced4'],
    ['cylinder', [0.015, 0.015, 0.18], [along(-7.4), 1.2, -0.16], '#c9ced4', { turn: [PI / 2, 0, 0] }],
    ['cylinder', [0.14, 0.11, 0.2], [along(-6), 1.04, 0], '#3fae9e'],
    ...['#8be06a', '#ec7c9f', '#ec7c9f'].flatMap((color, blossom): Part[] => [
      [
        'cylinder',
        [0.01, 0.01, 0.3],
        [along(-6) + 0.07 * (blossom - 1), 1.26, 0],
        '#3f8f4a',
        { turn: [0, 0, -0.3 * (blossom - 1)] },
      ],
      [
        'ellipsoid',
        [0.08, 0.07, 0.08],
        [along(-6) + 0.13 * (blossom - 1), 1.42 + 0.05 * (blossom % 2), 0],
        color,
      ],
    ]),
  ]);
  // Two wall cupboards. Their parts are centred on y = 0 because the group itself is raised to 3.
  for (const z of [-8.5, -6.4])
    createPartBuilder(kit)(kit.group(11.72, z, FACING_WEST, 3), [
      ['box', [1.1, 0.7, 0.5], [0, 0, 0], '#f3a57a', { corner: 0.05 }],
      ...SIDES.map(
        (side): Part => ['box', [0.5, 0.6, 0.03], [side * 0.26, 0, 0.255], '#f8bb95', { corner: 0.014 }],
      ),
    ]);
  // The collider isn't turned with the group, so its sizes are swapped: the length of 4.3 is along
  // z and the depth of 0.9 along x.
  kit.collider([0.9, 1, 4.3], [11.55, 0.5, -7.35]);
  for (const seat of [18, 19, 20]) placeStool(kit, getSeatSpot(seat));
}

function buildFridgeAndCupboard(kit: RoomKit): void {
  const add = createPartBuilder(kit);
  // The angle of each note is twice its x, so the three notes hang at -0.2, 0.28 and 0.04 radians
  // without needing angles of their own.
  add(kit.group(11.5, -4.3, FACING_WEST), [
    ['box', [0.9, 1.85, 0.75], [0, 0.94, 0], '#efe9e2', { corner: 0.16 }],
    ['box', [0.84, 0.015, 0.02], [0, 1.22, 0.37], '#c9bfb4'],
    ['box', [0.05, 0.24, 0.05], [-0.32, 1.42, 0.39], '#c9ced4', { corner: 0.024 }],
    ['box', [0.05, 0.4, 0.05], [-0.32, 0.9, 0.39], '#c9ced4', { corner: 0.024 }],
    // Notes that are stuck to the fridge.
    ...(
      [
        ['#e8524a', -0.1, 1.5],
        ['#3d7bd6', 0.14, 1.42],
        ['#f2c14e', 0.02, 1.05],
      ] as const
    ).map(([color, x, y]): Part => ['box', [0.1, 0.1, 0.015], [x, y, 0.38], color, { turn: [0, 0, 2 * x] }]),
  ]);
  kit.collider([0.8, 1.9, 0.95], [11.5, 0.95, -4.3]);
  // The doors are mirrored, which puts both knobs next to the gap in the middle. The inner loop
  // over SIDES gives each half a front and a back leg.
  add(kit.group(11.5, -3.05, FACING_WEST), [
    ['box', [1.1, 1.95, 0.6], [0, 1.15, 0], '#5bbfb0', { corner: 0.14 }],
    ...mirrorList((side): Part[] => [
      ['box', [0.48, 1.66, 0.04], [side * 0.26, 1.16, 0.3], '#e8707a', { corner: 0.019 }],
      ['ellipsoid', [0.03, 0.03, 0.03], [side * 0.07, 1.2, 0.34], BRASS],
      ...SIDES.map((end): Part => ['cylinder', [0.05, 0.035, 0.2], [side * 0.42, 0.1, end * 0.2], '#7a4430']),
    ]),
  ]);
  kit.collider([0.62, 2.1, 1.12], [11.5, 1.05, -3.05]);
}

/** Paints the screen of an arcade cabinet that nobody is playing on. */
function paintArcadeScreen(paint: Context, color: string, seed: number): void {
  // Has its own generator, so painting takes no numbers from the random sequence of the kit. The
  // same seed gives the same stars.
  const random = seededLcg(seed);
  const { width, height } = paint.canvas;
  paint.fillStyle = '#140f2a';
  paint.fillRect(0, 0, width, height);
  paint.fillStyle = 'rgba(255,255,255,.6)';
  for (let star = 0; star < 40; star++) paint.fillRect(random() * width, random() * height, 2, 2);
  // Three rows of six invaders. Columns start at x = 34 and the last one ends at 220, within the
  // canvas width of 256.
  for (const [row, invader] of [color, '#ffd36b', '#ff7a8a'].entries())
    for (let column = 0; column < 6; column++) {
      paint.fillStyle = invader;
      fillRound(paint, [34 + 33 * column, 30 + 26 * row, 21, 15], 6);
    }
  paint.fillStyle = '#8be06a';
  fillShape(paint, [
    [120, 172],
    [136, 150],
    [152, 172],
  ]);
  // The shot is 4 wide and starts at 134, which centres it on the tip of the ship at x = 136.
  paint.fillStyle = '#ffffff';
  paint.fillRect(134, 118, 4, 20);
}

function placeArcadeCabinet(kit: RoomKit, z: number, body: string, screen: string): Halo[] {
  // The seed comes from the position: z = 0.3 gives 30 and z = 1.35 gives 135, so the two cabinets
  // show different stars. The canvas of 256 by 196 has nearly the proportions of the 0.6 by 0.46
  // plane; changing only one of them would stretch the picture.
  const game = kit.canvasTexture(256, paint => paintArcadeScreen(paint, screen, Math.round(100 * z)), 196);
  // A basic material ignores the lights of the scene, so the screen looks lit by itself.
  const picture = kit.track(new MeshBasicMaterial({ map: game }));
  // The screen has the same tilt as its dark frame and lies 0.035 in front of the frame's centre
  // along the tilted normal, which gives y = 1.436 and z = 0.415. With another tilt, both values
  // have to change, or the plane sinks into the frame.
  createPartBuilder(kit)(kit.group(11.4, z, FACING_WEST), [
    ['box', [0.9, 1.95, 0.8], [0, 0.98, 0], body, { corner: 0.1 }],
    ['box', [0.76, 0.62, 0.06], [0, 1.43, 0.38], '#2b2b38', { corner: 0.028, turn: [-0.18, 0, 0] }],
    ['shape', new PlaneGeometry(0.6, 0.46), [0, 1.436, 0.415], picture, { turn: [-0.18, 0, 0] }],
    ['box', [0.84, 0.2, 0.08], [0, 1.86, 0.4], '#ffe7b0', { corner: 0.03, glow: true }],
    ['box', [0.86, 0.14, 0.42], [0, 0.98, 0.46], body, { corner: 0.05, turn: [0.2, 0, 0] }],
    ['cylinder', [0.014, 0.014, 0.14], [-0.22, 1.12, 0.5], '#2b2b38'],
    ['ellipsoid', [0.045, 0.045, 0.045], [-0.22, 1.2, 0.5], '#e8483f'],
    ...['#f2c14e', '#3d7bd6', '#e8483f'].map(
      (color, button): Part => [
        'cylinder',
        [0.035, 0.035, 0.03],
        [0.04 + 0.12 * button, 1.065 - 0.01 * (button % 2), 0.48 + 0.06 * (button % 2)],
        color,
        { turn: [0.2, 0, 0] },
      ],
    ),
    ['box', [0.5, 0.5, 0.02], [0, 0.48, 0.4], '#ffe0b0', { corner: 0.009 }],
    ['ellipsoid', [0.13, 0.13, 0.02], [0, 0.5, 0.41], screen],
  ]);
  kit.collider([0.9, 2, 0.9], [11.4, 1, z]);
  kit.contactShadow(11.4, z, 1.2, 1.2);
  // Both halos float in front of the cabinet, whose front is at x = 11. The first has the colour
  // of the screen, and the second belongs to the glowing sign on top.
  return [
    { at: [10.8, 1.5, z], size: 2.6, color: screen, strength: 0.3 },
    { at: [10.9, 1.86, z], size: 1.6, color: '#ffcf8a', strength: 0.3 },
  ];
}

export function furnishEastWall(kit: RoomKit): Halo[] {
  buildSnackBar(kit);
  buildFridgeAndCupboard(kit);
  return [
    ...placeArcadeCabinet(kit, 0.3, '#f08a4b', '#7fd6ff'),
    ...placeArcadeCabinet(kit, 1.35, '#4fbfb6', '#ff9ad5'),
  ];
}
