/*
 * Builds a square hall from a table of boxes, and adds a painted sign, a logo and colliders along
 * the four walls. The chairs, plants and lamps come later through `furnish`, because they need the
 * furniture kit, which loads separately. `dispose` sets a flag that the loading of the logo
 * checks, since the room may close before the picture arrives.
 */
import {
  Group,
  PlaneGeometry,
  type Scene,
  Sprite,
  SpriteMaterial,
  SRGBColorSpace,
  TextureLoader,
} from 'three';
import { ignoreFailure } from '#core/async.ts';
import { getHeadingTo } from '#rules/rooms/floor.ts';
import { LOUNGE_SEAT_RING } from '#rules/rooms/lounge.ts';
import { centerText, fillRound } from '#scene/painting.ts';
import { mirrorList, SIDES } from '#scene/pieces.ts';
import type { LoungeFurnitureKit } from '../../themes/furniture/loungeFurnitureKit.ts';
import { addBoxes, type BoxRow } from '../../themes/kit/boxes.ts';
import { createRoomKit, type RoomKit } from '../../themes/kit/roomKit.ts';

/**
 * The strips of the floor grid, 5 apart, in both directions.
 */
const GRID = [-30, -25, -20, -15, -10, -5, 0, 5, 10, 15, 20, 25, 30];
/**
 * Each row has a size, a centre and a colour. The floor is 0.05 thick with its centre at -0.025,
 * so its top is at height 0. The grid strips reach from 0.003 to 0.009, just above it, so that the
 * surfaces don't flicker.
 */
const BOXES: readonly BoxRow[] = [
  [[72, 0.3, 72], [0, -0.2, 0], '#191f1e'],
  [[71.8, 0.05, 71.8], [0, -0.025, 0], '#697771'],
  ...mirrorList<BoxRow>(side => [
    [[72, 7, 0.3], [0, 3.4, side * 36], '#c6d1cc'],
    [[0.3, 7, 72], [side * 36, 3.4, 0], '#c6d1cc'],
  ]),
  [[2.15, 1.4, 0.09], [4.25, 2, -4.82], '#b9796b'],
  [[1.4, 0.12, 0.03], [4.25, 2.2, -4.76], '#e6bc76'],
  [[1.4, 0.12, 0.03], [4.25, 1.8, -4.76], '#385c50'],
  ...GRID.flatMap<BoxRow>(at => [
    [[0.018, 0.006, 60], [at, 0.006, 0], '#58665f'],
    [[60, 0.006, 0.018], [0, 0.006, at], '#58665f'],
  ]),
];

const CHAIR_COLORS = [
  { carpetBlue: '#b56c5e', metal: '#343b39' },
  { carpetBlue: '#47756a', metal: '#343b39' },
] as const;

function hangSign(kit: RoomKit): void {
  const map = kit.canvasTexture(
    512,
    paint => {
      paint.fillStyle = 'rgba(17, 23, 21, 0.85)';
      fillRound(paint, [0, 0, 512, 128], 22);
      paint.fillStyle = '#ffffff';
      centerText(paint, '600 38px system-ui, sans-serif');
      paint.fillText('QUORVEL', 256, 64, 472);
    },
    128,
  );
  const sign = new Sprite(kit.track(new SpriteMaterial({ map })));
  // Keeps the 4 to 1 shape of the 512 by 128 canvas, so the text isn't stretched.
  sign.scale.set(2, 0.5, 1);
  sign.position.set(0, 6, -35.7);
  kit.group(0, 0, 0).add(sign);
}

async function hangLogo(kit: RoomKit, isClosed: () => boolean): Promise<void> {
  const map = await new TextureLoader().loadAsync('./logo.png');
  // The kit has been disposed by now and doesn't know this texture yet, so it must be freed here.
  if (isClosed()) return map.dispose();
  map.colorSpace = SRGBColorSpace;
  const surface = kit.surface({ map: kit.track(map), transparent: true }, 0);
  kit.mesh(kit.track(new PlaneGeometry(0.72, 0.76)), surface, [0, 4.7, -35.75]).castShadow = false;
}

/** A large hall for rooms with a theme that this version doesn't know. */
export function buildPlainRoom(scene: Scene, colliders: Group) {
  const root = new Group();
  root.name = 'plain-room';
  scene.add(root);
  const kit = createRoomKit(root, colliders, 0);
  let isDisposed = false;
  addBoxes(kit, BOXES);
  kit.batch(() => false, 'Plain room');
  hangSign(kit);
  void ignoreFailure(
    hangLogo(kit, () => isDisposed),
    'a wall without the logo is still a wall',
  );
  for (const side of SIDES) {
    // The inner side of a collider is at 35.6 (35.8 minus half of 0.4), a little in front of the
    // visible wall at 35.85.
    kit.collider([72, 7, 0.4], [0, 3.4, side * 35.8]);
    kit.collider([0.4, 7, 72], [side * 35.8, 3.4, 0]);
  }
  return {
    furnish({ place, mergeStaticMeshes }: Pick<LoungeFurnitureKit, 'place' | 'mergeStaticMeshes'>): void {
      const furniture = new Group();
      const middle = { x: 0, z: 0 };
      // The chairs stand on the same ring that the seating uses, and face the middle. Even seats
      // get the first pair of colours, odd seats the second.
      for (const [seat, [x, z]] of LOUNGE_SEAT_RING.entries())
        furniture.add(
          place('loungeDesignChair', 1.5, x, z, getHeadingTo({ x, z }, middle), CHAIR_COLORS[seat % 2]),
        );
      for (const [type, width, x, z] of [
        ['pottedPlant', 0.7, -5.8, 3.3],
        ['pottedPlant', 0.8, 5.8, 3.2],
        ['lampRoundFloor', 0.5, 5.5, -3.5],
        ['lampRoundFloor', 0.5, -5.6, -3.4],
      ] as const)
        furniture.add(place(type, width, x, z));
      root.add(furniture);
      // Merging comes last, when the group contains all the furniture.
      mergeStaticMeshes(furniture);
    },
    dispose(): void {
      isDisposed = true;
      kit.dispose();
    },
  };
}
