import { Euler, Matrix4 } from 'three';

const { abs, floor, hypot, max, min, sign, sqrt } = Math;

/** A list of numbers: usually a point [x, y, z], often followed by a radius. */
export type Row = readonly number[];

/** A shape as a signed distance function, which is negative inside. `box` is [x0, y0, z0, x1, y1, z1]. */
export type Solid = {
  (x: number, y: number, z: number): number;
  readonly box: Row;
};

type Distance = (x: number, y: number, z: number) => number;

const AXES = [0, 1, 2];
const SIDES = [0, 1, 2, 3, 4, 5];

export const solid = (box: Row, distance: Distance): Solid => Object.assign(distance, { box });

export const numberAt = (row: Row, i: number) => row[i] ?? 0;

const distanceToBox = (
  [x0 = 0, y0 = 0, z0 = 0, x1 = 0, y1 = 0, z1 = 0]: Row,
  x: number,
  y: number,
  z: number,
) => hypot(max(x0 - x, x - x1, 0), max(y0 - y, y - y1, 0), max(z0 - z, z - z1, 0));

function placeSolid(center: Row, [a = 0, b = 0, c = 0]: Row, half: Row, distance: Distance): Solid {
  const [cx = 0, cy = 0, cz = 0] = center;
  const [e0, e1, e2, , e4, e5, e6, , e8, e9, e10] = new Matrix4().makeRotationFromEuler(
    new Euler(a, b, c),
  ).elements;
  const [hx = 0, hy = 0, hz = 0] = half;
  const rx = abs(e0) * hx + abs(e4) * hy + abs(e8) * hz;
  const ry = abs(e1) * hx + abs(e5) * hy + abs(e9) * hz;
  const rz = abs(e2) * hx + abs(e6) * hy + abs(e10) * hz;
  return solid([cx - rx, cy - ry, cz - rz, cx + rx, cy + ry, cz + rz], (x, y, z) => {
    const [px, py, pz] = [x - cx, y - cy, z - cz];
    return distance(e0 * px + e1 * py + e2 * pz, e4 * px + e5 * py + e6 * pz, e8 * px + e9 * py + e10 * pz);
  });
}

/** An ellipsoid, from its centre, radii and tilt. */
export const ball = (
  x: number,
  y: number,
  z: number,
  rx: number,
  ry = rx,
  rz = rx,
  ...tilt: number[]
): Solid =>
  placeSolid([x, y, z], tilt, [rx, ry, rz], (px, py, pz) => {
    const a = hypot(px / rx, py / ry, pz / rz);
    return a < 1e-6 ? -min(rx, ry, rz) : (a * (a - 1)) / hypot(px / rx / rx, py / ry / ry, pz / rz / rz);
  });

/** A box with rounded edges, from its centre, size and edge radius. */
export const slab = (x: number, y: number, z: number, w: number, h: number, d: number, r: number): Solid =>
  placeSolid([x, y, z], [], [w / 2, h / 2, d / 2], (px, py, pz) => {
    const [ax, ay, az] = [abs(px) - w / 2 + r, abs(py) - h / 2 + r, abs(pz) - d / 2 + r];
    return hypot(max(ax, 0), max(ay, 0), max(az, 0)) + min(max(ax, ay, az), 0) - r;
  });

/** Returns a Catmull-Rom spline through rows of numbers, with `steps` steps from each row to the next. */
export function smooth(rows: readonly Row[], steps: number): number[][] {
  const row = (k: number) => rows[max(0, min(rows.length - 1, k))] ?? [];
  return Array.from({ length: (rows.length - 1) * steps + 1 }, (_, i) => {
    const j = min(floor(i / steps), rows.length - 2);
    const t = i / steps - j;
    return row(0).map((_, k) => {
      const [a, b, c, d] = [row(j - 1), row(j), row(j + 1), row(j + 2)].map(r => numberAt(r, k)) as [
        number,
        number,
        number,
        number,
      ];
      return b + 0.5 * t * (c - a + t * (2 * a - 5 * b + 4 * c - d + t * (3 * (b - c) + d - a)));
    });
  });
}

/** Like `smooth`, for points with a radius. Keeps the radius above 0. */
export const curve = (points: readonly Row[], steps: number): number[][] =>
  smooth(points, steps).map(([x = 0, y = 0, z = 0, r = 0]) => [x, y, z, max(r, 0.0004)]);

/** A thick rope through points [x, y, z, radius]: locks of hair, fingers, tails. */
export function rope(points: readonly Row[], steps = 4): Solid {
  const path = points.length > 2 ? curve(points, steps) : points;
  const links = path.slice(1).map((b, i) => {
    const [ax = 0, ay = 0, az = 0, ar = 0] = path[i] ?? [];
    const [bx = 0, by = 0, bz = 0, br = 0] = b;
    const [dx, dy, dz] = [bx - ax, by - ay, bz - az];
    const l = dx ** 2 + dy ** 2 + dz ** 2;
    return { ax, ay, az, ar, bx, by, bz, br, dx, dy, dz, l, r: ar - br, a2: l - (ar - br) ** 2 };
  });
  const box = [
    ...AXES.map(i => min(...path.map(p => numberAt(p, i) - numberAt(p, 3)))),
    ...AXES.map(i => max(...path.map(p => numberAt(p, i) + numberAt(p, 3)))),
  ];
  // Each link is a cone with round ends. The nearest one counts.
  return solid(box, (x, y, z) => {
    let nearest = 1e9;
    for (const { ax, ay, az, ar, bx, by, bz, br, dx, dy, dz, l, r, a2 } of links) {
      const [px, py, pz] = [x - ax, y - ay, z - az];
      const u = px * dx + py * dy + pz * dz;
      const v = u - l;
      const x2 = (px * l - dx * u) ** 2 + (py * l - dy * u) ** 2 + (pz * l - dz * u) ** 2;
      const u2 = u * u * l;
      const v2 = v * v * l;
      const k = sign(r) * r * r * x2;
      let d: number;
      if (a2 <= 0) d = min(hypot(px, py, pz) - ar, hypot(x - bx, y - by, z - bz) - br);
      else if (sign(v) * a2 * v2 > k) d = sqrt(x2 + v2) / l - br;
      else if (sign(u) * a2 * u2 < k) d = sqrt(x2 + u2) / l - ar;
      else d = (sqrt((x2 * a2) / l) + u * r) / l - ar;
      if (d < nearest) nearest = d;
    }
    return nearest;
  });
}

/** Blends solids into one. A larger `k` makes the transitions softer. */
export const blend = (k: number, ...solids: readonly Solid[]): Solid =>
  solid(
    SIDES.map(i =>
      i < 3
        ? min(...solids.map(f => numberAt(f.box, i))) - k / 4
        : max(...solids.map(f => numberAt(f.box, i))) + k / 4,
    ),
    (x, y, z) => {
      let d = 1e9;
      for (const f of solids) {
        if (distanceToBox(f.box, x, y, z) > d + k) continue;
        const e = f(x, y, z);
        const h = max(k - abs(d - e), 0) / k;
        d = min(d, e) - (h * h * k) / 4;
      }
      return d;
    },
  );

const softMax = (k: number, d: number, e: number) => {
  const h = max(k - abs(d - e), 0) / k;
  return max(d, e) + (h * h * k) / 4;
};

/** The intersection of two solids. A larger `k` makes its edge softer. */
export const intersect = (k: number, f: Solid, g: Solid): Solid =>
  solid(
    SIDES.map(i => (i < 3 ? max : min)(numberAt(f.box, i), numberAt(g.box, i))),
    (x, y, z) => softMax(k, f(x, y, z), g(x, y, z)),
  );

/** Subtracts the other solids from the first one. A larger `k` makes the edges softer. */
export const carve = (k: number, f: Solid, ...holes: readonly Solid[]): Solid =>
  holes.reduce((rest, hole) => solid(rest.box, (x, y, z) => softMax(k, rest(x, y, z), -hole(x, y, z))), f);

export const grow = (r: number, f: Solid): Solid =>
  solid(
    f.box.map((v, i) => v + (i < 3 ? -r : r)),
    (x, y, z) => f(x, y, z) - r,
  );

/** A solid together with its mirror image. */
export const twin = (f: Solid): Solid => {
  const [x0 = 0, y0 = 0, z0 = 0, x1 = 0, y1 = 0, z1 = 0] = f.box;
  return solid([min(x0, -x1), y0, z0, max(x1, -x0), y1, z1], (x, y, z) => min(f(x, y, z), f(-x, y, z)));
};

/** Scales the depth of a solid by `k`, around `z0`: ears, crests, paws. */
export const squeeze = (k: number, z0: number, f: Solid): Solid =>
  solid(
    f.box.map((v, i) => (i % 3 === 2 ? z0 + (v - z0) * k : v)),
    (x, y, z) => f(x, y, z0 + (z - z0) / k) * k,
  );

/** Larger than any character, in metres. */
const FAR = 9;
/** All space between two heights. */
export const band = (y0: number, y1: number): Solid =>
  solid([-FAR, y0, -FAR, FAR, y1, FAR], (_x, y) => max(y0 - y, y - y1));
export const above = (y0: number): Solid => solid([-FAR, y0, -FAR, FAR, FAR, FAR], (_x, y) => y0 - y);
export const below = (y0: number): Solid => solid([-FAR, -FAR, -FAR, FAR, y0, FAR], (_x, y) => y - y0);
/** The half-space behind a plane, from the plane's normal and a point on it. */
export const behind = ([nx = 0, ny = 0, nz = 0]: Row, [px = 0, py = 0, pz = 0]: Row): Solid =>
  solid(
    [-FAR, -FAR, -FAR, FAR, FAR, FAR],
    (x, y, z) => ((x - px) * nx + (y - py) * ny + (z - pz) * nz) / hypot(nx, ny, nz),
  );

/** Extrudes the outline of a solid at its middle height from `y0` to `y1`, with rounded edges: soles, brims, lids. */
export function extrudeOutline(f: Solid, y0: number, y1: number, edge: number): Solid {
  const [x0 = 0, b0 = 0, z0 = 0, x1 = 0, b1 = 0, z1 = 0] = f.box;
  return solid([x0, y0, z0, x1, y1, z1], (x, y, z) => {
    const a = f(x, (b0 + b1) / 2, z) + edge;
    const b = abs(y - (y0 + y1) / 2) - (y1 - y0) / 2 + edge;
    return hypot(max(a, 0), max(b, 0)) + min(max(a, b), 0) - edge;
  });
}

/** A horizontal torus at height `y`. `w` is the radius of the ring, `r` the radius of its tube. */
export const ring = (y: number, w: number, r: number): Solid =>
  solid([-w - r, y - r, -w - r, w + r, y + r, w + r], (x, py, z) => hypot(hypot(x, z) - w, py - y) - r);
