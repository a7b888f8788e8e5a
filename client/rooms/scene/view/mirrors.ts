/*
 * Chooses on each update which mirrors reflect and which show their plain fallback. A first pass
 * measures the distance to each mirror and keeps the two smallest, and a second pass switches the
 * mirrors by that limit. When a mirror first reflects, its render hook is wrapped, so that the
 * avatars know when a reflection is being drawn.
 */
import { Frustum, Matrix4, type Object3D, Sphere, Vector3 } from 'three';
import type { SceneAvatars } from '../avatars/sceneAvatars.ts';
import type { RoomCamera } from '../camera/roomCamera.ts';
import type { DenMirror } from '../denRoom.ts';

const WITHIN = 9;
const RADIUS = 1;

type MirrorsOptions = {
  readonly camera: RoomCamera;
  readonly avatars: Pick<SceneAvatars, 'setMirrored'>;
  readonly mirrors: () => readonly DenMirror[];
};

/** Makes the two nearest mirrors in view reflect. The others are plain, because each reflection renders the room again. */
export function createMirrors({ camera: rig, avatars, mirrors }: MirrorsOptions) {
  const { camera } = rig;
  const known = new WeakSet<Object3D>();
  const frustum = new Frustum();
  const matrix = new Matrix4();
  const at = new Vector3();
  const facing = new Vector3();
  const toCamera = new Vector3();
  // Shares the vector `at`, so `getDistance` moves the sphere by writing the mirror's position
  // there.
  const sphere = new Sphere(at, RADIUS);

  /** Makes a mirror show people's whole bodies, but no names. */
  function prepare(reflector: Object3D): void {
    // Without this check, each update would wrap the hook once more around itself.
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
  /** Returns the distance to a mirror that the camera looks into; infinite for all others. */
  function getDistance({ fallback }: DenMirror): number {
    // Also updates `matrixWorld`, which the direction below is read from.
    fallback.getWorldPosition(at);
    toCamera.subVectors(camera.position, at);
    const distance = toCamera.length();
    facing.set(0, 0, 1).transformDirection(fallback.matrixWorld);
    // `toCamera` isn't normalized, so the limit grows with the distance: at 4 metres, the camera
    // must be over 0.2 in front of the mirror's plane.
    const isFacing = facing.dot(toCamera) > 0.05 * distance;
    const isInView = rig.view === 'follow' && distance < WITHIN && isFacing;
    return isInView && frustum.intersectsSphere(sphere) ? distance : Number.POSITIVE_INFINITY;
  }

  function show({ reflector, fallback }: DenMirror, isReflecting: boolean): void {
    reflector.visible = isReflecting;
    fallback.visible = !isReflecting;
    if (isReflecting) prepare(reflector);
  }

  return {
    update(): void {
      frustum.setFromProjectionMatrix(
        matrix.multiplyMatrices(camera.projectionMatrix, camera.matrixWorldInverse),
      );
      let nearest = Number.POSITIVE_INFINITY;
      let second = Number.POSITIVE_INFINITY;
      for (const mirror of mirrors()) {
        const distance = getDistance(mirror);
        // Must run before `nearest` changes. Distances of 5, 3 and 4 give a `second` of infinity,
        // 5 and 4.
        second = Math.min(second, Math.max(nearest, distance));
        nearest = Math.min(nearest, distance);
      }
      for (const mirror of mirrors()) {
        const distance = getDistance(mirror);
        // With fewer than two mirrors in view, `second` stays infinite, and the first condition
        // alone would let all mirrors through.
        show(mirror, distance <= second && distance < WITHIN);
      }
    },
  };
}
