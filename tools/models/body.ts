import { all, both, clay, coat, cord, type Paint, type Piece, type Pieces, reach, tag } from './pieces.ts';
import { above, ball, barrel, below, common, melt, pressed, type Row, rope, solid, twin } from './solids.ts';

const { abs, max, hypot } = Math;

/** Where every bone stands, in metres: y up, feet at 0, facing +z, the figure's own left at +x. */
export type Joints = Record<string, Row>;

/** A whole figure as it stands at rest. */
export type Figure = {
  readonly name: string;
  readonly joints: Joints;
  readonly pieces: readonly Piece[];
};
export const figure = (name: string, joints: Joints, ...pieces: readonly Pieces[]): Figure => ({
  name,
  joints,
  pieces: all(pieces),
});

/** The figure scaled to an exact height. */
export function sized(height: number, { name, joints, pieces }: Figure): Figure {
  const top = (piece: Piece) => {
    piece.geometry.computeBoundingBox();
    return piece.geometry.boundingBox?.max.y ?? 0;
  };
  const k = height / max(...pieces.map(top));
  for (const { geometry } of pieces) geometry.scale(k, k, k);
  return {
    name,
    joints: Object.fromEntries(Object.entries(joints).map(([bone, at]) => [bone, at.map(v => v * k)])),
    pieces,
  };
}

const SIDES = [
  ['left', 1],
  ['right', -1],
] as const;
/** One for each side, by the word its bones begin with. */
export const eachSide = <T>(make: (name: 'left' | 'right', side: 1 | -1) => T): T[] =>
  SIDES.map(([name, side]) => make(name, side));

export const jointAt = (joints: Joints, bone: string): [number, number, number] => {
  const at = joints[bone];
  if (!at) throw new Error(`No joint is called ${bone}.`);
  return [at[0] ?? 0, at[1] ?? 0, at[2] ?? 0];
};

type Build = {
  readonly hip: number;
  readonly hipX?: number;
  readonly footX?: number;
  readonly ankle?: number;
  readonly shoulder: number;
  readonly shoulderX: number;
  /** Lengths of upper arm and forearm. */
  readonly arm: readonly [number, number];
  readonly neck: number;
  readonly head: number;
};
/** The joints of a standing person whose arms hang a little away from the body. */
export function skeleton(build: Build): Joints {
  const {
    hip,
    hipX = 0.085,
    footX = hipX * 1.12,
    ankle = 0.07,
    shoulder,
    shoulderX,
    arm,
    neck,
    head,
  } = build;
  const beyond = ([x, y, z]: Row, [dx = 0, dy = 0, dz = 0]: Row, length: number) => {
    const k = length / hypot(dx, dy, dz);
    return [(x ?? 0) + dx * k, (y ?? 0) + dy * k, (z ?? 0) + dz * k];
  };
  const joints: Joints = {
    hips: [0, hip, 0],
    spine: [0, hip + (neck - hip) * 0.3, 0],
    chest: [0, hip + (neck - hip) * 0.6, 0],
    neck: [0, neck, 0],
    head: [0, head, 0],
  };
  eachSide((name, s) => {
    const upper = [s * shoulderX, shoulder, 0];
    const lower = beyond(upper, [0.17 * s, -1, 0.03], arm[0]);
    joints[`${name}UpperArm`] = upper;
    joints[`${name}LowerArm`] = lower;
    joints[`${name}Hand`] = beyond(lower, [0.1 * s, -1, 0.14], arm[1]);
    joints[`${name}UpperLeg`] = [s * hipX, hip, 0];
    joints[`${name}LowerLeg`] = [(s * (hipX + footX)) / 2, (hip + ankle) / 2, 0];
    joints[`${name}Foot`] = [s * footX, ankle, 0];
  });
  return joints;
}

type ArmOptions = {
  readonly hand?: number;
  readonly cuff?: Paint;
  readonly lower?: Paint;
};
/** Arms: two tubes that share a ball at the elbow, so that they bend without gaps; the radii are shoulder, elbow and wrist. */
export function arms(
  joints: Joints,
  cloth: Paint,
  radii: Row,
  skin: Paint,
  options: ArmOptions = {},
): Piece[] {
  const { hand = 0.05, cuff, lower = cloth } = options;
  const [shoulder = 0, elbow = 0, wrist = 0] = radii;
  return eachSide((name, s) => {
    const a = jointAt(joints, `${name}UpperArm`);
    const b = jointAt(joints, `${name}LowerArm`);
    const c = jointAt(joints, `${name}Hand`);
    const length = hypot(c[0] - b[0], c[1] - b[1], c[2] - b[2]);
    /** A place along the forearm, counted from the wrist. */
    const on = (t: number): [number, number, number] => [
      c[0] + ((c[0] - b[0]) / length) * t,
      c[1] + ((c[1] - b[1]) / length) * t,
      c[2] + ((c[2] - b[2]) / length) * t,
    ];
    const palm = ball(...on(hand * 0.62), hand * 0.84, hand * 1.08, hand);
    const thumb = rope([
      [...on(hand * 0.2), hand * 0.36],
      [c[0] - s * hand * 0.35, c[1] - hand * 0.6, c[2] + hand * 1.05, hand * 0.34],
    ]);
    const band = cuff
      ? {
          ...cord(
            cuff,
            [
              [...on(-hand * 0.62), wrist * 1.09],
              [...on(hand * 0.04), wrist * 1.09],
            ],
            { blunt: true },
          ),
          lift: 0.06 * wrist,
        }
      : [];
    // A cuff lies close around it.
    const covered = cuff && { lift: 0.006 };
    return [
      tag(
        `${name}UpperArm`,
        cord(
          cloth,
          [
            [...a, shoulder],
            [...b, elbow],
          ],
          { tuck: true },
        ),
      ),
      tag(
        `${name}LowerArm`,
        {
          ...cord(
            lower,
            [
              [...b, elbow],
              [...on(0), wrist],
            ],
            { blunt: true, tuck: true },
          ),
          ...covered,
        },
        band,
      ),
      tag(`${name}Hand`, clay(skin, melt(hand * 0.5, palm, thumb), hand / 5)),
    ].flat();
  }).flat();
}

type LegOptions = {
  readonly lower?: Paint;
  /** Height of the end of the trousers. */
  readonly hem?: number;
  readonly cuff?: Paint;
  readonly fold?: number;
};
/** Legs, made like the arms; the radii are hip, knee and hem. */
export function legs(joints: Joints, cloth: Paint, radii: Row, options: LegOptions = {}): Piece[] {
  const { lower = cloth, hem = jointAt(joints, 'leftFoot')[1], cuff, fold = 0.03 } = options;
  const [hip = 0, knee = 0, end = 0] = radii;
  return eachSide(name => {
    const a = jointAt(joints, `${name}UpperLeg`);
    const b = jointAt(joints, `${name}LowerLeg`);
    const foot = jointAt(joints, `${name}Foot`);
    const x = b[0] + ((foot[0] - b[0]) * (hem - b[1])) / (foot[1] - b[1]);
    const turnUp = cuff
      ? {
          ...cord(
            cuff,
            [
              [x, hem + fold, 0, end * 1.09],
              [x, hem - 0.004, 0, end * 1.09],
            ],
            { sides: 24, blunt: true },
          ),
          lift: 0.07 * end,
        }
      : [];
    const covered = cuff && { lift: 0.006 };
    return [
      tag(
        `${name}UpperLeg`,
        cord(
          cloth,
          [
            [...a, hip],
            [...b, knee],
          ],
          { sides: 24, tuck: true },
        ),
      ),
      tag(
        `${name}LowerLeg`,
        {
          ...cord(
            lower,
            [
              [...b, knee],
              [x, hem, 0, end],
            ],
            { sides: 24, blunt: true, tuck: true },
          ),
          ...covered,
        },
        turnUp,
      ),
    ].flat();
  }).flat();
}

type ShoeOptions = {
  /** Half width and length. */
  readonly w?: number;
  readonly l?: number;
  /** Height of the sole and of the collar, and the collar's radius. */
  readonly thick?: number;
  readonly shaft?: number;
  readonly r?: number;
  readonly toe?: Paint;
};
/** Round chunky shoes, toes a little out. */
export function shoes(joints: Joints, upper: Paint, sole: Paint, options: ShoeOptions = {}): Piece[] {
  const { w = 0.08, l = 0.27, thick = 0.045, shaft = 0.13, r = w * 0.78, toe } = options;
  const back = -w * 0.98;
  const front = l + back;
  return eachSide((name, s) => {
    const outline = rope([
      [0, 0, back + w * 0.9, w * 0.97],
      [s * w * 0.05, 0, front - w * 1.05, w * 1.1],
    ]);
    const whole = melt(
      w * 0.8,
      ball(s * w * 0.05, thick + w * 0.2, front - w * 1.02, w * 1.02, w * 0.95, w * 1.02),
      ball(0, thick + w * 0.4, back + w * 0.86, w * 0.88, w, w * 0.86),
      rope([
        [0, thick, back + w, r],
        [0, shaft - r * 0.5, back + w, r],
      ]),
    );
    // The shaft ends flat: a leg that came out of a dome would leave a ragged line.
    const body = common(0.012, common(0.01, whole, above(thick * 0.6)), below(shaft + r * 0.2));
    const made = all([
      clay(upper, body, w / 5),
      clay(sole, pressed(outline, 0, thick, thick * 0.4), w / 8),
      toe ? coat(toe, body, ball(0, thick, front, w * 1.5, w * 1.15, w * 0.95), 0.004, w / 7) : [],
    ]);
    for (const { geometry } of made)
      geometry.rotateY(s * 0.16).translate(jointAt(joints, `${name}Foot`)[0], 0, 0);
    return tag(`${name}Foot`, made);
  }).flat();
}

/** Rings of a pullover from its hem up, closed below with a soft turned hem. */
export function hemmed(rings: readonly Row[]): readonly Row[] {
  const [y = 0, w = 0, d = w, z = 0] = rings[0] ?? [];
  return [
    [y + 0.025, 0.001, 0.001, z],
    [y + 0.025, w - 0.03, d - 0.03, z],
    [y + 0.002, w - 0.012, d - 0.012, z],
    ...rings,
  ];
}
/** The same rings a little smaller: what is worn underneath. */
export const under = (rings: readonly Row[], by = 0.016): readonly Row[] =>
  rings.map(([y = 0, w = 0, d = w, ...center]) => [y, max(w - by, 0.001), max(d - by, 0.001), ...center]);

type Opening = {
  readonly from: number;
  readonly to: number;
  readonly wide: number;
  readonly neck?: number;
  readonly edge?: number;
};
/** What an open jacket shows: a panel down the front, wider at the neck, between two rolled edges. */
export function front(inner: Paint, edge: Paint, rings: readonly Row[], opening: Opening): Piece[] {
  const { from, to, wide, neck = wide * 1.6, edge: r = 0.009 } = opening;
  const widthAt = (y: number) => wide + (neck - wide) * max(0, (y - from) / (to - from) - 0.55) ** 1.3 * 2.8;
  const panel = solid([-neck * 1.2, from, 0.01, neck * 1.2, to, 9], (x, y, z) =>
    max(abs(x) - widthAt(y), -z),
  );
  const heights = [0, 0.2, 0.4, 0.55, 0.7, 0.85, 1].map(t => from + (to - from) * t);
  return [
    coat(inner, barrel(rings), panel, 0.003, 0.014),
    ...both(s =>
      cord(
        edge,
        heights.map(y => [s * widthAt(y), y, reach(rings, widthAt(y), y), r]),
        { sides: 10 },
      ),
    ),
  ];
}

/** A turned-down collar, open at the front. */
export const collar = (color: Paint, y: number, w: number, r = 0.034, drop = 0.1): Piece =>
  clay(
    color,
    twin(
      rope([
        [w * 0.25, y - drop, w + 0.045, r * 0.4],
        [w * 0.75, y - 0.03, w * 0.95, r * 0.95],
        [w * 1.05, y - 0.005, w * 0.25, r],
        [w * 0.85, y, -w * 0.65, r],
        [0, y, -w * 1.02, r],
      ]),
    ),
    r * 0.4,
  );
