import { type Object3D, Vector3 } from 'three';
import { HIPS_OVER_SEAT } from '../motion/seatedLegs.ts';

const { acos, asin, atan2, cos, exp, hypot, max, min, PI, sign, sin } = Math;

/** Steepest angle at which cloth stays on a raised thigh, in radians. It slides down when someone hugs their knees. */
const STEEPEST = 2.08;
/** When cloth is lifted on one side, the other side is lifted by at least this fraction of the angle. */
const PULL_ACROSS = 0.5;
/** How fast lifted cloth falls: the rate per second at which its height decays exponentially. */
const FALL_RATE = 14;

/** How cloth arches over a raised thigh: the extra height, in thigh thicknesses, and the extra width, as a fraction. */
const ARCH = 0.5;
const SPREAD = 0.15;
/**
 * Scales for the depth and width of round cloth on the lap of someone who sits: it gets flatter, and
 * as narrow as their thighs.
 */
const FLAT = { deep: 0.55, wide: 0.8 } as const;
/** Distance of the cloth from the middle of a moving leg, in leg thicknesses. */
const LOOSE = 1.2;

/** The joints of a leg. Each is a child of the one before; the first hangs from the hips, like the hinges of the cloth. */
type Leg = { readonly upper: Object3D; readonly lower: Object3D; readonly foot: Object3D };

/** A strip of cloth in front of or behind one leg. It hangs from its hinge and ends at the node below. */
function createPanel(hinge: Object3D, { upper, lower, foot }: Leg, isFront: boolean) {
  const end = hinge.children[0]?.position ?? new Vector3(0, -1, 0);
  const out = sign(hinge.position.z);
  const length = hypot(end.y, end.z);
  const lean = atan2(out * end.z, -end.y);
  // Hinges are one thigh thickness above the hip.
  const { y: height } = hinge.position;
  const thick = height - upper.position.y;
  const thigh = lower.position.length();
  const shin = foot.position.length();
  const onThigh = min(1, length / thigh);
  const onShin = min(1, max(0, length - thigh) / shin);
  // Short legs don't lift long cloth. When someone sits, it keeps hanging, and their feet come out below it.
  const ahead = out * hinge.position.z;
  const isCarried = ahead + length < 1.3 * (thigh + shin);
  // While someone sits, the cloth ends on the seat or at the knees.
  const toSeat = min(1, (HIPS_OVER_SEAT + thick) / length);
  const toKnee = min(1, (thigh + thick - ahead) / length);
  const hasLap = isFront && isCarried;
  // Wide skirts have their hinges well above the thighs, and sink onto the thighs when someone sits.
  const lap: number | undefined = isFront ? hinge.userData.lap : undefined;
  const at = new Vector3();

  /** Returns how far out the cloth must hang to rest on this point of a leg. */
  const over = ({ y, z }: Vector3, room: number, from: number) => {
    const along = out * z - ahead;
    const below = from - y;
    return atan2(along, below) + asin(min(1, room / hypot(along, below)));
  };
  /** Returns the angle at which the cloth touches the leg, from its rest position. Negative angles point inwards. */
  function onLeg(room = thick, from = height): number {
    at.copy(lower.position).multiplyScalar(onThigh).applyQuaternion(upper.quaternion).add(upper.position);
    let angle = over(at, room, from);
    if (onShin > 0) {
      at.copy(foot.position).multiplyScalar(onShin).applyQuaternion(lower.quaternion).add(lower.position);
      angle = max(angle, over(at.applyQuaternion(upper.quaternion).add(upper.position), room, from));
    }
    return (angle < STEEPEST ? angle : 0) - lean;
  }
  return {
    /** How far out the cloth hangs, in radians from its rest position. */
    angle: 0,
    onLeg,
    lifted(isSeated: boolean): number {
      if (!isCarried) return 0;
      if (!isSeated) return max(0, onLeg(LOOSE * thick));
      const touching = lap ? onLeg(lap, upper.position.y + lap) : onLeg();
      return max(isFront ? acos(toSeat) - lean : 0, touching);
    },
    hang(isSeated: boolean): void {
      const { angle } = this;
      const raised = sin(max(0, min(angle, PI / 2)));
      hinge.quaternion.set(-out * sin(angle / 2), 0, 0, cos(angle / 2));
      const isFlat = isSeated && lap !== undefined;
      hinge.position.y = height + (isFlat ? lap - thick : ARCH * thick) * raised;
      hinge.scale.x = 1 + (isFlat ? FLAT.wide - 1 : SPREAD) * raised;
      hinge.scale.y = !isSeated ? 1 : hasLap ? 1 + (toKnee - 1) * raised : toSeat;
      hinge.scale.z = 1 + (isFlat ? FLAT.deep - 1 : 0) * raised;
    },
  };
}

type HemOptions = {
  readonly find: (side: 'L' | 'R', hinge: 'FrontHem' | 'BackHem') => Object3D | undefined;
  readonly left: Leg;
  readonly right: Leg;
};

/**
 * Hangs skirts, coats and long tops around both legs. The cloth is a closed ring that swings out only as far as a leg
 * pushes it from inside. Call the returned function after posing the legs, with the seconds since the last call.
 */
export function createHem({ find, left, right }: HemOptions) {
  const panels = (['FrontHem', 'BackHem'] as const).flatMap(name => {
    const [l, r] = [find('L', name), find('R', name)];
    if (!l || !r) return [];
    const isFront = name === 'FrontHem';
    return [{ isFront, pair: [createPanel(l, left, isFront), createPanel(r, right, isFront)] as const }];
  });
  return (step: number, isSeated: boolean, isLying: boolean): void => {
    const kept = step > 0 ? exp(-FALL_RATE * step) : 0;
    for (const { pair, isFront } of panels) {
      const [one, other] = pair;
      if (isLying && isFront) {
        // When someone lies down, the front of the cloth sinks onto their legs.
        for (const panel of pair) panel.angle = panel.onLeg();
      } else {
        const [a, b] = [one.lifted(isSeated), other.lifted(isSeated)];
        one.angle = max(a, PULL_ACROSS * b, kept * one.angle);
        other.angle = max(b, PULL_ACROSS * a, kept * other.angle);
      }
      for (const panel of pair) panel.hang(isSeated);
    }
  };
}
