import {
  Box3,
  BoxGeometry,
  type BufferGeometry,
  ConeGeometry,
  CylinderGeometry,
  Group,
  MeshStandardMaterial,
  type Object3D,
  Quaternion,
  SphereGeometry,
  TorusGeometry,
  Vector3,
} from 'three';
import type { CharacterAppearance } from '#contract/people/character.ts';
import { createCache } from '#scene/cacheByKey.ts';
import { createPieceBuilder, withBeads } from '#scene/pieces.ts';
import { ACCESSORY_PAINTS, type AccessoryPieces, type ShapeName } from './accessoryPieces.ts';
import type { AttachFrames } from './attachFrames.ts';
import { BACK_ITEMS } from './backItems.ts';
import { FACE_ITEMS } from './faceItems.ts';
import { HEAD_ITEMS } from './headItems.ts';
import { HELD_ITEMS_MADE, TABLET_PIECES } from './heldItems.ts';
import { createDents, type Press, pressHead } from './press.ts';

const ACCESSORY_SHAPES: Readonly<Record<ShapeName, () => BufferGeometry>> = {
  sphere: () => new SphereGeometry(1, 20, 13),
  bead: () => new SphereGeometry(1, 10, 7),
  hemi: () => new SphereGeometry(1, 36, 12, 0, 2 * Math.PI, 0, Math.PI / 2),
  cone: () => new ConeGeometry(1, 1, 24),
  cyl: () => new CylinderGeometry(1, 1, 1, 28),
  torus: () => new TorusGeometry(1, 0.18, 10, 32),
  ring: () => new TorusGeometry(1, 0.09, 8, 32),
  box: () => new BoxGeometry(1, 1, 1),
  arc: () => new TorusGeometry(1, 0.08, 8, 24, Math.PI),
};

/** Spheres smaller than this are built from the shape `bead`, which has fewer vertices. In the item's own units. */
const BEAD = 0.2;

const allAround = (size: number) => new Vector3(size, size, size);

/** A standing body, with the joints that items are attached to. */
export type DressedBody = {
  readonly root: Object3D;
  readonly head: Object3D;
  readonly chest: Object3D;
  readonly hand: Object3D;
  readonly handSize: number;
  /** Height of the body's highest point above the root. */
  readonly topHeight: number;
  readonly frames: AttachFrames;
};

type Mount = {
  readonly bone: Object3D;
  /** Where the item is attached, in the root's coordinates. */
  readonly point: Vector3;
  readonly size: Vector3;
};

type Item = {
  /** Items with the same name share their geometries. */
  readonly name: string;
  readonly pieces: AccessoryPieces;
  readonly press?: Press | undefined;
  /**
   * The part of the item at this height above the hand must clear the head, so the item is scaled up if
   * necessary. In the item's own units.
   */
  readonly overhead?: number | undefined;
  readonly color: string;
};

const getItems = (look: CharacterAppearance): Record<'head' | 'face' | 'back' | 'held', Item> => {
  const nothing = { pieces: [] };
  return {
    head: { name: `h${look.headItem}`, color: look.headColor, ...(HEAD_ITEMS[look.headItem] ?? nothing) },
    face: { name: `f${look.faceItem}`, color: look.faceColor, ...(FACE_ITEMS[look.faceItem] ?? nothing) },
    back: { name: `b${look.backItem}`, color: look.backColor, ...(BACK_ITEMS[look.backItem] ?? nothing) },
    held: {
      name: `held${look.heldItem}`,
      color: look.heldColor,
      ...(HELD_ITEMS_MADE[look.heldItem] ?? nothing),
    },
  };
};
const TABLET: Item = { name: 'room-tablet', pieces: TABLET_PIECES, color: '#566b92' };

/** Key for the shape of a body. If two bodies have the same key, an item presses their hair in the same way. */
const getShapeKey = (look: CharacterAppearance): string =>
  [
    ...[look.family, look.look, look.body, look.head, look.top, look.bottom, look.shoes],
    ...[look.build, look.chest, look.hips, look.glutes],
  ].join();

type Worn = {
  readonly items: readonly Group[];
  readonly tail?: Group | undefined;
  /** Geometries of the body that were changed to fit under the item. They are disposed when the item is taken off. */
  readonly pressed: readonly BufferGeometry[];
  /** Heights above the root: the top of the highest item, and the top of the hat. */
  readonly top: number;
  readonly hat: number;
};
const NOTHING: Worn = { items: [], pressed: [], top: 0, hat: 0 };

export type AccessoryKit = ReturnType<typeof createAccessoryKit>;

/**
 * Creates worn and held items. Items with the same name share their geometries, and items with the
 * same colour share a material.
 */
export function createAccessoryKit() {
  const builder = createPieceBuilder(ACCESSORY_SHAPES);
  const materials = createCache<string, MeshStandardMaterial>();
  const dents = createDents();

  const getMaterial = (color: string) =>
    materials.get(color, () => new MeshStandardMaterial({ color, roughness: 0.65 }));

  const make = ({ name, pieces, color }: Item): Group =>
    new Group().add(
      ...builder.build(name, withBeads(pieces, BEAD), paint =>
        getMaterial(paint === 'main' ? color : ACCESSORY_PAINTS[paint]),
      ),
    );

  /** Attaches an item to a bone, facing the same way as the root. */
  function mount(item: Group, root: Object3D, { bone, point, size }: Mount): Group {
    root.updateWorldMatrix(true, true);
    item.quaternion.copy(bone.getWorldQuaternion(new Quaternion()).invert());
    item.quaternion.multiply(root.getWorldQuaternion(new Quaternion()));
    item.position.copy(bone.worldToLocal(root.localToWorld(point.clone())));
    item.scale.copy(size).divideScalar(bone.getWorldScale(new Vector3()).x || 1);
    bone.add(item);
    return item;
  }

  const getPosition = (root: Object3D, bone: Object3D) =>
    root.worldToLocal(bone.getWorldPosition(new Vector3()));

  return {
    /** Returns functions that create the geometries of an appearance's items in advance, one item each. */
    steps: (look: CharacterAppearance): (() => unknown)[] =>
      [...Object.values(getItems(look)), TABLET]
        .filter(({ pieces }) => pieces.length > 0)
        .map(item => () => make(item)),
    /** Key for the items that have to be fitted to this head, which is slow. Empty if there are none. */
    getFittingKey(look: CharacterAppearance): string {
      const { head, face } = getItems(look);
      const fitted = [head, face].flatMap(({ name, press }) => (press ? [name] : []));
      return fitted.length > 0 ? [...fitted, getShapeKey(look)].join() : '';
    },
    /** Puts on the items for head, face and back. */
    attach({ root, head, chest, frames }: DressedBody, look: CharacterAppearance): Worn {
      root.updateWorldMatrix(true, true);
      const joint = getPosition(root, head);
      const items = getItems(look);
      const attachItem = (item: Item, on: Object3D, frame: AttachFrames['headFrame']): Worn => {
        const { pieces, press } = item;
        if (pieces.length === 0) return NOTHING;
        const point = joint.clone().add(new Vector3(...frame.offset));
        const size = new Vector3(frame.wide ?? 1, frame.high ?? 1, 1).multiplyScalar(frame.radius);
        const worn = mount(make(item), root, { bone: on, point, size });
        worn.rotateX(frame.tilt ?? 0);
        const givesWay = press && !(frames.isHairless && 'room' in press && press.onlyHair);
        const name = `${item.name} ${getShapeKey(look)}`;
        const pressed = givesWay ? pressHead({ root, head, worn }, press, name, dents) : [];
        const { max } = new Box3().setFromObject(worn);
        const { y: top } = root.worldToLocal(max);
        return { items: [worn], pressed, top, hat: item === items.head ? top : 0 };
      };
      const parts = [
        attachItem(items.head, head, frames.headFrame),
        attachItem(items.face, head, items.face.press ? frames.mouthFrame : frames.faceFrame),
        attachItem(items.back, chest, frames.backFrame),
      ];
      return {
        items: parts.flatMap(({ items }) => items),
        tail: BACK_ITEMS[look.backItem]?.isTail && parts[2]?.items[0],
        pressed: parts.flatMap(({ pressed }) => pressed),
        top: Math.max(...parts.map(({ top }) => top)),
        hat: Math.max(...parts.map(({ hat }) => hat)),
      };
    },
    /** Puts an item into the right hand. Put on worn items first: some held items have to clear the hat. */
    attachHeld(body: DressedBody, look: CharacterAppearance): Group | null {
      const { root, head, hand, handSize, frames } = body;
      const { held } = getItems(look);
      if (held.pieces.length === 0) return null;
      const item = make(held);
      const wrist = getPosition(root, hand);
      if (!held.overhead) return mount(item, root, { bone: hand, point: wrist, size: allAround(handSize) });
      const size = Math.max(handSize, (body.topHeight - wrist.y) / held.overhead);
      const middle = getPosition(root, head).add(new Vector3(...frames.headFrame.offset));
      mount(item, root, { bone: hand, point: wrist, size: allAround(size) });
      // Tilt the item outwards just far enough to clear the head.
      const passes = Math.hypot(wrist.x, wrist.z + 0.5 * size);
      const room = 1.25 * frames.headFrame.radius - passes;
      item.rotateZ(Math.max(0, Math.atan2(room, middle.y - wrist.y)));
      return item;
    },
    attachTablet({ root, hand, handSize }: DressedBody): Group {
      const tablet = make(TABLET);
      tablet.name = 'personal-tablet';
      return mount(tablet, root, { bone: hand, point: getPosition(root, hand), size: allAround(handSize) });
    },
    dispose(): void {
      builder.dispose();
      materials.dispose();
    },
  };
}
