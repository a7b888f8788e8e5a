import { eachSide, getJoint, type Joints } from '../body/character.ts';
import { clay } from '../shapes/clay.ts';
import { cord } from '../shapes/cord.ts';
import { egg } from '../shapes/eggs.ts';
import { attachTo, type Paint, type Piece } from '../shapes/pieces.ts';
import { ball, blend, type Row, rope } from '../shapes/solids.ts';

const { hypot } = Math;

type Limb = {
  readonly bones: readonly [upper: string, lower: string];
  readonly cloth: readonly [upper: Paint, lower: Paint];
  /** Start, elbow or knee, and end of the limb: [x, y, z, radius] each. */
  readonly points: readonly [Row, Row, Row];
  readonly cuff: Piece | undefined;
  readonly sides: number;
  /** True if both tubes are about equally wide, so that one continues the other. */
  readonly isStraight?: boolean | undefined;
};
/** Creates two tubes that share a ball at the elbow or knee, so that they bend without gaps. */
const jointed = ({ bones, cloth, points: [top, middle, end], cuff, sides, isStraight }: Limb): Piece[] => [
  ...attachTo(bones[0], {
    ...cord(cloth[0], [top, middle], { sides, tuck: true }),
    // Simplified less, because a jagged end would show through the other tube.
    ...(isStraight && { lift: 0.0105 }),
  }),
  ...attachTo(
    bones[1],
    {
      ...cord(cloth[1], [middle, end], { sides, blunt: true, tuck: true }),
      // Simplified less, because the cuff is close around it.
      ...(cuff && { lift: 0.006 }),
    },
    cuff ?? [],
  ),
];

type ArmOptions = {
  readonly hand?: number;
  readonly cuff?: Paint;
};
/** Creates both arms, from the radii of shoulder, elbow and wrist. */
export function arms(
  joints: Joints,
  cloth: Paint,
  [shoulder = 0, elbow = 0, wrist = 0]: Row,
  skin: Paint,
  { hand = 0.05, cuff }: ArmOptions = {},
): Piece[] {
  return eachSide((name, s) => {
    const a = getJoint(joints, `${name}UpperArm`);
    const b = getJoint(joints, `${name}LowerArm`);
    const c = getJoint(joints, `${name}Hand`);
    const length = hypot(c[0] - b[0], c[1] - b[1], c[2] - b[2]);
    /** Returns a point in line with the forearm, `t` metres beyond the wrist. */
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
    const band = [-0.62, 0.04].map(t => [...on(hand * t), wrist * 1.09]);
    return [
      ...jointed({
        bones: [`${name}UpperArm`, `${name}LowerArm`],
        cloth: [cloth, cloth],
        points: [
          [...a, shoulder],
          [...b, elbow],
          [...on(0), wrist],
        ],
        cuff: cuff && { ...cord(cuff, band, { blunt: true }), lift: 0.06 * wrist },
        sides: 20,
      }),
      ...attachTo(`${name}Hand`, clay(skin, blend(hand * 0.5, palm, thumb), hand / 5)),
    ];
  }).flat();
}

type LegOptions = {
  readonly lower?: Paint;
  /** Height where the trousers end. */
  readonly hem?: number;
  readonly cuff?: Paint;
  readonly fold?: number;
  readonly isStraight?: boolean;
};
/** Creates both legs, from the radii of hip, knee and hem. */
export function legs(
  joints: Joints,
  cloth: Paint,
  [hip = 0, knee = 0, end = 0]: Row,
  { lower = cloth, hem = getJoint(joints, 'leftFoot')[1], cuff, fold = 0.03, isStraight }: LegOptions = {},
): Piece[] {
  return eachSide(name => {
    const a = getJoint(joints, `${name}UpperLeg`);
    const b = getJoint(joints, `${name}LowerLeg`);
    const foot = getJoint(joints, `${name}Foot`);
    const x = b[0] + ((foot[0] - b[0]) * (hem - b[1])) / (foot[1] - b[1]);
    const turnUp = [hem + fold, hem - 0.004].map(y => [x, y, 0, end * 1.09]);
    return jointed({
      bones: [`${name}UpperLeg`, `${name}LowerLeg`],
      cloth: [cloth, lower],
      points: [
        [...a, hip],
        [...b, knee],
        [x, hem, 0, end],
      ],
      cuff: cuff && { ...cord(cuff, turnUp, { sides: 24, blunt: true }), lift: 0.07 * end },
      sides: 24,
      isStraight,
    });
  }).flat();
}

/** Creates the part that covers the hips above the legs, from its height and radii. */
export const seat = (cloth: Paint, y: number, ...radii: Row): Piece[] =>
  attachTo('hips', egg(cloth, [0, y, 0], radii));

type Trousers = LegOptions & {
  readonly seat: readonly [y: number, ...radii: Row];
  readonly legs: Row;
};
export const trousers = (joints: Joints, cloth: Paint, { seat: hips, legs: radii, ...more }: Trousers) => [
  ...seat(cloth, ...hips),
  ...legs(joints, cloth, radii, more),
];
