/*
 * Creates the velvet material and hangs pleated curtains made of it. The two functions rely on the
 * same rule: one repeat of the texture is one fold of the cloth.
 */
import { type MeshStandardMaterial, PlaneGeometry, RepeatWrapping } from 'three';
import { withStops } from '#scene/painting.ts';
import type { Triple } from '#scene/pieces.ts';
import type { RoomKit } from '../kit/roomKit.ts';

const FOLD = 0.45;
const FOLD_DEPTH = 0.07;

/** Creates velvet whose texture shows one fold, and repeats. */
export function createVelvet(kit: RoomKit): MeshStandardMaterial {
  const map = kit.canvasTexture(
    128,
    paint => {
      // The gradient ends in the colour it starts with, so that repeats join without a seam.
      paint.fillStyle = withStops(paint.createLinearGradient(0, 0, 128, 0), [
        [0, '#4c060b'],
        [0.3, '#b01a22'],
        [0.55, '#d02a30'],
        [0.8, '#8a0f16'],
        [1, '#4c060b'],
      ]);
      paint.fillRect(0, 0, 128, 8);
    },
    8,
  );
  map.wrapS = RepeatWrapping;
  return kit.surface({ map, color: '#cdbfbf', roughness: 0.9 }, 0.5);
}

type Curtain = {
  readonly at: Triple;
  readonly size: readonly [width: number, height: number];
  readonly heading?: number;
};

export function hangCurtain(kit: RoomKit, velvet: MeshStandardMaterial, curtain: Curtain): void {
  const { at, size, heading = 0 } = curtain;
  const [width, height] = size;
  const folds = width / FOLD;
  const cloth = kit.track(new PlaneGeometry(width, height, Math.ceil(folds * 6), Math.ceil(height / 1.2)));
  const corners = cloth.getAttribute('position');
  const uvs = cloth.getAttribute('uv');
  for (let corner = 0; corner < corners.count; corner++) {
    // Counts folds along the curtain: a width of 0.9 runs from 0 to 2. Whole numbers lie deepest,
    // at -0.07, and halves stand out by 0.07, so the texture's dark edges fall into the valleys.
    const along = uvs.getX(corner) * folds;
    corners.setZ(corner, -FOLD_DEPTH * Math.cos(2 * Math.PI * along));
    uvs.setX(corner, along);
  }
  // Needed after the corners have moved, or the cloth would be lit as if it were flat.
  cloth.computeVertexNormals();
  const mesh = kit.mesh(cloth, velvet, at);
  mesh.rotation.y = heading;
  mesh.castShadow = false;
}
