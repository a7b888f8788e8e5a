import { Frustum, Matrix4, type Object3D, Sphere, Vector3 } from 'three';
import type { SceneAvatars } from '../avatars/sceneAvatars.ts';
import type { RoomCamera } from '../camera/roomCamera.ts';
import type { DenMirror } from '../denRoom.ts';

/** A reflection is a second drawing of the room: only the nearest of the mirrors that one looks into have it. */
const MOST = 2;
const WITHIN = 9;
const RADIUS = 1;

type MirrorsOptions = {
  readonly camera: RoomCamera;
  readonly avatars: Pick<SceneAvatars, 'setMirrored'>;
  readonly mirrors: () => readonly DenMirror[];
};

/** Decides which of a den's mirrors reflect. */
export function createMirrors({ camera: rig, avatars, mirrors }: MirrorsOptions) {
  const { camera } = rig;
  const known = new WeakSet<Object3D>();
  const frustum = new Frustum();
  const matrix = new Matrix4();
  const at = new Vector3();
  const facing = new Vector3();
  const toCamera = new Vector3();
  const sphere = new Sphere(at, RADIUS);

  /** People see their whole selves in a mirror, and no names. */
  function prepare(reflector: Object3D): void {
    if (known.has(reflector)) return;
    known.add(reflector);
    const draw = reflector.onBeforeRender;
    reflector.onBeforeRender = function (...args) {
      avatars.setMirrored(true);
      try {
        draw.apply(this, args);
      } finally {
        avatars.setMirrored(false);
      }
    };
  }
  /** Metres to a mirror that one looks into; infinite for the others. */
  function distanceTo({ fallback }: DenMirror): number {
    fallback.getWorldPosition(at);
    toCamera.subVectors(camera.position, at);
    const distance = toCamera.length();
    facing.set(0, 0, 1).transformDirection(fallback.matrixWorld);
    const isFacing = facing.dot(toCamera) > 0.05 * distance;
    return distance < WITHIN && isFacing && frustum.intersectsSphere(sphere)
      ? distance
      : Number.POSITIVE_INFINITY;
  }

  return {
    update(): void {
      const all = mirrors();
      if (all.length === 0) return;
      frustum.setFromProjectionMatrix(
        matrix.multiplyMatrices(camera.projectionMatrix, camera.matrixWorldInverse),
      );
      const distances = all.map(mirror =>
        rig.view === 'follow' ? distanceTo(mirror) : Number.POSITIVE_INFINITY,
      );
      for (const [index, { reflector, fallback }] of all.entries()) {
        const own = distances[index] ?? Number.POSITIVE_INFINITY;
        const nearer = distances.filter((other, at) => other < own || (other === own && at < index)).length;
        reflector.visible = Number.isFinite(own) && nearer < MOST;
        fallback.visible = !reflector.visible;
        if (reflector.visible) prepare(reflector);
      }
    },
  };
}
