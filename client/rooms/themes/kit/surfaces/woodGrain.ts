import { type Mesh, Vector3 } from 'three';
import { seededLcg } from '../seededLcg.ts';

/** The texture of the grain repeats after this many metres. */
const TILE = 1.1;
const AXES = ['x', 'y', 'z'] as const;

/** Paints the grain of wood. The texture is nearly white, because the material adds the colour of the wood. */
export function paintGrain(paint: CanvasRenderingContext2D): void {
  const size = 256;
  const random = seededLcg(11);
  paint.fillStyle = '#f6f6f6';
  paint.fillRect(0, 0, size, size);
  paint.lineWidth = 1.5;
  for (let line = 0; line < 70; line++) {
    const [x, sway] = [random() * size, 2 + random() * 5];
    paint.strokeStyle = `rgba(60,30,20,${0.03 + random() * 0.09})`;
    // Draws each line again on the opposite side, so that the texture repeats without seams.
    for (const side of [0, x < size / 2 ? size : -size]) {
      paint.beginPath();
      for (let y = -8; y <= size + 8; y += 16)
        paint.lineTo(x + side + Math.sin((y / size) * 2 * Math.PI) * sway, y);
      paint.stroke();
    }
  }
}

/** Returns texture coordinates that make the grain run along the longest side of a mesh. */
export function grainUvs({ geometry, matrixWorld }: Mesh): Float32Array {
  if (!geometry.boundingBox) geometry.computeBoundingBox();
  const scale = new Vector3().setFromMatrixScale(matrixWorld);
  const size = new Vector3();
  geometry.boundingBox?.getSize(size);
  size.multiply(scale);
  const { position, normal } = geometry.attributes;
  const uvs = new Float32Array(2 * (position?.count ?? 0));
  // The start of the texture depends on the position, so that planks look different from each other,
  // but the same in every build.
  const place = new Vector3().setFromMatrixPosition(matrixWorld);
  const start = 3.7 * place.x + 5.3 * place.y + 2.9 * place.z;
  const at = new Vector3();
  const out = new Vector3();
  for (let corner = 0; corner < uvs.length / 2; corner++) {
    if (position) at.fromBufferAttribute(position, corner).multiply(scale);
    if (normal) out.fromBufferAttribute(normal, corner);
    const facing = AXES.reduce((most, axis) => (Math.abs(out[axis]) > Math.abs(out[most]) ? axis : most));
    const [a = 'x', b = 'y'] = AXES.filter(axis => axis !== facing);
    const [across, along] = size[a] > size[b] ? [b, a] : [a, b];
    uvs[2 * corner] = at[across] / TILE;
    uvs[2 * corner + 1] = at[along] / TILE + start;
  }
  return uvs;
}
