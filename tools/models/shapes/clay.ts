import { type Paint, type Piece, piece } from './pieces.ts';
import { type Solid, solid } from './solids.ts';

const { abs, ceil, hypot, max, min } = Math;

/** The corner numbers and the steps of the twelve edges of a cell. */
const CORNERS = [0, 1, 2, 3, 4, 5, 6, 7];
const EDGES = CORNERS.flatMap(a => [1, 2, 4].filter(d => !(a & d)).map(d => [a, a | d] as const));

/** A solid as one smooth mesh; cell is the size of its facets, and triangles whose corners are all hidden are left out. */
export function clay(
  color: Paint,
  f: Solid,
  cell?: number,
  hidden?: (x: number, y: number, z: number) => boolean,
): Piece {
  const [x0 = 0, y0 = 0, z0 = 0, x1 = 0, y1 = 0, z1 = 0] = f.box;
  const h = cell || max(x1 - x0, y1 - y0, z1 - z0) / 30;
  const [ox, oy, oz] = [x0 - 1.5 * h, y0 - 1.5 * h, z0 - 1.5 * h];
  const [nx, ny, nz] = [x1 - x0, y1 - y0, z1 - z0].map(size => ceil(size / h) + 4) as [
    number,
    number,
    number,
  ];
  const values = new Float32Array(nx * ny * nz);
  const at = (i: number, j: number, k: number) => i + nx * (j + ny * k);
  const value = (i: number) => values[i] ?? 0;

  const block = 4; // far from the surface one sample stands for a whole block
  for (let k = 0; k < nz; k += block)
    for (let j = 0; j < ny; j += block)
      for (let i = 0; i < nx; i += block) {
        const middle = f(ox + (i + 1.5) * h, oy + (j + 1.5) * h, oz + (k + 1.5) * h);
        const isFar = abs(middle) > 4.5 * h;
        for (let c = k; c < min(k + block, nz); c++)
          for (let b = j; b < min(j + block, ny); b++)
            for (let a = i; a < min(i + block, nx); a++)
              values[at(a, b, c)] = isFar ? middle : f(ox + a * h, oy + b * h, oz + c * h);
      }

  const position: number[] = [];
  const normal: number[] = [];
  const index: number[] = [];
  const cornerOf = new Int32Array(values.length).fill(-1);
  const e = h * 0.3;
  const slope = (x: number, y: number, z: number) =>
    [
      (f(x + e, y, z) - f(x - e, y, z)) / 2 / e,
      (f(x, y + e, z) - f(x, y - e, z)) / 2 / e,
      (f(x, y, z + e) - f(x, y, z - e)) / 2 / e,
    ] as const;

  // One corner in every cell that the surface passes through, in the middle of its crossings.
  for (let k = 0; k < nz - 1; k++)
    for (let j = 0; j < ny - 1; j++)
      for (let i = 0; i < nx - 1; i++) {
        const c = CORNERS.map(a => value(at(i + (a & 1), j + ((a >> 1) & 1), k + (a >> 2))));
        const inside = c.filter(d => d < 0).length;
        if (!inside || inside === 8) continue;
        let [sx, sy, sz, n] = [0, 0, 0, 0];
        for (const [a, b] of EDGES) {
          const [da = 0, db = 0] = [c[a], c[b]];
          if (da < 0 === db < 0) continue;
          const t = da / (da - db);
          sx += (a & 1) * (1 - t) + (b & 1) * t;
          sy += ((a >> 1) & 1) * (1 - t) + ((b >> 1) & 1) * t;
          sz += (a >> 2) * (1 - t) + (b >> 2) * t;
          n++;
        }
        let [x, y, z] = [ox + (i + sx / n) * h, oy + (j + sy / n) * h, oz + (k + sz / n) * h];
        for (let step = 0; step < 2; step++) {
          const [gx, gy, gz] = slope(x, y, z);
          const m = max(-h / 2, min(h / 2, f(x, y, z) / max(hypot(gx, gy, gz) ** 2, 0.2)));
          [x, y, z] = [x - m * gx, y - m * gy, z - m * gz];
        }
        const [gx, gy, gz] = slope(x, y, z);
        const l = hypot(gx, gy, gz) || 1;
        cornerOf[at(i, j, k)] = position.length / 3;
        position.push(x, y, z);
        normal.push(gx / l, gy / l, gz / l);
      }

  const isHidden = (i: number) =>
    !!hidden?.(position[3 * i] ?? 0, position[3 * i + 1] ?? 0, position[3 * i + 2] ?? 0);
  const face = (a: number, b: number, c: number) => {
    if (!(isHidden(a) && isHidden(b) && isHidden(c))) index.push(a, b, c);
  };
  const steps = [1, nx, nx * ny];
  for (let k = 1; k < nz - 1; k++)
    for (let j = 1; j < ny - 1; j++)
      for (let i = 1; i < nx - 1; i++)
        for (let axis = 0; axis < 3; axis++) {
          const s = at(i, j, k);
          const [along = 0, u = 0, w = 0] = [steps[axis], steps[(axis + 1) % 3], steps[(axis + 2) % 3]];
          const isInside = value(s) < 0;
          if (isInside === value(s + along) < 0) continue;
          const [p = 0, q = 0, r = 0, t = 0] = [s, s - u, s - u - w, s - w].map(cellAt => cornerOf[cellAt]);
          if (isInside) {
            face(p, q, r);
            face(p, r, t);
          } else {
            face(p, r, q);
            face(p, t, r);
          }
        }
  return piece(color, position, normal, index);
}

/** A piece with new edges exactly where a region ends, shared by the triangles on both sides. */
export const scored = (from: Piece, region: Solid): Piece => cut(from, region, { keepsOutside: true });
/** The part of a piece inside a region. */
export const trimmed = (from: Piece, region: Solid): Piece => cut(from, region, {});

type Cut = {
  readonly keepsOutside?: boolean;
  /** How far a corner moves outwards, by how deep it lies inside the region. */
  readonly lift?: (depth: number) => number;
};
function cut(from: Piece, region: Solid, { keepsOutside, lift }: Cut): Piece {
  const P = from.geometry.getAttribute('position');
  const N = from.geometry.getAttribute('normal');
  const faces = from.geometry.getIndex()?.array ?? [];
  const outside = Array.from({ length: P.count }, (_, i) => region(P.getX(i), P.getY(i), P.getZ(i)));
  const position: number[] = [];
  const normal: number[] = [];
  const index: number[] = [];
  const made = new Map<string, number>();
  /** The corner a, or the place between a and b where the region ends. */
  const corner = (a: number, b: number, t: number) => {
    const key = `${a}:${b}`;
    const known = made.get(key);
    if (known !== undefined) return known;
    const mix = (of: typeof P) => [
      of.getX(a) + (of.getX(b) - of.getX(a)) * t,
      of.getY(a) + (of.getY(b) - of.getY(a)) * t,
      of.getZ(a) + (of.getZ(b) - of.getZ(a)) * t,
    ];
    const n = mix(N);
    const up = lift?.(a === b ? -(outside[a] ?? 0) : 0) ?? 0;
    position.push(...mix(P).map((v, i) => v + (n[i] ?? 0) * up));
    normal.push(...n);
    made.set(key, made.size);
    return made.size - 1;
  };
  for (let i = 0; i < faces.length; i += 3) {
    const triangle = [0, 1, 2].map(k => faces[i + k] ?? 0);
    for (const isInside of keepsOutside ? [true, false] : [true]) {
      const polygon = triangle.flatMap((a, k) => {
        const b = triangle[(k + 1) % 3] ?? 0;
        const [ra = 0, rb = 0] = [outside[a], outside[b]];
        const own = ra < 0 === isInside ? [corner(a, a, 0)] : [];
        if (ra < 0 === rb < 0) return own;
        return [...own, a < b ? corner(a, b, ra / (ra - rb)) : corner(b, a, rb / (rb - ra))];
      });
      for (let k = 2; k < polygon.length; k++)
        index.push(polygon[0] ?? 0, polygon[k - 1] ?? 0, polygon[k] ?? 0);
    }
  }
  return { ...piece(from.paint, position, normal, index), bone: from.bone };
}

/** The same piece on the other side of the body. */
export function reflected({ paint: color, geometry, bone }: Piece): Piece {
  const other = (name: string) => {
    const values = geometry.getAttribute(name);
    return Array.from({ length: values.count }, (_, i) => [
      -values.getX(i),
      values.getY(i),
      values.getZ(i),
    ]).flat();
  };
  const index = Array.from(geometry.getIndex()?.array ?? []).reverse();
  return { ...piece(color, other('position'), other('normal'), index), bone };
}

/** A coat of another colour lying on a solid wherever region is: bellies, patches, panels. Its edge runs out into the surface. */
export function coat(color: Paint, f: Solid, region: Solid, thick = 0.003, cell?: number): Piece {
  const box = f.box.map((v, i) => (i < 3 ? max : min)(v, region.box[i] ?? 0));
  const [x0 = 0, y0 = 0, z0 = 0, x1 = 0, y1 = 0, z1 = 0] = box;
  const under = clay(
    color,
    solid(box, (x, y, z) => f(x, y, z)),
    cell || max(x1 - x0, y1 - y0, z1 - z0) / 24,
  );
  const on = cut(under, region, {
    lift: depth => thick * (0.35 + 0.65 * min(1, max(0, depth / thick / 2))),
  });
  return { ...on, lift: thick };
}
