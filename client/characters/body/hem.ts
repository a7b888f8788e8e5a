import { type Object3D, Vector3 } from 'three';
import { isOnBack } from './lying.ts';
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
function panelOf(hinge: Object3D, { upper, lower, foot }: Leg) {
  const end = hinge.children[0]?.position ?? new Vector3(0, -1, 0);
  const out = sign(hinge.position.z);
  const length = hypot(end.y, end.z);
  const lean = atan2(out * end.z, -end.y);
  // Hinges stand as high over the hip as a thigh is thick.
  const { y: height } = hinge.position;
  const thick = height - upper.position.y;
  const thigh = lower.position.length();
  const shin = foot.position.length();
  const onThigh = min(1, length / thigh);
  const onShin = min(1, max(0, length - thigh) / shin);
  // Legs that do not reach out of the cloth cannot carry it: the feet of somebody who sits come through below it.
  const isCarried = out * hinge.position.z + length < 1.3 * (thigh + shin);
  const at = new Vector3();

  /** How far out the cloth must hang to lie on a leg that is at this place. */
  const over = ({ y, z }: Vector3) => {
    const ahead = out * (z - hinge.position.z);
    const below = height - y;
    return atan2(ahead, below) + asin(min(1, thick / hypot(ahead, below)));
  };
  /** How far it is from its place at rest when it touches the leg; below 0 inwards. */
  function onLeg(): number {
    at.copy(lower.position).multiplyScalar(onThigh).applyQuaternion(upper.quaternion).add(upper.position);
    let angle = over(at);
    if (onShin > 0) {
      at.copy(foot.position).multiplyScalar(onShin).applyQuaternion(lower.quaternion).add(lower.position);
      angle = max(angle, over(at.applyQuaternion(upper.quaternion).add(upper.position)));
    }
    return min(MOST, angle - lean);
  }
  return {
    /** How far out it hangs, in radians from its place at rest. */
    angle: 0,
    onLeg,
    lifted: () => (isCarried ? max(0, onLeg()) : 0),
    /** Takes its angle. `isSatOn`: it ends on the seat. */
    hang(isSatOn: boolean): void {
      const { angle } = this;
      hinge.rotation.x = -out * angle;
      const raised = sin(max(0, min(angle, PI / 2)));
      hinge.position.y = height + ARCH * thick * raised;
      hinge.scale.x = 1 + SPREAD * raised;
      hinge.scale.y = isSatOn ? min(1, (HIPS_OVER_SEAT + thick) / length) : 1;
    },
  };
}

type HemOptions = {
  /** Who wears it, in the world. */
  readonly body: Object3D;
  readonly find: (side: 'L' | 'R', hinge: 'FrontHem' | 'BackHem') => Object3D | undefined;
  readonly left: Leg;
  readonly right: Leg;
};

/**
 * Hangs skirts, coats and long tops around both legs: a closed ring of cloth that swings out only as far as a leg pushes
 * it from inside. To be called once the legs have their pose, with the seconds that have passed.
 */
export function createHem({ body, find, left, right }: HemOptions) {
  const panels = (['FrontHem', 'BackHem'] as const).flatMap(name => {
    const [l, r] = [find('L', name), find('R', name)];
    if (!l || !r) return [];
    return [{ isBack: name === 'BackHem', pair: [panelOf(l, left), panelOf(r, right)] as const }];
  });
  return (step: number, isSeated: boolean): void => {
    const kept = step > 0 ? exp(-FALLING * step) : 0;
    const isLying = isOnBack(body);
    for (const { pair, isBack } of panels) {
      const [one, other] = pair;
      if (isLying && !isBack) {
        // It sinks onto the legs.
        for (const panel of pair) panel.angle = panel.onLeg();
      } else {
        const [a, b] = [one.lifted(), other.lifted()];
        one.angle = max(a, TAUT * b, kept * one.angle);
        other.angle = max(b, TAUT * a, kept * other.angle);
      }
      for (const panel of pair) panel.hang(isSeated && isBack);
    }
  };
}
