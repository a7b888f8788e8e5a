import { Matrix4, Quaternion, Vector3 } from 'three';
import {
  all,
  both,
  clay,
  coat,
  cord,
  dot,
  egg,
  type Paint,
  type Piece,
  type Pieces,
  paint,
  type Spot,
} from './pieces.ts';
import {
  ball,
  behind,
  below,
  carve,
  common,
  flat,
  grow,
  melt,
  type Row,
  rope,
  type Solid,
  solid,
  twin,
} from './solids.ts';

const { abs, min, hypot, sin, cos } = Math;
type Point = [number, number, number];

/** A big round head, measured in head radii: `R` metres, its middle at height `y` and depth `z`. */
export type Head = {
  readonly solid: Solid;
  readonly R: number;
  readonly y: number;
  readonly z: number;
  readonly radii: Point;
};
type HeadShape = {
  readonly z?: number;
  readonly wide?: number;
  readonly tall?: number;
  readonly deep?: number;
};
export function skull(
  y: number,
  R: number,
  { z = 0, wide = 1.04, tall = 0.96, deep = 0.98 }: HeadShape = {},
): Head {
  const radii: Point = [R * wide, R * tall, R * deep];
  return { solid: ball(0, y, z, ...radii), R, y, z, radii };
}

/** A place over the head: so far round (yaw), so far up (pitch), so many radii out. */
export const over = (head: Head, yaw: number, pitch: number, out = 1): Point => [
  sin(yaw) * cos(pitch) * head.radii[0] * out,
  head.y + sin(pitch) * head.radii[1] * out,
  head.z + cos(yaw) * cos(pitch) * head.radii[2] * out,
];

/** A place of the face as seen from the front, on the head or on what covers it. */
export function onFace(head: Head, x: number, y: number, f = head.solid): Spot {
  const p: Point = [x * head.R, head.y + y * head.R, head.z + head.R * 2.2];
  const e = head.R * 0.01;
  for (let step = 0; step < 90; step++) {
    const d = f(...p);
    if (d < 1e-4) break;
    p[2] -= d * 0.8;
  }
  const [px, py, pz] = p;
  const [nx, ny, nz] = [
    f(px + e, py, pz) - f(px - e, py, pz),
    f(px, py + e, pz) - f(px, py - e, pz),
    f(px, py, pz + e) - f(px, py, pz - e),
  ];
  const length = hypot(nx, ny, nz);
  return { p, n: [nx / length, ny / length, nz / length] };
}

/** The same place, further out. */
export const lifted = ({ p, n }: Spot, by: number): Spot => ({
  p: [p[0] + n[0] * by, p[1] + n[1] * by, p[2] + n[2] * by],
  n,
});

export const tone = (color: string, name = 'Skin') => paint(name, color, { roughness: 0.62 });
export const neck = (head: Head, skin: Paint): Piece => {
  const chin = head.y - head.radii[1];
  return cord(skin, [
    [0, chin - 0.05, 0, head.R * 0.22],
    [0, chin + 0.05, 0, head.R * 0.22],
  ]);
};
export const bareHead = (head: Head, skin: Paint): Piece =>
  egg(skin, [0, head.y, head.z], head.radii, [], 40);
export const headOf = (head: Head, skin: Paint): Piece[] => [bareHead(head, skin), neck(head, skin)];
export const ears = (head: Head, skin: Paint): Piece[] =>
  both(s =>
    dot(
      skin,
      { p: [s * head.R * 1.02, head.y - 0.06 * head.R, head.z], n: [s, 0, 0.25] },
      0.136 * head.R,
      0.17 * head.R,
      0.085 * head.R,
    ),
  );

type CapShape = {
  readonly thick?: number;
  readonly front?: number;
  readonly nape?: number;
};
/** The close cap of hair: everything above a line from the forehead (front) down to the nape, in head radii. */
export const hairCap = (head: Head, { thick = 0.07, front = 0.42, nape = -0.62 }: CapShape = {}): Solid =>
  common(
    0.05 * head.R,
    grow(thick * head.R, head.solid),
    behind([0, -2, front - nape], [0, head.y + ((front + nape) / 2) * head.R, head.z]),
  );

type Comb = {
  readonly n?: number;
  readonly deep?: number;
  readonly yaw?: number;
  readonly pitch?: number;
  readonly turn?: number;
};
/** Comb lines running down from the crown, so that a smooth solid reads as hair. */
export function combed(
  around: { readonly R: number; readonly x?: number; readonly y: number; readonly z: number },
  f: Solid,
  { n = 15, deep = 0.022, yaw = 0, pitch = 1.3, turn = 0 }: Comb = {},
): Solid {
  const { R, x: cx = 0, y: cy, z: cz } = around;
  const crown = new Vector3(sin(yaw) * cos(pitch), sin(pitch), cos(yaw) * cos(pitch));
  const upright = new Quaternion().setFromUnitVectors(crown, new Vector3(0, 1, 0));
  const [e0, , e2, , e4, , e6, , e8, , e10] = new Matrix4().makeRotationFromQuaternion(upright).elements;
  return solid(f.box, (x, y, z) => {
    const d = f(x, y, z);
    if (abs(d) > R * 0.2) return d;
    const [px, py, pz] = [x - cx, y - cy, z - cz];
    const [a, c] = [e0 * px + e4 * py + e8 * pz, e2 * px + e6 * py + e10 * pz];
    const out = min(1, hypot(a, c) / R / 0.7);
    return d + R * deep * out * (1 - abs(sin(((Math.atan2(a, c) + turn * out) * n) / 2))) ** 3 * 1.6;
  });
}
/** Hair as one mesh, without what the head hides. */
export const mane = (color: Paint, head: Head, hair: Solid, cell = head.R / 19): Piece =>
  clay(color, hair, cell, (x, y, z) => head.solid(x, y, z) < -0.03 * head.R);
/** A bun, combed towards one side. */
export const bun = (color: Paint, [x = 0, y = 0, z = 0]: Row, r: number, comb: Comb = {}): Piece =>
  clay(
    color,
    combed({ R: r, x, y, z }, ball(x, y, z, r), { n: 9, deep: 0.07, pitch: 1.5, turn: 0.9, ...comb }),
    r / 8,
  );
/** A ball of curls. */
export const puff = (color: Paint, [x = 0, y = 0, z = 0]: Row, r: number, n = 26): Piece => {
  const tufts = Array.from({ length: n }, (_, i) => {
    const pitch = Math.asin(1 - (2 * (i + 0.5)) / n);
    const yaw = i * GOLDEN;
    const out = r * 0.74;
    return ball(
      x + cos(pitch) * sin(yaw) * out,
      y + sin(pitch) * out,
      z + cos(pitch) * cos(yaw) * out,
      r * 0.36,
    );
  });
  return clay(color, melt(r * 0.08, ball(x, y, z, r * 0.82), ...tufts), r / 8);
};
/** Turning by this angle again and again spreads things evenly. */
const GOLDEN = 2.39996;
type Curls = {
  readonly n?: number;
  readonly r?: number;
  readonly front?: number;
  readonly nape?: number;
  readonly out?: number;
};
/** Curls spread over the cap. */
export const curls = (
  head: Head,
  { n = 60, r = 0.2, front = 0.45, nape = -0.5, out = 1.02 }: Curls = {},
): Solid[] =>
  Array.from({ length: n }, (_, i) => {
    const p = over(head, i * GOLDEN + 1, Math.asin(1 - (1.75 * (i + 0.5)) / n), out);
    const line = (front + nape) / 2 + (((front - nape) / 2) * (p[2] - head.z)) / head.R;
    return (p[1] - head.y) / head.R > line ? [ball(...p, head.R * r * (0.9 + 0.2 * sin(i * 7)))] : [];
  }).flat();
/** A lock of hair lying on the head, through points [yaw, pitch, out, radius]. */
export const lock = (head: Head, ...points: readonly Row[]): Solid =>
  rope(points.map(([yaw = 0, pitch = 0, out = 1, r = 0]) => [...over(head, yaw, pitch, out), r * head.R]));

type HoodShape = {
  readonly thick?: number;
  readonly wide?: number;
  readonly tall?: number;
  readonly low?: number;
};
/** A hood with a round window for the face. */
export const hood = (
  head: Head,
  { thick = 0.1, wide = 0.8, tall = 0.74, low = -0.12 }: HoodShape = {},
): Solid => {
  const { R, y, z } = head;
  return carve(
    0.13 * R,
    grow(thick * R, head.solid),
    ball(0, y + low * R, z + R * 1.05, wide * R, tall * R, R * 0.85),
  );
};
type EarShape = {
  readonly at: Row;
  readonly long: number;
  readonly wide: number;
  /** How far it leans outwards. */
  readonly lean?: number;
};
/** Pointed ears, by where the left one stands. */
export function pointed(outer: Paint, inner: Paint, { at, long, wide, lean = 0.35 }: EarShape): Piece[] {
  const [x = 0, y = 0, z = 0] = at;
  const on = (t: number, forward: number, r: number) => [
    x + sin(lean) * long * t,
    y + cos(lean) * long * t,
    z + forward * wide,
    r * wide,
  ];
  const ear = twin(flat(0.5, z, melt(wide * 0.3, rope([on(0, 0, 1), on(0.5, 0, 0.62), on(1, 0, 0.2)]))));
  const inside = twin(rope([on(0.12, 0.5, 0.62), on(0.72, 0.3, 0.12)]));
  return [clay(outer, ear, wide / 7), coat(inner, ear, inside, wide * 0.07, wide / 7)];
}

type LineOptions = {
  readonly lift?: number;
  readonly on?: Solid;
};
/** A drawn line on the face through [x, y, half thickness]. */
export const line = (
  color: Paint,
  head: Head,
  points: readonly Row[],
  { lift = 0.2, on }: LineOptions = {},
): Piece =>
  cord(
    color,
    points.map(([x = 0, y = 0, r = 0]) => [
      ...lifted(onFace(head, x, y, on), r * head.R * lift).p,
      r * head.R,
    ]),
    { sides: 8, steps: 4 },
  );

export const INK = '#1d1420';
/** Mouths as lines, by how far they lie below the middle of the mouth. */
const MOUTHS = {
  smile: [
    [-0.15, 0, 0.02],
    [-0.09, -0.085, 0.024],
    [0, -0.12, 0.025],
    [0.09, -0.085, 0.024],
    [0.15, 0, 0.02],
  ],
  small: [
    [-0.08, -0.04, 0.018],
    [0, -0.075, 0.022],
    [0.08, -0.04, 0.018],
  ],
  cat: [
    [-0.16, -0.02, 0.016],
    [-0.13, -0.07, 0.019],
    [-0.08, -0.09, 0.02],
    [-0.03, -0.065, 0.019],
    [0, -0.01, 0.018],
    [0.03, -0.065, 0.019],
    [0.08, -0.09, 0.02],
    [0.13, -0.07, 0.019],
    [0.16, -0.02, 0.016],
  ],
  side: [
    [-0.08, -0.07, 0.018],
    [0.04, -0.08, 0.022],
    [0.15, -0.01, 0.018],
  ],
  flat: [
    [-0.07, -0.05, 0.018],
    [0.07, -0.05, 0.018],
  ],
} as const;

type Face = {
  readonly skin?: Paint;
  readonly brow?: Paint;
  readonly lash?: Paint;
  readonly iris?: Paint;
  readonly lids?: Paint;
  readonly eyes?: string;
  readonly blush?: string | null;
  readonly mouth?: keyof typeof MOUTHS | 'open' | 'none';
  /** Height and half distance of the eyes, and their size. */
  readonly y?: number;
  readonly x?: number;
  readonly eye?: number;
  readonly nose?: number;
  /** Height of the brows over the eyes, and how far their inner ends rise. */
  readonly lift?: number;
  readonly tilt?: number;
  /** What the face lies on, if not the bare head. */
  readonly on?: Solid;
};
/** Eyes, brows, nose, mouth and cheeks: small, low and wide apart, as the whole family has them. */
export function face(head: Head, options: Face = {}): Piece[] {
  const {
    skin = tone('#e9b48f'),
    brow,
    lash,
    iris,
    lids,
    eyes = INK,
    blush = '#f0644f',
    mouth = 'smile',
    on,
  } = options;
  const { y = -0.05, x = 0.37, eye = 1, nose = 1, lift = 0.25, tilt = 0.01 } = options;
  const { R } = head;
  const dark = paint('Eye', eyes, { roughness: 0.2 });
  const shine = paint('EyeShine', '#ffffff', { glows: true });
  const lip = paint('Mouth', '#7a2a30');
  const spot = (px: number, py: number, by = 0) => lifted(onFace(head, px, py, on), by * R);
  const round = (color: Paint, at: Spot, w: number, h: number, d: number) =>
    dot(color, at, w * R, h * R, d * R);

  const half = (s: 1 | -1): Pieces => [
    round(dark, spot(s * x, y), 0.09 * eye, 0.135 * eye, 0.028),
    iris
      ? [
          round(iris, spot(s * x, y - 0.018 * eye, 0.0085), 0.066 * eye, 0.09 * eye, 0.024),
          round(dark, spot(s * x, y - 0.005 * eye, 0.015), 0.036 * eye, 0.052 * eye, 0.02),
        ]
      : [],
    round(
      shine,
      spot(s * x + 0.035 * eye, y + 0.055 * eye, iris ? 0.032 : 0.023),
      0.03 * eye,
      0.033 * eye,
      0.012,
    ),
    lids
      ? [
          round(lids, spot(s * x, y + 0.13 * eye), 0.12 * eye, 0.08 * eye, 0.042),
          line(
            dark,
            head,
            [
              [s * (x - 0.105 * eye), y + 0.06 * eye, 0.012],
              [s * x, y + 0.052 * eye, 0.015],
              [s * (x + 0.115 * eye), y + 0.065 * eye, 0.012],
            ],
            { lift: 2.6, on },
          ),
        ]
      : [],
    lash
      ? [
          [0.07, 0.1, 0.18, 0.19],
          [0.056, 0.02, 0.189, 0.09],
        ].map(([a = 0, b = 0, c = 0, d = 0]) =>
          line(
            dark,
            head,
            [
              [s * (x + a), y + b * eye, 0.014],
              [s * (x + c), y + d * eye, 0.009],
            ],
            { on },
          ),
        )
      : [],
    brow
      ? line(
          brow,
          head,
          [
            [s * (x - 0.1), y + lift + tilt, 0.021],
            [s * x, y + lift + 0.025 + tilt * 0.3, 0.028],
            [s * (x + 0.1), y + lift - tilt * 0.6, 0.019],
          ],
          { lift: 0.4, on },
        )
      : [],
    blush
      ? round(paint('Blush', blush, { opacity: 0.26 }), spot(s * (x + 0.2), y - 0.19), 0.14, 0.125, 0.008)
      : [],
  ];

  const middle = y - 0.24;
  const surface = on ?? head.solid;
  const at = (dy: number, w: number, h: number) =>
    ball(0, head.y + (middle + dy) * R, head.z + R, w * R, h * R, R * 0.6);
  const open = () => [
    coat(lip, surface, common(0.02 * R, at(0, 0.15, 0.19), below(head.y + middle * R)), 0.005 * R, R * 0.03),
    coat(
      paint('Tongue', '#ee7f86'),
      surface,
      common(0.01 * R, at(0, 0.125, 0.165), at(-0.18, 0.1, 0.085)),
      0.011 * R,
      R * 0.02,
    ),
  ];
  const drawn = (points: readonly Row[]) =>
    line(
      lip,
      head,
      points.map(([px = 0, py = 0, r = 0]) => [px, middle + py, r]),
      { on },
    );
  return all([
    ...both(half),
    nose ? round(skin, spot(0, y - 0.1), 0.07 * nose, 0.06 * nose, 0.045 * nose) : [],
    mouth === 'open' ? open() : mouth === 'none' ? [] : drawn(MOUTHS[mouth]),
  ]);
}
