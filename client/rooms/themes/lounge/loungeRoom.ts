/*
 * Builds the lounge synchronously under one root group, with a single kit supplying the
 * geometries, materials and random numbers. Shell, furniture and pictures come first, then wood
 * grain, then batching, then the lights. Floor textures and props arrive later, and the props
 * trigger a second batch. Late work checks `isDisposed`, which `dispose` sets before it releases
 * the kit.
 */
import { Group, type Scene } from 'three';
import { fillEllipse } from '#scene/painting.ts';
import { SIDES } from '#scene/pieces.ts';
import type { BuiltRoom } from '../kit/builtRoom.ts';
import { addHalos } from '../kit/halos.ts';
import { createRoomKit, type RoomKit } from '../kit/roomKit.ts';
import { addSheet } from '../kit/sheets.ts';
import { plantPark } from './park.ts';
import { placeLoungeProps } from './props.ts';
import { placeLoungeSeats } from './seats.ts';
import { hangServerPictures, type ServerPictures } from './serverPictures.ts';
import { buildWalls, hangCeiling, layFloor, layRug } from './shell.ts';
import { addSunlight } from './sunlight.ts';
import { furnishWalls } from './walls.ts';

/** The colours of materials that get a wood grain. */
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

function hangPaintings(kit: RoomKit): void {
  // The canvas ratio, 512 / 640 = 0.8, nearly matches the 2.05 by 2.6 sheets, so the shapes are
  // hardly stretched.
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
  const canvas = kit.surface({ map, roughness: 1 }, 0);
  for (const z of [-1.7, 3.4])
    addSheet(kit, { size: [2.05, 2.6], material: canvas, at: [10.745, 2.85, z], turn: [0, -PI / 2, 0] });
}

export function buildLoungeRoom(scene: Scene, colliders: Group, server?: ServerPictures): BuiltRoom {
  const root = new Group();
  root.name = 'modern-lounge';
  scene.add(root);
  const kit = createRoomKit(root, colliders, 0, AFTERNOON);
  let isDisposed = false;
  const isClosed = () => isDisposed;

  const boards = layFloor(kit);
  const plaster = buildWalls(kit);
  layRug(kit);
  furnishWalls(kit);
  hangPaintings(kit);
  placeLoungeSeats(kit);
  hangServerPictures(kit, isClosed, server);
  plantPark(kit);
  const ceiling = hangCeiling(kit);
  // The kit caches materials by their exact colour string, so this changes the very instances that
  // earlier calls used. Anything plain, neither rough nor glowing, in one of these colours becomes
  // wood.
  kit.growWood(...WOODS.map(color => kit.material(color)));
  const batch = () => kit.batch(mesh => mesh.parent === ceiling, 'Lounge', true);
  batch();

  const pendants = SIDES.map(side => ({
    at: [side * 2.1, 3.75, -0.4] as const,
    size: 4,
    color: '#ffd09a',
    strength: 0.3,
  }));
  // These z values repeat those in `hangPaintings`, so move both together. Each canvas ends at y =
  // 2.85 + 1.3 = 4.15, just below its halo.
  const pictures = [-1.7, 3.4].map(z => ({
    at: [10.5, 4.2, z] as const,
    size: 2.6,
    color: '#ffcf8a',
    strength: 0.3,
  }));
  addHalos(kit, ceiling, pendants);
  addHalos(kit, root, pictures);
  kit.light([0, 3.7, 0], '#ffd6a0', 18, 19);
  root.add(...addSunlight(kit));

  const loadSurfaces = Promise.all([
    kit.loadFloor(boards, 'laminate_floor_02', [5.5, 6.5]).then(() => {
      // The map is multiplied by the colour, so white shows it untinted. If loading fails, this is
      // skipped and the plain colour stays.
      boards.color.set('#ffffff');
      // Replaces the 0.2 that `loadFloor` has just set.
      boards.normalScale.setScalar(0.35);
    }),
    kit.loadFloor(plaster, 'plastered_wall_02', [4, 1]),
  ]);
  const placeProps = placeLoungeProps(kit, root, isClosed).then(() => {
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
