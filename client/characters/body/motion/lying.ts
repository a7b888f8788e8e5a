import { type Object3D, Vector3 } from 'three';

const ahead = new Vector3();

/** Whether a body lies on its back. Rooms lay people down by tilting them. */
export const isOnBack = (body: Object3D): boolean => body.getWorldDirection(ahead).y > 0.7;
