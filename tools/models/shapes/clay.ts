import { type Paint, type Piece, piece } from './pieces.ts';
import type { Solid } from './solids.ts';

const { abs, min, max, hypot, ceil } = Math;

/**
 * Signed distances to a solid, sampled in steps of `h` in a box slightly larger than the solid. A cell has the same
 * index as its first sample.
 */
type Samples = {
  readonly h: number;
  readonly counts: readonly [number, number, number];
  readonly valueAt: (sample: number) => number;
  /** Returns the position after this many steps along x, y and z. */
  readonly positionAt: (i: number, j: number, k: number) => readonly [number, number, number];
};

/** Far from the surface, one sample is used for a whole block with this many steps on each side. */
const BLOCK = 4;

function sampleSolid(f: Solid, h: number): Samples {
  const [x0 = 0, y0 = 0, z0 = 0, x1 = 0, y1 = 0, z1 = 0] = f.box;
  const [ox, oy, oz] = [x0 - 1.5 * h, y0 - 1.5 * h, z0 - 1.5 * h];
  const countIn = (size: number) => ceil(size / h) + 4;
  const [nx, ny, nz] = [countIn(x1 - x0), countIn(y1 - y0), countIn(z1 - z0)];
  const values = new Float32Array(nx * ny * nz);
  for (let k = 0; k < nz; k += BLOCK)
    for (let j = 0; j < ny; j += BLOCK)
      for (let i = 0; i < nx; i += BLOCK) {
        const middle = f(ox + (i + 1.5) * h, oy + (j + 1.5) * h, oz + (k + 1.5) * h);
        const isFar = abs(middle) > 4.5 * h;
        for (let c = k; c < min(k + BLOCK, nz); c++)
          for (let b = j; b < min(j + BLOCK, ny); b++)
            for (let a = i; a < min(i + BLOCK, nx); a++)
              values[a + nx * (b + ny * c)] = isFar ? middle : f(ox + a * h, oy + b * h, oz + c * h);
      }
  return {
    h,
    counts: [nx, ny, nz],
    valueAt: sample => values[sample] ?? 0,
    positionAt: (i, j, k) => [ox + i * h, oy + j * h, oz + k * h],
  };
}

/**
 * The corners of a cell, and the two ends of each of its twelve edges. The bits of a corner's index
 * are steps along x, y and z.
 */
const CORNERS = [0, 1, 2, 3, 4, 5, 6, 7];
const EDGES = CORNERS.flatMap(a => [1, 2, 4].filter(d => !(a & d)).map(d => [a, a | d] as const));
const getSteps = (corner: number) => [corner & 1, (corner >> 1) & 1, corner >> 2] as const;

/** Returns the average of the points where the surface crosses a cell's edges, in steps from its first corner. */
function getMiddleOfCrossings(distances: readonly number[]): readonly [number, number, number] {
  let [x, y, z, crossings] = [0, 0, 0, 0];
  for (const [a, b] of EDGES) {
    const [da = 0, db = 0] = [distances[a], distances[b]];
    if (da < 0 === db < 0) continue;
    const t = da / (da - db);
    const [from, to] = [getSteps(a), getSteps(b)];
    x += from[0] * (1 - t) + to[0] * t;
    y += from[1] * (1 - t) + to[1] * t;
    z += from[2] * (1 - t) + to[2] * t;
    crossings++;
  }
  return [x / crossings, y / crossings, z / crossings];
}

/** Creates one vertex in each cell that the surface passes through, and moves it onto the surface. */
function createVertices(f: Solid, { h, counts: [nx, ny, nz], valueAt, positionAt }: Samples) {
  const position: number[] = [];
  const normal: number[] = [];
  const vertexIn = new Int32Array(nx * ny * nz).fill(-1);
  const e = h * 0.3;
  const getGradient = (x: number, y: number, z: number) =>
    [
      (f(x + e, y, z) - f(x - e, y, z)) / 2 / e,
      (f(x, y + e, z) - f(x, y - e, z)) / 2 / e,
      (f(x, y, z + e) - f(x, y, z - e)) / 2 / e,
    ] as const;

  for (let k = 0; k < nz - 1; k++)
    for (let j = 0; j < ny - 1; j++)
      for (let i = 0; i < nx - 1; i++) {
        const cell = i + nx * (j + ny * k);
        const distances = CORNERS.map(corner => {
          const [a, b, c] = getSteps(corner);
          return valueAt(cell + a + nx * (b + ny * c));
        });
        const inside = distances.filter(d => d < 0).length;
        if (!inside || inside === 8) continue;
        const [a, b, c] = getMiddleOfCrossings(distances);
        let [x, y, z] = positionAt(i + a, j + b, k + c);
        for (let step = 0; step < 2; step++) {
          const [gx, gy, gz] = getGradient(x, y, z);
          const m = max(-h / 2, min(h / 2, f(x, y, z) / max(hypot(gx, gy, gz) ** 2, 0.2)));
          [x, y, z] = [x - m * gx, y - m * gy, z - m * gz];
        }
        const [gx, gy, gz] = getGradient(x, y, z);
        const length = hypot(gx, gy, gz) || 1;
        vertexIn[cell] = position.length / 3;
        position.push(x, y, z);
        normal.push(gx / length, gy / length, gz / length);
      }
  return { position, normal, vertexIn };
}

/**
 * Creates two triangles for each edge between two samples that crosses the surface. They connect the
 * vertices of the four cells around the edge.
 */
function createTriangles({ counts: [nx, ny, nz], valueAt }: Samples, vertexIn: Int32Array): number[][] {
  const triangles: number[][] = [];
  const steps = [1, nx, nx * ny];
  for (let k = 1; k < nz - 1; k++)
    for (let j = 1; j < ny - 1; j++)
      for (let i = 1; i < nx - 1; i++)
        for (let axis = 0; axis < 3; axis++) {
          const sample = i + nx * (j + ny * k);
          const [along = 0, u = 0, w = 0] = [steps[axis], steps[(axis + 1) % 3], steps[(axis + 2) % 3]];
          const isInside = valueAt(sample) < 0;
          if (isInside === valueAt(sample + along) < 0) continue;
          const around = [sample, sample - u, sample - u - w, sample - w];
          const [p = 0, q = 0, r = 0, t = 0] = around.map(cell => vertexIn[cell]);
          if (isInside) triangles.push([p, q, r], [p, r, t]);
          else triangles.push([p, r, q], [p, t, r]);
        }
  return triangles;
}

/**
 * Converts a solid to one smooth mesh, with the surface nets method. `cell` is the size of the facets. Triangles are left
 * out if all their vertices are hidden.
 */
export function clay(
  color: Paint,
  f: Solid,
  cell?: number,
  hidden?: (x: number, y: number, z: number) => boolean,
): Piece {
  const [x0 = 0, y0 = 0, z0 = 0, x1 = 0, y1 = 0, z1 = 0] = f.box;
  const samples = sampleSolid(f, cell || max(x1 - x0, y1 - y0, z1 - z0) / 30);
  const { position, normal, vertexIn } = createVertices(f, samples);
  const isHidden = (vertex: number) =>
    !!hidden?.(position[3 * vertex] ?? 0, position[3 * vertex + 1] ?? 0, position[3 * vertex + 2] ?? 0);
  const triangles = createTriangles(samples, vertexIn).filter(vertices => !vertices.every(isHidden));
  return piece(color, position, normal, triangles.flat());
}
