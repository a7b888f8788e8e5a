import { type Object3D, type Ray, Raycaster } from 'three';
import type { ChessMove } from '#contract/places/tableGames.ts';

/** What a part of a board stands for: a square or a point by its number, the bar, the tray, or a piece to promote to. */
export type Pick = number | 'bar' | 'off' | NonNullable<ChessMove['promotion']>;

const picks = new WeakMap<Object3D, Pick>();
const caster = new Raycaster();

export function setPick(object: Object3D, pick: Pick): void {
  picks.set(object, pick);
}

function pickOf(object: Object3D | null): Pick | null {
  return object === null ? null : (picks.get(object) ?? pickOf(object.parent));
}

/** What a ray meets first that stands for something. Hidden things count: they are there to be hit. */
export function pickAt(root: Object3D, ray: Ray): Pick | null {
  root.updateWorldMatrix(true, true);
  caster.ray.copy(ray);
  for (const { object } of caster.intersectObject(root)) {
    const pick = pickOf(object);
    if (pick !== null) return pick;
  }
  return null;
}
