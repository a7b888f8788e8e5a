import { type Object3D, type Ray, Raycaster } from 'three';
import type { BoardPick } from './play.ts';

const picks = new WeakMap<Object3D, BoardPick>();
const caster = new Raycaster();

export function setPick(object: Object3D, pick: BoardPick): void {
  picks.set(object, pick);
}

function findPick(object: Object3D | null): BoardPick | null {
  return object === null ? null : (picks.get(object) ?? findPick(object.parent));
}

/** Returns the first part of the board that a ray hits. Includes invisible objects, because they exist to be clicked. */
export function pickAt(root: Object3D, ray: Ray): BoardPick | null {
  root.updateWorldMatrix(true, true);
  caster.ray.copy(ray);
  for (const { object } of caster.intersectObject(root)) {
    const pick = findPick(object);
    if (pick !== null) return pick;
  }
  return null;
}
