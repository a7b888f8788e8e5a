import {
  BufferGeometry,
  DoubleSide,
  Float32BufferAttribute,
  Mesh,
  MeshBasicMaterial,
  NoColorSpace,
  type Texture,
} from 'three';
import { ADDED_LIGHT } from '#scene/addedLight.ts';
import { withStops } from '#scene/painting.ts';
import type { Triple } from '#scene/pieces.ts';
import type { RoomKit } from '../kit/roomKit.ts';

/** The four corners of a sunbeam, starting with the two at the bright end. */
type Beam = readonly [Triple, Triple, Triple, Triple];

const WINDOW_X = -10.9;
/** The z coordinates of the sunbeams. Each pane between two mullions lets in two beams. */
const PANES = [-10.75, -6.45, -2.15, 2.15, 6.45, 10.75].flatMap(z => [z - 1.02, z + 1.02]);

/** Returns the point where light that enters the window at this height reaches the floor. */
const landing = (z: number, height: number): Triple => [WINDOW_X + height * 1.2, 0.062, z - height * 1.067];

const ON_FLOOR = PANES.map(
  (z): Beam => [landing(z - 0.9, 0.7), landing(z + 0.9, 0.7), landing(z + 0.9, 4.5), landing(z - 0.9, 4.5)],
);
const IN_AIR = PANES.flatMap(z =>
  [-0.7, 0, 0.7].map(
    (side): Beam => [
      [WINDOW_X, 4.4, z + side],
      [WINDOW_X, 1, z + side],
      landing(z + side, 0.9),
      landing(z + side, 4.4),
    ],
  ),
);
const ON_WALL = [-9.5, -7.3].map(
  (x): Beam => [
    [x - 0.9, 1, -12.98],
    [x + 0.9, 0.75, -12.98],
    [x + 0.9, 3.3, -12.98],
    [x - 0.9, 3.8, -12.98],
  ],
);

function paintFade(kit: RoomKit): Texture {
  const fade = kit.canvasTexture(
    128,
    context => {
      context.fillStyle = '#000000';
      context.fillRect(0, 0, 128, 256);
      context.filter = 'blur(6px)';
      context.fillStyle = withStops(context.createLinearGradient(0, 0, 0, 256), [
        [0, '#ffffff'],
        [0.5, '#9a9a9a'],
        [1, '#000000'],
      ]);
      context.fillRect(16, 14, 96, 242);
    },
    256,
  );
  fade.colorSpace = NoColorSpace;
  return fade;
}

/** Adds the afternoon sun that shines through the window: on the floor, on the wall, and faintly in the air. */
export function addSunlight(kit: RoomKit): Mesh[] {
  const alphaMap = paintFade(kit);
  return (
    [
      [ON_FLOOR, '#ffcf8f', 0.73],
      [IN_AIR, '#ffd9a4', 0.16],
      [ON_WALL, '#ffc98a', 0.66],
    ] as const
  ).map(([beams, color, strength]) => {
    const shape = kit.track(new BufferGeometry());
    shape.setAttribute('position', new Float32BufferAttribute(beams.flat(2), 3));
    shape.setAttribute(
      'uv',
      new Float32BufferAttribute(
        beams.flatMap(() => [0, 1, 1, 1, 1, 0, 0, 0]),
        2,
      ),
    );
    shape.setIndex(beams.flatMap((_, at) => [0, 1, 2, 0, 2, 3].map(corner => at * 4 + corner)));
    const light = kit.track(
      new MeshBasicMaterial({
        alphaMap,
        color,
        opacity: strength,
        side: DoubleSide,
        forceSinglePass: true,
        ...ADDED_LIGHT,
        fog: false,
        toneMapped: false,
      }),
    );
    const mesh = new Mesh(shape, light);
    mesh.renderOrder = 4;
    mesh.raycast = () => undefined;
    return mesh;
  });
}
