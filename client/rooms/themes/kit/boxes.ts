/*
 * Adds one box to the kit for each row of a table, so that simple furniture can be listed as data.
 */
import type { Group } from 'three';
import type { Triple } from '#scene/pieces.ts';
import type { RoomKit } from './roomKit.ts';

export type BoxRow = readonly [size: Triple, at: Triple, color: string, radius?: number];

export function addBoxes(kit: RoomKit, rows: readonly BoxRow[], parent?: Group, soft = false): void {
  for (const [size, at, color, radius] of rows) kit.box(size, at, color, radius, parent, soft);
}
/**
 * Sets the kit's last flag, as the ceiling strips do, and takes no parent group.
 */
export function addLights(kit: RoomKit, rows: readonly BoxRow[]): void {
  for (const [size, at, color, radius] of rows) kit.box(size, at, color, radius, undefined, false, true);
}
