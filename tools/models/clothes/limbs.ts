import { eachSide, type Joints, jointAt } from '../body/figure.ts';
import { clay } from '../shapes/clay.ts';
import { cord } from '../shapes/cord.ts';
import { type Paint, type Piece, tag } from '../shapes/pieces.ts';
import { ball, melt, type Row, rope } from '../shapes/solids.ts';

const { hypot } = Math;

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
