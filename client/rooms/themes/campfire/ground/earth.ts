import { CircleGeometry, type MeshStandardMaterial, PlaneGeometry, RepeatWrapping } from 'three';
import { CAMPFIRE_HILL, campfireEarthHeight } from '#rules/rooms/campfire.ts';
import { type Context, fillEllipse, strokeLine } from '#scene/painting.ts';
import type { RoomKit } from '../../kit/roomKit.ts';
import { seededLcg } from '../../kit/seededLcg.ts';
import { FACING_UP } from '../../kit/sheets.ts';

const RADIUS = 70;
/** Size of one repetition of the grass texture, in metres. */
const TUFT = 7;

/** Paints grass in light, neutral colours, because the material tints it. */
function paintGrass(paint: Context): void {
  const { width } = paint.canvas;
  const random = seededLcg(5);
  paint.fillStyle = '#e4e4e4';
  paint.fillRect(0, 0, width, width);
  /** If a shape crosses an edge, draws it again on the opposite side, so that the texture repeats without seams. */
  const everywhere = (draw: (x: number, y: number) => void) => {
    const [x, y] = [random() * width, random() * width];
    for (const dx of [-width, 0, width]) for (const dy of [-width, 0, width]) draw(x + dx, y + dy);
  };
  for (let spot = 0; spot < 260; spot++) {
    paint.fillStyle = spot % 2 ? 'rgba(255,255,235,.16)' : 'rgba(70,90,110,.14)';
    const size = 14 + random() * 44;
    everywhere((x, y) => fillEllipse(paint, [x, y], [size, size * 0.6]));
  }
  paint.lineWidth = 2;
  for (let blade = 0; blade < 2600; blade++) {
    paint.strokeStyle = blade % 3 ? 'rgba(50,70,80,.2)' : 'rgba(255,255,240,.5)';
    const [across, along] = [random() * 8 - 4, 4 + random() * 7];
    everywhere((x, y) =>
      strokeLine(paint, [
        [x, y],
        [x + across, y - along],
      ]),
    );
  }
}

/** Creates the meadow and the hill in it. The meadow reaches as far as the trees. */
export function layMeadow(kit: RoomKit): void {
  const map = kit.canvasTexture(512, paintGrass);
  map.wrapS = map.wrapT = RepeatWrapping;
  map.repeat.setScalar((2 * RADIUS) / TUFT);
  map.anisotropy = 8;
  const grass: MeshStandardMaterial = kit.surface({ color: '#2b4a3f', roughness: 1, map }, 0);
  const meadow = kit.mesh(kit.track(new CircleGeometry(RADIUS, 48)), grass, [0, 0, 0]);
  meadow.rotation.set(...FACING_UP);

  const { x: hillX, z: hillZ, foot } = CAMPFIRE_HILL;
  const hill = kit.track(new PlaneGeometry(2 * foot, 2 * foot, 36, 36)).rotateX(-Math.PI / 2);
  const corners = hill.getAttribute('position');
  const uvs = hill.getAttribute('uv');
  for (let corner = 0; corner < corners.count; corner++) {
    const [x, z] = [corners.getX(corner) + hillX, corners.getZ(corner) + hillZ];
    corners.setXYZ(corner, x, campfireEarthHeight(x, z) - 0.02, z);
    // Makes the hill's texture continue that of the meadow.
    uvs.setXY(corner, x / (2 * RADIUS) + 0.5, 0.5 - z / (2 * RADIUS));
  }
  hill.computeVertexNormals();
  const rise = kit.mesh(hill, grass, [0, 0, 0]);
  meadow.castShadow = rise.castShadow = false;
}
