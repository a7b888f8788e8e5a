import { type Group, type Material, type Mesh, PlaneGeometry } from 'three';
import type { Triple } from '#scene/pieces.ts';
import type { RoomKit } from './roomKit.ts';

export const FACING_UP: Triple = [-Math.PI / 2, 0, 0];
export const FACING_DOWN: Triple = [Math.PI / 2, 0, 0];

/** Sheets are cut so finely that they can take the shade of what stands before them. */
const CELL = 0.45;

type Sheet = {
  readonly size: readonly [width: number, height: number];
  readonly material: Material;
  readonly at: Triple;
  /** Which way it faces: +z, unless it is turned. */
  readonly turn?: Triple;
  readonly parent?: Group;
};

/** A flat face: a floor, a wall, a ceiling or a picture. It throws no shadow. */
export function addSheet(kit: RoomKit, { size, material, at, turn = [0, 0, 0], parent }: Sheet): Mesh {
  const [width, height] = size;
  const shape = new PlaneGeometry(width, height, Math.ceil(width / CELL), Math.ceil(height / CELL));
  const sheet = kit.mesh(kit.track(shape), material, at, parent);
  sheet.rotation.set(...turn);
  sheet.castShadow = false;
  return sheet;
}
