import { type Object3D, Vector3 } from 'three';

type StandingHead = {
  readonly root: Object3D;
  readonly head: Object3D;
  /** Heights above the root of a standing body: of the head with its hair, and of what is worn on it. */
  readonly topHeight: number;
  readonly hatHeight: number;
};

/**
 * Measures the head of a standing body. Returns a function that finds the top of the head in any
 * pose, in world coordinates.
 */
export function trackHeadTop({ root, head, topHeight, hatHeight }: StandingHead) {
  root.updateWorldMatrix(true, true);
  const joint = root.worldToLocal(head.getWorldPosition(new Vector3()));
  const radius = (topHeight - joint.y) / 2;
  const fromHead = (height: number) =>
    head.worldToLocal(root.localToWorld(joint.clone().setY(Math.max(joint.y, height))));
  const middle = fromHead(joint.y + radius);
  const tip = fromHead(Math.max(topHeight, hatHeight));
  const high = new Vector3();
  return (into: Vector3): Vector3 => {
    head.updateWorldMatrix(true, false);
    high.copy(tip).applyMatrix4(head.matrixWorld);
    into.copy(middle).applyMatrix4(head.matrixWorld);
    into.y = Math.max(into.y + radius, high.y);
    return into;
  };
}
