import { type Object3D, Quaternion, Vector3 } from 'three';

/** Bones point along their own +y to the next joint. Directions, rotations and positions here are in world coordinates. */

const current = new Quaternion();
const turn = new Quaternion();
const parentTurn = new Quaternion();
const along = new Vector3();

const boneDirection = (bone: Object3D, into: Vector3): Vector3 =>
  into.set(0, 1, 0).applyQuaternion(bone.getWorldQuaternion(current));

export function setWorldRotation(bone: Object3D, rotation: Quaternion): void {
  if (bone.parent)
    bone.quaternion.copy(bone.parent.getWorldQuaternion(parentTurn).invert()).multiply(rotation);
  else bone.quaternion.copy(rotation);
}

/** Turns a bone by the smallest angle that makes it point in a direction, which must be normalised. */
export function aimBone(bone: Object3D, direction: Vector3): void {
  turn.setFromUnitVectors(boneDirection(bone, along), direction);
  setWorldRotation(bone, turn.multiply(bone.getWorldQuaternion(current)));
}

export function setWorldPosition(bone: Object3D, place: Vector3): void {
  bone.position.copy(place);
  bone.parent?.updateWorldMatrix(true, false);
  bone.parent?.worldToLocal(bone.position);
}
