import { type Group, type Material, type Mesh, PlaneGeometry } from 'three';
import type { Triple } from '#scene/pieces.ts';
import type { RoomKit } from './roomKit.ts';

export const FACING_UP: Triple = [-Math.PI / 2, 0, 0];
export const FACING_DOWN: Triple = [Math.PI / 2, 0, 0];

/** Size of a sheet's cells in metres. Their vertices store the ambient occlusion of objects in front of the sheet. */
const CELL = 0.45;

type Sheet = {
  readonly size: readonly [width: number, height: number];
  readonly material: Material;
  readonly at: Triple;
  /** The rotation. By default, the sheet faces +z. */
  readonly turn?: Triple;
  readonly parent?: Group;
};

/** Adds a flat surface, such as a floor, wall, ceiling or picture. It doesn't cast a shadow. */
export function addSheet(kit: RoomKit, { size, material, at, turn = [0, 0, 0], parent }: Sheet): Mesh {
  const [width, height] = size;
  const shape = new PlaneGeometry(width, height, Math.ceil(width / CELL), Math.ceil(height / CELL));
  const sheet = kit.mesh(kit.track(shape), material, at, parent);
  sheet.rotation.set(...turn);
  sheet.castShadow = false;
  return sheet;
}
