import { Bone, type BufferGeometry, Euler, Matrix4, type Object3D, SkinnedMesh, Vector3 } from 'three';
import { createRecentCache } from '#core/records/recentCache.ts';
import { getMeshes } from '#scene/models.ts';
import type { Triple } from '#scene/pieces.ts';

const { max, min, hypot } = Math;

/**
 * Cloth on the front of a sphere with radius 1. Whatever sticks out under it is pressed back to the
 * sphere. Angles in radians.
 */
export type Patch = {
  readonly wide: number;
  readonly low: number;
  readonly high: number;
};

/** Room under a worn item, around the item's own axis. Hair and ears are pressed into it. */
export type HeadRoom = {
  /** Where the item's axis is, in the same units as the item's pieces. */
  readonly at?: Triple;
  readonly turn?: Triple;
  /**
   * How far the head may reach out from the axis at each height, from bottom to top. Parts below and above aren't pressed.
   */
  readonly room: readonly (readonly [height: number, radius: number])[];
  /** Only parts of the head above this height are pressed. */
  readonly above?: number;
  /** Pressing fades out between these distances from the axis: hair hangs beside a hat instead of going under it. */
  readonly beside?: readonly [from: number, to: number];
  /** Leaves heads without hair as they are. */
  readonly onlyHair?: boolean;
  /** The item also covers the top of the head, so nothing may stick out there. */
  readonly isClosed?: boolean;
  /** Hair beside the item is pushed down below the rim. */
  readonly hasBrim?: boolean;
};

function getRoomAt(room: HeadRoom['room'], height: number): number {
  for (let next = 1; next < room.length; next += 1) {
    const [low, wide] = room[next - 1] ?? [0, 0];
    const [high, narrow] = room[next] ?? [0, 0];
    if (height >= low && height <= high) return wide + ((narrow - wide) * (height - low)) / (high - low);
  }
  return Infinity;
}

/**
 * Compresses a length so that it stays below a limit. Longer lengths stay longer than others, so layers
 * of hair keep their order.
 */
function limitSoftly(length: number, limit: number): number {
  const free = 0.94 * limit;
  return length <= free ? length : free + (limit - free) * (1 - Math.exp((free - length) / (limit - free)));
}

/** Presses a point of the head into the room. The point is relative to the axis. Returns whether it had to move. */
function pressIntoRoom(point: Vector3, press: HeadRoom): boolean {
  const { room, isClosed, hasBrim, beside: [from, to] = [1.5, 1.8] } = press;
  const [rim = 0] = room[0] ?? [];
  const [top = 0] = room.at(-1) ?? [];
  if (point.y < rim || (point.y > top && !isClosed)) return false;
  const out = hypot(point.x, point.z);
  const height = isClosed ? limitSoftly(point.y, top) : point.y;
  const allowed = getRoomAt(room, height);
  const inside = limitSoftly(out, allowed) / max(out, 1e-6);
  if (inside === 1 && height === point.y) return false;
  const beside = min(1, max(0, (out - from) / (to - from)));
  const share = inside + (1 - inside) * beside;
  const aside = hasBrim ? rim : point.y;
  point.set(point.x * share, height + (aside - height) * beside, point.z * share);
  return true;
}

/** Distance from the middle of a patch (0) to its edge (1). The patch is a squircle. */
export const patchEdge = (x: number, y: number) => (x ** 4 + y ** 4) ** 0.25;

function pressUnderPatch(point: Vector3, { wide, low, high }: Patch): boolean {
  const out = point.length();
  const yaw = Math.atan2(point.x, point.z) / wide;
  const pitch = (2 * Math.asin(point.y / out) - low - high) / (high - low);
  const edge = patchEdge(yaw, pitch);
  if (out <= 0.94 || edge >= 1) return false;
  const share = min(1, (1 - edge) / 0.12);
  point.multiplyScalar(1 + (limitSoftly(out, 1) / out - 1) * share);
  return true;
}

export type Press = HeadRoom | Patch;

type Fitting = {
  readonly root: Object3D;
  readonly head: Object3D;
  readonly worn: Object3D;
};

const PLAIN: Partial<HeadRoom> = {};

/** Suffix in the name of the bone for ponytails and buns. At rest, this bone is in the same position as the head bone. */
const TIED_HAIR = 'TiedHair';
/** Hair this far below its top stays in place when a rim pushes the top down. In head radii. */
const LOOSE_END = 3;

/** Moves tied hair down until its top is below a rim at this height. Tied hair is never dented. */
function pushUnder(rim: number, hair: readonly Vector3[]): void {
  const top = max(...hair.map(({ y }) => y));
  const drop = max(0, top - rim);
  for (const place of hair) place.y -= drop * max(0, 1 - (top - place.y) / LOOSE_END);
}

type Dent = {
  readonly vertices: readonly number[];
  readonly positions: readonly number[];
};

/** Enough for a room full of people who all wear something different. */
const MAX_DENTS = 96;

/** Caches dents, which are slow to calculate. */
export const createDents = () => createRecentCache<Dent>(MAX_DENTS).getOrCreate;
type Dents = ReturnType<typeof createDents>;

/**
 * Presses hair and other parts of a head under a worn item. Returns the changed geometries, which only this body uses.
 * `name` identifies the shape of the body and the item: dents are cached by it.
 */
export function pressHead(
  { root, head, worn }: Fitting,
  press: Press,
  name: string,
  dents: Dents,
): BufferGeometry[] {
  const { at = [0, 0, 0], turn = [0, 0, 0], above = -Infinity } = 'room' in press ? press : PLAIN;
  const pressPoint = (place: Vector3) =>
    'room' in press ? pressIntoRoom(place, press) : pressUnderPatch(place, press);
  root.updateWorldMatrix(true, true);
  const axis = new Matrix4().makeRotationFromEuler(new Euler(...turn)).setPosition(...at);
  const toAxis = axis.clone().invert();
  const toWorn = worn.matrixWorld.clone().invert();
  const point = new Vector3();
  return getMeshes(root).flatMap((mesh, nth) => {
    if (!(mesh instanceof SkinnedMesh)) return [];
    const bone = head instanceof Bone ? mesh.skeleton.bones.indexOf(head) : -1;
    const rest = mesh.skeleton.boneInverses[bone];
    if (!rest) return [];
    const tied = mesh.skeleton.bones.findIndex(({ name }) => name.endsWith(TIED_HAIR));
    const there = toWorn.clone().multiply(head.matrixWorld).multiply(rest).multiply(mesh.bindMatrix);
    const { position, skinIndex, skinWeight } = mesh.geometry.attributes;
    if (!position || !skinIndex || !skinWeight) return [];
    const dent = (): Dent => {
      const back = there.clone().invert();
      const toPlace = toAxis.clone().multiply(there);
      const vertices: number[] = [];
      const positions: number[] = [];
      const moveTo = (place: Vector3, vertex: number) => {
        place.applyMatrix4(axis).applyMatrix4(back);
        vertices.push(vertex);
        positions.push(place.x, place.y, place.z);
      };
      const tiedHair = new Map<number, Vector3>();
      for (let vertex = 0; vertex < position.count; vertex += 1) {
        const puller = skinIndex.getX(vertex);
        if (puller === tied)
          tiedHair.set(vertex, new Vector3().fromBufferAttribute(position, vertex).applyMatrix4(toPlace));
        if (puller !== bone || skinWeight.getX(vertex) < 0.5) continue;
        point.fromBufferAttribute(position, vertex).applyMatrix4(there);
        if (point.y >= above && pressPoint(point.applyMatrix4(toAxis))) moveTo(point, vertex);
      }
      if ('room' in press && press.hasBrim) {
        pushUnder(press.room[0]?.[0] ?? 0, [...tiedHair.values()]);
        tiedHair.forEach(moveTo);
      }
      return { vertices, positions };
    };
    // The pose is part of the key, because the same head can be tilted or scaled differently on another body.
    const pose = there.elements.map(value => value.toFixed(2));
    const { vertices, positions } = dents([name, nth, position.count, ...pose].join(), dent);
    if (vertices.length === 0) return [];
    const own: BufferGeometry = mesh.geometry.clone();
    const pressed = own.getAttribute('position');
    for (const [nth, vertex] of vertices.entries())
      pressed.setXYZ(
        vertex,
        positions[3 * nth] ?? 0,
        positions[3 * nth + 1] ?? 0,
        positions[3 * nth + 2] ?? 0,
      );
    mesh.geometry = own;
    return [own];
  });
}
