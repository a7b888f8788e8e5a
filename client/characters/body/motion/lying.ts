import { type Object3D, Vector3 } from 'three';

const ahead = new Vector3();

/** Returns whether a body lies on its back. Rooms tilt people to lay them down. */
export const isOnBack = (body: Object3D): boolean => body.getWorldDirection(ahead).y > 0.7;
