import { type Object3D, Vector3 } from 'three';
import { HIPS_OVER_SEAT } from './seatedLegs.ts';

const { asin, atan2, exp, hypot, max, min, PI, sign, sin } = Math;

/** Radians: cloth does not fold farther up over a raised thigh. */
const MOST = 1.9;
/** How much of what lifts the cloth on one side is felt on the other. */
const TAUT = 0.5;
/** How fast lifted cloth falls: the logarithm of its height sinks by this every second. */
const FALLING = 14;

/** Over a raised thigh the cloth, which is round, needs this much more room: a share of the thigh's thickness. */
const ARCH = 0.5;
const SPREAD = 0.15;

/** Beside each other; all three in the frame of the hips. */
type Leg = { readonly upper: Object3D; readonly lower: Object3D; readonly foot: Object3D };

/** A strip of cloth before or behind one leg. It hangs from its hinge; the node below that is where it ends. */
function panelOf(hinge: Object3D, { upper, lower, foot }: Leg, isBack: boolean) {
  const end = hinge.children[0]?.position ?? new Vector3(0, -1, 0);
  const out = sign(hinge.position.z);
  const length = hypot(end.y, end.z);
  const lean = atan2(out * end.z, -end.y);
  // Hinges stand as high over the hip as a thigh is thick.
  const { y: height } = hinge.position;
  const thick = height - upper.position.y;
  const thigh = lower.position.length();
  const leg = thigh + foot.position.length();
  // Legs that do not reach out of the cloth cannot carry it: the feet of somebody who sits come through below it.
  const isShort = out * hinge.position.z + length > 1.3 * leg;
  const onThigh = min(1, length / thigh);
  const onShin = min(1, max(0, length - thigh) / (leg - thigh));
  const at = new Vector3();

  /** How far out the cloth must hang to lie on a leg that is at this place. */
  const over = ({ y, z }: Vector3) => {
    const ahead = out * (z - hinge.position.z);
    const below = height - y;
    return atan2(ahead, below) + asin(min(1, thick / hypot(ahead, below)));
  };
  return {
    /** By how much the leg lifts the cloth, in radians. */
    lifted(): number {
      if (isShort) return 0;
      at.copy(lower.position).multiplyScalar(onThigh).applyQuaternion(upper.quaternion).add(upper.position);
      let angle = over(at);
      if (onShin > 0) {
        at.copy(foot.position).multiplyScalar(onShin).applyQuaternion(lower.quaternion).add(lower.position);
        angle = max(angle, over(at.applyQuaternion(upper.quaternion).add(upper.position)));
      }
      return min(MOST, max(0, angle - lean));
    },
    /** Lifts the cloth by an angle. What hangs at the back of somebody who sits ends on the seat. */
    hang(angle: number, isSeated: boolean): void {
      hinge.rotation.x = -out * angle;
      const raised = sin(min(angle, PI / 2));
      hinge.position.y = height + ARCH * thick * raised;
      hinge.scale.x = 1 + SPREAD * raised;
      hinge.scale.y = isSeated && isBack ? min(1, (HIPS_OVER_SEAT + thick) / length) : 1;
    },
  };
}

type HemOptions = {
  readonly find: (side: 'L' | 'R', hinge: 'FrontHem' | 'BackHem') => Object3D | undefined;
  readonly left: Leg;
  readonly right: Leg;
};

/**
 * Hangs skirts, coats and long tops around both legs: a closed ring of cloth that swings out only as far as a leg pushes
 * it from inside. To be called once the legs have their pose, with the seconds that have passed.
 */
export function createHem({ find, left, right }: HemOptions): (step: number, isSeated: boolean) => void {
  const pairs = (['FrontHem', 'BackHem'] as const).flatMap(name => {
    const [l, r] = [find('L', name), find('R', name)];
    const isBack = name === 'BackHem';
    return l && r
      ? [{ left: panelOf(l, left, isBack), right: panelOf(r, right, isBack), lift: { left: 0, right: 0 } }]
      : [];
  });
  return (step, isSeated) => {
    const kept = step > 0 ? exp(-FALLING * step) : 0;
    for (const { left, right, lift } of pairs) {
      const [l, r] = [left.lifted(), right.lifted()];
      lift.left = max(l, TAUT * r, kept * lift.left);
      lift.right = max(r, TAUT * l, kept * lift.right);
      left.hang(lift.left, isSeated);
      right.hang(lift.right, isSeated);
    }
  };
}
