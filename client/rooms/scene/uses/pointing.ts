/*
 * Casts a ray from the camera into the room and reports the nearest den thing, television or seat
 * that nothing covers. `aim` or `aimAhead` must run before `find`, because they set the one ray
 * that all the tests share. The returned ray is that same object, so the next aim overwrites it.
 */
import { Mesh, type Object3D, type Ray, Raycaster, type Scene, SkinnedMesh, Vector2 } from 'three';
import { getMaterials } from '#scene/models.ts';
import type { SceneAvatars } from '../avatars/sceneAvatars.ts';
import type { RoomCamera } from '../camera/roomCamera.ts';
import type { DenMarks } from '../denRoom.ts';
import type { SeatMarkers } from '../movement/seatMarkers.ts';
import type { Television } from '../television/television.ts';
import type { Viewport } from '../view/viewport.ts';

type Pointed =
  | { readonly kind: 'den'; readonly marks: DenMarks }
  | { readonly kind: 'tv' }
  | { readonly kind: 'seat'; readonly seat: number };

type PointingOptions = {
  readonly scene: Scene;
  readonly camera: RoomCamera;
  readonly viewport: Viewport;
  readonly avatars: SceneAvatars;
  readonly markers: SeatMarkers;
  readonly television: Television;
};

/**
 * A mark counts by its presence, not its value, so `denDoor: 0` still marks the door in wall 0.
 */
const MARKS: readonly (keyof DenMarks)[] = [
  'denAction',
  'denMusic',
  'denMemories',
  'denDashboard',
  'denDoor',
];
const isMarked = ({ userData }: Object3D) => MARKS.some(mark => mark in userData);
/**
 * True for meshes that hide what is behind them, unlike light, shadows and glass. People are checked separately by their
 * size, which is much faster.
 */
const isSolid = (mesh: Mesh) =>
  !(mesh instanceof SkinnedMesh) && getMaterials(mesh).some(({ depthWrite }) => depthWrite);

/** Finds the usable thing under the pointer. Everything else in the room can hide it. */
export function createPointing(options: PointingOptions) {
  const { scene, camera, viewport, avatars, markers, television } = options;
  const caster = new Raycaster();
  const pointer = new Vector2();
  const { ray } = caster;

  function findNearest(meshes: readonly Object3D[], within = Number.POSITIVE_INFINITY) {
    // The caster keeps `far` between calls, so it is set each time; otherwise the short range of a
    // cover test would limit the next search.
    caster.far = within;
    return caster.intersectObjects([...meshes], false)[0];
  }
  // The margin of 0.01 stops a surface that touches the thing from hiding it: for a thing at 4, a
  // solid at 3.995 is ignored and one at 3.9 covers it. A nearer person settles the answer without
  // testing the solids.
  function isCovered(distance: number, solids: readonly Mesh[]): boolean {
    const person = avatars.pick(ray);
    return (
      (person !== null && person.distance < distance) || findNearest(solids, distance - 0.01) !== undefined
    );
  }

  return {
    aim(clientX: number, clientY: number): Ray {
      viewport.setPointer(pointer, clientX, clientY);
      caster.setFromCamera(pointer, camera.camera);
      return ray;
    },
    aimAhead(): Ray {
      caster.setFromCamera(pointer.set(0, 0), camera.camera);
      return ray;
    },
    /** Returns the usable thing on the ray, or null. */
    find(): Pointed | null {
      const marked: Mesh[] = [];
      const solids: Mesh[] = [];
      scene.traverseVisible(node => {
        if (!(node instanceof Mesh)) return;
        if (isMarked(node)) marked.push(node);
        else if (isSolid(node) && !television.faces.includes(node)) solids.push(node);
      });
      // Raycasting ignores `visible`, so faces with a hidden parent are removed here.
      const thing = findNearest([...marked, ...television.faces.filter(({ parent }) => parent?.visible)]);
      const seat = markers.pick(ray, viewport.pixel());
      const distance = Math.min(
        thing?.distance ?? Number.POSITIVE_INFINITY,
        seat?.distance ?? Number.POSITIVE_INFINITY,
      );
      if (!Number.isFinite(distance) || isCovered(distance, solids)) return null;
      // `Math.min` returns one of its inputs unchanged, so exact equality is reliable. On a tie
      // the seat wins.
      if (seat && seat.distance === distance) return { kind: 'seat', seat: seat.seat };
      if (!thing) return null;
      return isMarked(thing.object) ? { kind: 'den', marks: thing.object.userData } : { kind: 'tv' };
    },
  };
}

export type Pointing = ReturnType<typeof createPointing>;
