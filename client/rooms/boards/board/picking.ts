import { type Object3D, type Ray, Raycaster } from 'three';
import type { BoardPick } from './play.ts';

const picks = new WeakMap<Object3D, BoardPick>();
const caster = new Raycaster();

/** Says what an object on a board stands for. */
export function setPick(object: Object3D, pick: BoardPick): void {
  picks.set(object, pick);
}

function pickOf(object: Object3D | null): BoardPick | null {
  return object === null ? null : (picks.get(object) ?? pickOf(object.parent));
}

/** What a ray meets first that stands for something. Hidden things count: they are there to be hit. */
export function pickAt(root: Object3D, ray: Ray): BoardPick | null {
  root.updateWorldMatrix(true, true);
  caster.ray.copy(ray);
  for (const { object } of caster.intersectObject(root)) {
    const pick = pickOf(object);
    if (pick !== null) return pick;
  }
  return null;
}
