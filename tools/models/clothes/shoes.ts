import { eachSide, getJoint, type Joints } from '../body/character.ts';
import { clay } from '../shapes/clay.ts';
import { overlay } from '../shapes/cut.ts';
import { attachTo, flattenPieces, type Paint, type Piece } from '../shapes/pieces.ts';
import { above, ball, below, blend, extrudeOutline, intersect, rope } from '../shapes/solids.ts';

type ShoeOptions = {
  /** Half the width (`w`) and the full length (`l`). */
  readonly w?: number;
  readonly l?: number;
  /** Height of the sole (`thick`) and of the collar (`shaft`), and the collar's radius (`r`). */
  readonly thick?: number;
  readonly shaft?: number;
  readonly r?: number;
  readonly toe?: Paint;
};
/** Creates round, chunky shoes with the toes pointing slightly outwards. */
export function shoes(joints: Joints, upper: Paint, sole: Paint, options: ShoeOptions = {}): Piece[] {
  const { w = 0.08, l = 0.27, thick = 0.045, shaft = 0.13, r = w * 0.78, toe } = options;
  const back = -w * 0.98;
  const front = l + back;
  return eachSide((name, s) => {
    const outline = rope([
      [0, 0, back + w * 0.9, w * 0.97],
      [s * w * 0.05, 0, front - w * 1.05, w * 1.1],
    ]);
    const whole = blend(
      w * 0.8,
      ball(s * w * 0.05, thick + w * 0.2, front - w * 1.02, w * 1.02, w * 0.95, w * 1.02),
      ball(0, thick + w * 0.4, back + w * 0.86, w * 0.88, w, w * 0.86),
      rope([
        [0, thick, back + w, r],
        [0, shaft - r * 0.5, back + w, r],
      ]),
    );
    // The shaft ends flat. If the leg came out of a dome, the border between them would look ragged.
    const body = intersect(0.012, intersect(0.01, whole, above(thick * 0.6)), below(shaft + r * 0.2));
    const made = flattenPieces([
      clay(upper, body, w / 5),
      clay(sole, extrudeOutline(outline, 0, thick, thick * 0.4), w / 8),
      toe ? overlay(toe, body, ball(0, thick, front, w * 1.5, w * 1.15, w * 0.95), 0.004, w / 7) : [],
    ]);
    for (const { geometry } of made)
      geometry.rotateY(s * 0.16).translate(getJoint(joints, `${name}Foot`)[0], 0, 0);
    return attachTo(`${name}Foot`, made);
  }).flat();
}
