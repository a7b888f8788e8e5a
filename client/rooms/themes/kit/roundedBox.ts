import { BufferGeometry, Float32BufferAttribute } from 'three';

type Size = readonly [width: number, height: number, depth: number];
/**
 * A line of vertices across the box: its position in the flat part, and how far it is around a rounded edge, from -1 to 1.
 */
type Line = { readonly core: number; readonly lean: number };

type Options = {
  readonly size: Size;
  readonly radius: number;
  /** Number of segments in half of a rounded edge. */
  readonly steps: number;
  /** How far the middle of the front and back bulges, as on a cushion, in metres. */
  readonly puff?: number;
};

/** Size of the cells in flat faces. Their inner vertices allow the faces to bulge, and store the ambient occlusion. */
const CELL = 0.6;
const PUFFED_CELLS = 4;

function linesAcross(length: number, radius: number, steps: number, atLeast: number): Line[] {
  const flat = length / 2 - radius;
  const cells = Math.max(atLeast, Math.ceil((2 * flat) / CELL));
  const leans = Array.from({ length: steps }, (_, step) => Math.tan(((step + 1) / steps) * (Math.PI / 4)));
  return [
    ...leans.toReversed().map(lean => ({ core: -flat, lean: -lean })),
    ...Array.from({ length: cells + 1 }, (_, cell) => ({ core: (cell / cells) * 2 * flat - flat, lean: 0 })),
    ...leans.map(lean => ({ core: flat, lean })),
  ];
}

/**
 * Creates a box of exactly this size with rounded edges. Its faces share their vertices, so it stays smooth when it is
 * bent. Its texture continues around the edges, and repeats every metre.
 */
export function roundedBox({ size, radius, steps, puff = 0 }: Options): BufferGeometry {
  const [width, height] = size;
  const atLeast = puff ? [PUFFED_CELLS, PUFFED_CELLS, 1] : [1, 1, 1];
  const lines = size.map((length, axis) => linesAcross(length, radius, steps, atLeast[axis] ?? 1));
  const positions: number[] = [];
  const normals: number[] = [];
  const uvs: number[] = [];
  const index: number[] = [];
  const known = new Map<string, number>();

  function cornerAt(at: readonly number[]): number {
    const key = at.join();
    const before = known.get(key);
    if (before !== undefined) return before;
    const getLine = (axis: number) => lines[axis]?.[at[axis] ?? 0] ?? { core: 0, lean: 0 };
    const [x, y, z] = [getLine(0), getLine(1), getLine(2)];
    const reach = Math.hypot(x.lean, y.lean, z.lean);
    const px = x.core + (x.lean / reach) * radius;
    const py = y.core + (y.lean / reach) * radius;
    const pz = z.core + (z.lean / reach) * radius;
    // `across` and `along` are 1 at the middle of the front, and 0 at its edges.
    const [u, v] = [(2 * px) / width, (2 * py) / height];
    const [across, along] = [1 - u * u, 1 - v * v];
    positions.push(px, py, pz + Math.sign(pz) * puff * across * along);
    const slope = (4 * puff * Math.abs(z.lean)) / reach;
    const nx = x.lean / reach + (slope * u * along) / width;
    const ny = y.lean / reach + (slope * v * across) / height;
    const nz = z.lean / reach;
    const length = Math.hypot(nx, ny, nz);
    normals.push(nx / length, ny / length, nz / length);
    uvs.push(px + pz, py + pz);
    known.set(key, known.size);
    return known.size - 1;
  }

  for (const axis of [0, 1, 2]) {
    const [a, b] = [(axis + 1) % 3, (axis + 2) % 3];
    const last = (line = axis) => (lines[line]?.length ?? 1) - 1;
    for (const side of [0, last()])
      for (let i = 0; i < last(a); i++)
        for (let j = 0; j < last(b); j++) {
          const corner = (onA: number, onB: number) =>
            cornerAt([0, 1, 2].map(each => (each === axis ? side : each === a ? onA : onB)));
          const [p, q, r, s] = [corner(i, j), corner(i + 1, j), corner(i + 1, j + 1), corner(i, j + 1)];
          index.push(...(side ? [p, q, r, p, r, s] : [p, r, q, p, s, r]));
        }
  }
  const box = new BufferGeometry();
  box.userData.isRoundedBox = true;
  box.setIndex(index);
  box.setAttribute('position', new Float32BufferAttribute(positions, 3));
  box.setAttribute('normal', new Float32BufferAttribute(normals, 3));
  box.setAttribute('uv', new Float32BufferAttribute(uvs, 2));
  return box;
}

export const isRoundedBox = ({ userData }: BufferGeometry): boolean => userData.isRoundedBox === true;
