import {
  BufferGeometry,
  Float32BufferAttribute,
  QuadraticBezierCurve3,
  Quaternion,
  SphereGeometry,
  Vector3,
} from 'three';
import { barrel, curve, profile, type Row, ringAt, type Solid, solid } from './solids.ts';

const { abs, min, max, hypot, sin, cos, PI, ceil, round } = Math;

/** A colour of a figure, under the name that the client finds it by. */
export type Paint = {
  readonly name: string;
  readonly color: string;
  readonly roughness: number;
  readonly opacity?: number;
  readonly glows?: boolean;
  /** Darkens a piece without another material: soles and cuffs of clothes whose colour the wearer chooses. */
  readonly shade?: number;
};
export const paint = (name: string, color: string, more: Partial<Paint> = {}): Paint => ({
  name,
  color,
  roughness: 0.8,
  ...more,
});

/** A mesh of one colour that moves with a bone, or with a chain of bones joined by "+". */
export type Piece = {
  readonly paint: Paint;
  readonly geometry: BufferGeometry;
  bone: string;
  /** How far it lies above what it covers. */
  readonly lift?: number;
};
export type Pieces = Piece | readonly Pieces[];

export const all = (pieces: Pieces): Piece[] => ('geometry' in pieces ? [pieces] : pieces.flatMap(all));

/** Says which bone moves the pieces. */
export const tag = (bone: string, ...pieces: readonly Pieces[]): Piece[] =>
  all(pieces).map(piece => Object.assign(piece, { bone }));

/** One for the left side of the body (1) and one for the right (-1). */
export const both = <T>(make: (side: 1 | -1) => T): [T, T] => [make(1), make(-1)];

function piece(color: Paint, position: number[], normal: number[] | null, index: number[]): Piece {
  const geometry = new BufferGeometry()
    .setAttribute('position', new Float32BufferAttribute(position, 3))
    .setIndex(index);
  if (normal) geometry.setAttribute('normal', new Float32BufferAttribute(normal, 3));
  else geometry.computeVertexNormals();
  return { paint: color, geometry, bone: '' };
}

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

/** Rings of corners, one after the other, as a closed strip. */
function weave(index: number[], ring: number, sides: number) {
  for (let s = 0; s < sides; s++) {
    const a = (ring - 1) * sides + s;
    const b = (ring - 1) * sides + ((s + 1) % sides);
    index.push(a, b, a + sides, b, b + sides, a + sides);
  }
}

type CordOptions = {
  readonly sides?: number;
  readonly steps?: number;
  /** Squeezes the tube. */
  readonly flat?: number;
  /** Cuts the last end off square. */
  readonly blunt?: boolean;
  /** Makes the ends a little smaller, so that they hide in the next tube. */
  readonly tuck?: boolean;
};
/** Round ends: how far out, how wide, and the normal there. */
const ROUND = [
  [0.38, 0.92],
  [0.7, 0.71],
  [0.92, 0.39],
  [1, 0.04],
] as const;
const BLUNT = [
  [0.07, 0.96, 0.5, 0.87],
  [0.11, 0.84, 0.96, 0.3],
  [0.11, 0.04, 1, 0],
] as const;

/** A tube with round ends through points [x, y, z, radius]. */
export function cord(color: Paint, points: readonly Row[], options: CordOptions = {}): Piece {
  const { steps = 5, flat = 1, blunt, tuck } = options;
  const sides = options.sides ?? 20;
  const [first = [], second = []] = points;
  const between = (t: number) => first.map((a, i) => a + ((second[i] ?? 0) - a) * t);
  const way = points.length > 2 ? curve(points, steps) : [0, 0.04, 0.96, 1].map(between);
  const last = way.length - 1;
  const place = (i: number) => {
    const [x = 0, y = 0, z = 0] = way[max(0, min(last, i))] ?? [];
    return new Vector3(x, y, z);
  };
  const radius = (i: number) => way[max(0, min(last, i))]?.[3] ?? 0;

  const size = tuck ? 0.98 : 1;
  const end = ROUND.map(([out, wide]) => [out * size, wide * size, out, wide] as const);
  // Each ring: its point, how far beyond it, how wide, and the normal's shares along and across.
  const rings: (readonly [number, number, number, number, number])[] = [
    ...end.map(([out, wide, along, across]) => [0, -out, wide, -along, across] as const).reverse(),
    ...way.map((_, i) => {
      const length = place(i - 1).distanceTo(place(i + 1)) || 1;
      return [i, 0, 1, (radius(i - 1) - radius(i + 1)) / length, 1] as const;
    }),
    ...(blunt ? BLUNT : end).map(([out, wide, along, across]) => [last, out, wide, along, across] as const),
  ];
  const position: number[] = [];
  const normal: number[] = [];
  const index: number[] = [];
  const side = new Vector3(0, 0, 1).cross(place(1).sub(place(0)).normalize());
  if (side.length() < 0.1) side.set(1, 0, 0);
  const up = new Vector3();
  rings.forEach(([i, out, wide, along, across], k) => {
    const direction = place(i + 1)
      .sub(place(i - 1))
      .normalize();
    const r = radius(i);
    up.crossVectors(direction, side.addScaledVector(direction, -side.dot(direction)).normalize());
    for (let s = 0; s < sides; s++) {
      const x = cos((s / sides) * 2 * PI);
      const y = sin((s / sides) * 2 * PI);
      const p = place(i)
        .addScaledVector(direction, out * r)
        .addScaledVector(side, x * r * wide)
        .addScaledVector(up, y * r * wide * flat);
      const n = direction
        .clone()
        .multiplyScalar(along)
        .addScaledVector(side, x * across);
      n.addScaledVector(up, (y * across) / flat).normalize();
      position.push(...p.toArray());
      normal.push(...n.toArray());
    }
    if (k) weave(index, k, sides);
  });
  return piece(color, position, normal, index);
}

type LoftOptions = {
  readonly steps?: number;
  readonly sides?: number;
  /** [count, depth, share of the height] of the folds that ripple the lower part. */
  readonly folds?: readonly [number, number, number];
};
/** Cloth turned on a lathe from rings [y, half width, half depth, z, x], bottom to top. */
export function loft(color: Paint, rings: readonly Row[], options: LoftOptions = {}): Piece {
  const { folds, steps = 4 } = options;
  const sides = options.sides ?? (folds ? folds[0] * 8 : 36);
  const position: number[] = [];
  const index: number[] = [];
  const rows = profile(rings, steps);
  rows.forEach(([y = 0, w = 0, d = 0, z = 0, x = 0], i) => {
    for (let s = 0; s < sides; s++) {
      const a = (s / sides) * 2 * PI;
      const fold = folds ? 1 + folds[1] * cos(a * folds[0]) * max(0, 1 - i / rows.length / folds[2]) : 1;
      position.push(x + sin(a) * max(w, 0) * fold, y, z + cos(a) * max(d, 0) * fold);
    }
    if (i) weave(index, i, sides);
  });
  return piece(color, position, null, index);
}

/** A stripe round such a body, between two heights. */
export function stripe(color: Paint, rings: readonly Row[], y0: number, y1: number, thick = 0.004): Piece {
  const rows = profile(rings);
  const ring = (y: number, out: number) => {
    const [, w = 0, d = 0, z = 0, x = 0] = ringAt(rows, y);
    return [y, w + out, d + out, z, x];
  };
  const middle = [1, 2, 3].map(i => ring(y0 + ((y1 - y0) * i) / 4, thick));
  const band = [
    ring(y0, -thick),
    ring(y0 + thick / 2, thick),
    ...middle,
    ring(y1 - thick / 2, thick),
    ring(y1, -thick),
  ];
  return { ...loft(color, band, { steps: 1 }), lift: thick };
}

type HoopOptions = {
  readonly x?: number;
  readonly z?: number;
  readonly tall?: number;
  readonly tilt?: number;
  readonly sides?: number;
};
/** A soft ring round a body at a height, by half width, half depth and thickness: collars, cuffs, belts, brims. */
export function hoop(
  color: Paint,
  y: number,
  w: number,
  d: number,
  thick: number,
  options: HoopOptions = {},
): Piece {
  const { x = 0, z = 0, tall = 1, tilt = 0, sides = 40 } = options;
  const n = 12;
  const rings = Array.from({ length: n + 1 }, (_, i) => {
    const a = PI + (i / n) * 2 * PI;
    return [sin(a) * thick * tall, w + cos(a) * thick, d + cos(a) * thick];
  });
  const made = loft(color, rings, { steps: 1, sides });
  made.geometry.rotateX(tilt).translate(x, y, z);
  return made;
}

/** A plain egg: centre, radii, tilt. */
export function egg(color: Paint, center: Row, radii: Row, tilt: Row = [], fine = 28): Piece {
  const [x = 0, y = 0, z = 0] = center;
  const [rx = 1, ry = rx, rz = rx] = radii;
  const [a = 0, b = 0, c = 0] = tilt;
  const geometry = new SphereGeometry(1, fine, round(fine * 0.7)).scale(rx, ry, rz);
  geometry.rotateX(a).rotateY(b).rotateZ(c).translate(x, y, z);
  return { paint: color, geometry, bone: '' };
}

/** A place on a surface and the direction that points away from it. */
export type Spot = {
  readonly p: readonly [number, number, number];
  readonly n: readonly [number, number, number];
};

/** A flat round thing lying on a surface: half width, half height, thickness. */
export function dot(color: Paint, { p, n }: Spot, w: number, h: number, d: number): Piece {
  const turn = new Quaternion().setFromUnitVectors(new Vector3(0, 0, 1), new Vector3(...n).normalize());
  const geometry = new SphereGeometry(1, 20, 14).scale(w, h, d);
  geometry.applyQuaternion(turn).translate(...p);
  return { paint: color, geometry, bone: '' };
}

type BladeOptions = {
  /** Where the upper side looks. */
  readonly face?: Row;
  readonly thick?: number;
  readonly cup?: number;
  /** Where along the blade it is widest. */
  readonly fat?: number;
};
/** A leaf, feather, fin or ear: a thin blade bent through three points, half width at its widest. */
export function blade(
  color: Paint,
  through: readonly Row[],
  width: number,
  options: BladeOptions = {},
): Piece {
  const { face = [0, 0, 1], thick = 0.12, cup = 0.15, fat = 0.45 } = options;
  const [a, b, c] = through.map(([x, y, z]) => new Vector3(x, y, z));
  const bend = new QuadraticBezierCurve3(a, b, c);
  bend.v1.multiplyScalar(2).addScaledVector(bend.v0, -0.5).addScaledVector(bend.v2, -0.5);
  const up = new Vector3(...face);
  const [rings, sides] = [16, 16];
  const position: number[] = [];
  const index: number[] = [];
  for (let i = 0; i <= rings; i++) {
    const t = i / rings;
    const way = bend.getTangent(t);
    const side = new Vector3().crossVectors(up, way).normalize();
    const out = new Vector3().crossVectors(way, side);
    const w = width * max(0.02, sin(PI * t ** (Math.log(0.5) / Math.log(fat)))) ** 0.75;
    for (let s = 0; s < sides; s++) {
      const across = cos((s / sides) * 2 * PI);
      const p = bend.getPoint(t).addScaledVector(side, w * across);
      p.addScaledVector(out, w * cup * across * across + sin((s / sides) * 2 * PI) * w * thick);
      position.push(...p.toArray());
    }
    if (i) weave(index, i, sides);
  }
  return piece(color, position, null, index);
}

/** How far forward a body of rings reaches at (x, y): for buttons. */
export function reach(rings: readonly Row[], x: number, y: number): number {
  const f = barrel(rings);
  let z = 0.5;
  while (f(x, y, z) > 0.0005 && z > 0) z -= f(x, y, z) * 0.7;
  return z;
}
/** A cord lying on such a body through [x, y, radius]: seams, straps, chains; at its back for side -1. */
export const seam = (color: Paint, rings: readonly Row[], points: readonly Row[], side: 1 | -1 = 1): Piece =>
  cord(
    color,
    points.map(([x = 0, y = 0, r = 0]) => [x, y, side * reach(rings, x, y), r]),
  );
