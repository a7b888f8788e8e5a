import {
  CircleGeometry,
  Group,
  LatheGeometry,
  type MeshStandardMaterial,
  PlaneGeometry,
  PointLight,
  RepeatWrapping,
  type Scene,
  SRGBColorSpace,
  Vector2,
} from 'three';
import { type Context, fillEllipse, strokeLine } from '#scene/painting.ts';
import { SIDES } from '#scene/pieces.ts';
import type { BuiltRoom } from '../kit/builtRoom.ts';
import { addHalos } from '../kit/halos.ts';
import { createRoomKit, type RoomKit } from '../kit/roomKit.ts';
import { addSheet, FACING_DOWN, FACING_UP } from '../kit/sheets.ts';
import { plantPark } from './park.ts';
import { placeLoungeProps } from './props.ts';
import { placeLoungeSeats } from './seats.ts';
import { hangServerPictures } from './serverPictures.ts';
import { letSunIn } from './sunlight.ts';
import { furnishWalls } from './walls.ts';

/** What is made of wood. */
const WOODS = [
  '#b28b60',
  '#7a624b',
  '#a99274',
  '#806446',
  '#9a7956',
  '#b49872',
  '#d3b88f',
  '#a88a64',
  '#e0cfb0',
  '#b79b77',
  '#a48a65',
  '#6c614e',
  '#6b5640',
  '#75664f',
  '#514b3d',
];
const AFTERNOON = { dusk: '#2c1638', air: '#ffd9b0' };
const { PI } = Math;

function raiseWalls(kit: RoomKit): MeshStandardMaterial {
  const plaster = kit.surface({ color: '#e5dbca', roughness: 0.96 });
  for (const [width, x, z, turn] of [
    [22, 0, -13, 0],
    [22, 0, 13, PI],
    [26, 11, 0, -PI / 2],
  ] as const)
    addSheet(kit, { size: [width, 5], material: plaster, at: [x, 2.5, z], turn: [0, turn, 0] });
  return plaster;
}

function layFloor(kit: RoomKit): MeshStandardMaterial {
  const boards = kit.surface({ color: '#c4ae91', roughness: 0.78 }, 0);
  addSheet(kit, { size: [22, 26], material: boards, at: [0, 0, 0], turn: FACING_UP });
  kit.box([22.4, 0.25, 26.4], [0, -0.16, 0], '#53483b').castShadow = false;
  const grass = kit.surface({ color: '#5e735a' });
  const lawn = kit.mesh(kit.track(new PlaneGeometry(1200, 1200)), grass, [0, -0.3, 0]);
  lawn.name = 'lounge-ground';
  lawn.castShadow = false;
  lawn.rotation.x = -PI / 2;
  return boards;
}

/** Tight wool with lozenges stitched into it. */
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

function layRug(kit: RoomKit): void {
  const map = kit.canvasTexture(256, paintWool);
  map.colorSpace = SRGBColorSpace;
  map.wrapS = map.wrapT = RepeatWrapping;
  map.repeat.set(10, 10);
  map.anisotropy = 8;
  const wool = kit.surface(
    // Light wool gives back some of the afternoon.
    { color: '#eee3cc', roughness: 1, map, emissive: '#f4e9e2', emissiveMap: map, emissiveIntensity: 0.3 },
    1,
  );
  addSheet(kit, { size: [13, 13], material: wool, at: [0, 0.0395, 0], turn: FACING_UP });
  kit.box([13, 0.035, 13], [0, 0.021, 0], '#d8ccb4', 0.015).castShadow = false;
}

function hangPaintings(kit: RoomKit): void {
  const map = kit.canvasTexture(
    512,
    context => {
      context.fillStyle = '#e8dfcb';
      context.fillRect(0, 0, 512, 640);
      for (const [color, x, y, rx, ry, turn] of [
        ['#c19368', 328, 213, 106, 106, 0],
        ['#778572', 180, 458, 290, 173, -0.3],
        ['#405b51', 431, 600, 310, 208, 0.15],
      ] as const) {
        context.fillStyle = color;
        fillEllipse(context, [x, y], [rx, ry], turn);
      }
    },
    640,
  );
  map.colorSpace = SRGBColorSpace;
  const canvas = kit.surface({ map, roughness: 1 }, 0);
  for (const z of [-1.7, 3.4])
    addSheet(kit, { size: [2.05, 2.6], material: canvas, at: [10.745, 2.85, z], turn: [0, -PI / 2, 0] });
}

/** What hangs above people, and would hide them from above. */
function hangCeiling(kit: RoomKit): Group {
  const ceiling = kit.group(0, 0, 0);
  const paint = kit.surface({ color: '#e9dfcf', emissive: '#c9a684', emissiveIntensity: 0.34 });
  // The sun shines through it: there is no other way in for so much light.
  addSheet(kit, { size: [26, 26], material: paint, at: [0, 5, 0], turn: FACING_DOWN, parent: ceiling });
  const shade = kit.track(
    new LatheGeometry(
      [
        [0.1, 0.3],
        [0.62, 0.26],
        [0.88, 0],
        [0.84, 0],
        [0.6, 0.22],
        [0, 0.25],
      ].map(([radius, height]) => new Vector2(radius, height)),
      36,
    ),
  );
  const disc = kit.track(new CircleGeometry(0.79, 32));
  for (const side of SIDES) {
    kit.mesh(shade, kit.material('#4f5b50'), [side * 2.1, 3.85, -0.4], ceiling).castShadow = false;
    const light = kit.mesh(disc, kit.material('#ffe2a9', false, true), [side * 2.1, 3.845, -0.4], ceiling);
    light.rotation.x = PI / 2;
    light.castShadow = false;
    kit.box([0.025, 0.85, 0.025], [side * 2.1, 4.55, -0.4], '#514b40', 0, ceiling).castShadow = false;
  }
  return ceiling;
}

/** A daylit room of wood and wool with a park behind its windows, and the server's own pictures on the wall. */
export function buildLoungeRoom(
  scene: Scene,
  colliders: Group,
  iconUrl?: string,
  bannerUrl?: string,
  serverName?: string,
): BuiltRoom {
  const root = new Group();
  root.name = 'modern-lounge';
  scene.add(root);
  const kit = createRoomKit(root, colliders, 0, AFTERNOON);
  let isDisposed = false;
  const isGone = () => isDisposed;

  const boards = layFloor(kit);
  const plaster = raiseWalls(kit);
  layRug(kit);
  furnishWalls(kit);
  hangPaintings(kit);
  placeLoungeSeats(kit);
  hangServerPictures(kit, { iconUrl, bannerUrl, name: serverName }, isGone);
  plantPark(kit);
  const ceiling = hangCeiling(kit);
  kit.growWood(...WOODS.map(color => kit.material(color)));
  const batch = () => kit.batch(mesh => mesh.parent === ceiling, 'Lounge', true);
  batch();

  const pendants = SIDES.map(side => ({
    at: [side * 2.1, 3.75, -0.4] as const,
    size: 4,
    color: '#ffd09a',
    strength: 0.3,
  }));
  const pictures = [-1.7, 3.4].map(z => ({
    at: [10.5, 4.2, z] as const,
    size: 2.6,
    color: '#ffcf8a',
    strength: 0.3,
  }));
  addHalos(kit, ceiling, pendants);
  addHalos(kit, root, pictures);
  const lamp = new PointLight('#ffd6a0', 18, 19, 2);
  lamp.position.set(0, 3.7, 0);
  root.add(lamp, ...letSunIn(kit));

  const loadSurfaces = Promise.all([
    kit.loadFloor(boards, 'laminate_floor_02', [5.5, 6.5]).then(() => {
      boards.color.set('#ffffff');
      boards.normalScale.setScalar(0.35);
    }),
    kit.loadFloor(plaster, 'plastered_wall_02', [4, 1]),
  ]);
  const placeProps = placeLoungeProps(kit, root, isGone).then(() => {
    if (!isDisposed) batch();
  });
  return {
    ready: Promise.all([loadSurfaces, placeProps]).then(() => undefined),
    setOverview(on) {
      ceiling.visible = !on;
    },
    dispose() {
      isDisposed = true;
      kit.dispose();
    },
  };
}
