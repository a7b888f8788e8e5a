import type { Group } from 'three';
import type { Triple } from '#scene/pieces.ts';
import type { RoomKit } from './roomKit.ts';

/** A box as one row of a list. */
export type BoxRow = readonly [size: Triple, at: Triple, color: string, radius?: number];

/** Puts many boxes at once, into a piece of furniture or into the room. */
export function addBoxes(kit: RoomKit, rows: readonly BoxRow[], parent?: Group, soft = false): void {
  for (const [size, at, color, radius] of rows) kit.box(size, at, color, radius, parent, soft);
}
/** The same for what shines. */
export function addLights(kit: RoomKit, rows: readonly BoxRow[], parent?: Group): void {
  for (const [size, at, color, radius] of rows) kit.box(size, at, color, radius, parent, false, true);
}
