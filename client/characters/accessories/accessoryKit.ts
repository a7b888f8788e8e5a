import {
  BoxGeometry,
  type BufferGeometry,
  ConeGeometry,
  CylinderGeometry,
  ExtrudeGeometry,
  Group,
  MeshStandardMaterial,
  type Object3D,
  Quaternion,
  Shape,
  SphereGeometry,
  TorusGeometry,
  Vector3,
} from 'three';
import type { CharacterAppearance } from '#contract/people/character.ts';
import type { AttachFrames } from '#rules/appearance/models.ts';
import { createPieceBuilder } from '../kit/pieces.ts';
import { HELD_ITEM_PIECES, TABLET_PIECES } from './held.ts';
import { ACCESSORY_PAINTS, type AccessoryPieces, type ShapeName } from './pieces.ts';
import { BACK_ITEM_PIECES, FACE_ITEM_PIECES, HEAD_ITEM_PIECES } from './worn.ts';

function heart(): BufferGeometry {
  const outline = new Shape();
  outline.moveTo(0, -0.6);
  outline.bezierCurveTo(-1.2, 0.1, -0.5, 1, 0, 0.45);
  outline.bezierCurveTo(0.5, 1, 1.2, 0.1, 0, -0.6);
  return new ExtrudeGeometry(outline, { depth: 0.25, bevelEnabled: false, curveSegments: 8 }).translate(
    0,
    0,
    -0.12,
  );
}

const ACCESSORY_SHAPES: Readonly<Record<ShapeName, () => BufferGeometry>> = {
  sphere: () => new SphereGeometry(1, 16, 10),
  hemi: () => new SphereGeometry(1, 18, 7, 0, 2 * Math.PI, 0, Math.PI / 2),
  cone: () => new ConeGeometry(1, 1, 12),
  cyl: () => new CylinderGeometry(1, 1, 1, 16),
  torus: () => new TorusGeometry(1, 0.18, 8, 24),
  ring: () => new TorusGeometry(1, 0.09, 6, 24),
  box: () => new BoxGeometry(1, 1, 1),
  arc: () => new TorusGeometry(1, 0.08, 6, 18, Math.PI),
  heart,
};

/** The joints that things are fastened to, on a body that stands. */
export interface DressedBody {
  readonly root: Object3D;
  readonly head: Object3D;
  readonly chest: Object3D;
  readonly hand: Object3D;
  readonly handSize: number;
  /** Of the body's highest point, seen from the root. */
  readonly topHeight: number;
  readonly frames?: AttachFrames;
}

interface Mount {
  readonly bone: Object3D;
  /** Seen from the root. */
  readonly point: Vector3;
  readonly size: number;
}

export type AccessoryKit = ReturnType<typeof createAccessoryKit>;

/** Makes what characters wear and hold. Equal things share their shapes, equal colours their material. */
export function createAccessoryKit() {
  const builder = createPieceBuilder(ACCESSORY_SHAPES);
  const materials = new Map<string, MeshStandardMaterial>();

  function materialOf(color: string): MeshStandardMaterial {
    const material = materials.get(color) ?? new MeshStandardMaterial({ color, roughness: 0.65 });
    materials.set(color, material);
    return material;
  }

  const make = (key: string, pieces: AccessoryPieces, color: string): Group =>
    new Group().add(
      ...builder.build(key, pieces, paint => materialOf(paint === 'main' ? color : ACCESSORY_PAINTS[paint])),
    );

  /** Fastens an item to a bone so that it looks where the root looks. */
  function mount(item: Group, root: Object3D, { bone, point, size }: Mount): Group {
    root.updateWorldMatrix(true, true);
    item.quaternion.copy(bone.getWorldQuaternion(new Quaternion()).invert());
    item.quaternion.multiply(root.getWorldQuaternion(new Quaternion()));
    item.position.copy(bone.worldToLocal(root.localToWorld(point.clone())));
    item.scale.setScalar(size / (bone.getWorldScale(new Vector3()).x || 1));
    bone.add(item);
    return item;
  }

  const placeOf = (root: Object3D, bone: Object3D) => root.worldToLocal(bone.getWorldPosition(new Vector3()));

  return {
    /** Puts on what the head, the face and the back wear; gives the items. */
    attach({ root, head, chest, topHeight, frames = {} }: DressedBody, look: CharacterAppearance): Group[] {
      root.updateWorldMatrix(true, true);
      const neck = placeOf(root, head);
      const heart = placeOf(root, chest);
      const { headFrame, faceFrame, backFrame } = frames;
      const headSize = headFrame?.radius ?? Math.max(0.06, (topHeight - neck.y) / 2) * (frames.head ?? 1);
      const headPoint = neck.clone().add(new Vector3(...(headFrame?.offset ?? [0, headSize, 0])));
      const facePoint = faceFrame ? neck.clone().add(new Vector3(...faceFrame.offset)) : headPoint;
      const backSize = backFrame?.radius ?? Math.max(0.08, (neck.y - heart.y) * 0.75) * (frames.chest ?? 1);
      const backPoint = backFrame
        ? neck.clone().add(new Vector3(...backFrame.offset))
        : new Vector3(0, heart.y, heart.z);
      const onHead = { bone: head, point: headPoint, size: headSize };
      const onFace = { bone: head, point: facePoint, size: faceFrame?.radius ?? headSize };
      const onBack = { bone: chest, point: backPoint, size: backSize };

      const worn = [
        {
          key: `h${look.headItem}`,
          pieces: HEAD_ITEM_PIECES[look.headItem],
          color: look.headColor,
          at: onHead,
        },
        {
          key: `f${look.faceItem}`,
          pieces: FACE_ITEM_PIECES[look.faceItem],
          color: look.faceColor,
          at: onFace,
        },
        {
          key: `b${look.backItem}`,
          pieces: BACK_ITEM_PIECES[look.backItem],
          color: look.backColor,
          at: onBack,
        },
      ];
      return worn.flatMap(({ key, pieces, color, at }) =>
        pieces?.length ? [mount(make(key, pieces, color), root, at)] : [],
      );
    },
    attachHeld({ root, hand, handSize }: DressedBody, look: CharacterAppearance): Group | null {
      const pieces = HELD_ITEM_PIECES[look.heldItem];
      if (!pieces?.length) return null;
      const item = make(`held${look.heldItem}`, pieces, look.heldColor);
      return mount(item, root, { bone: hand, point: placeOf(root, hand), size: handSize });
    },
    attachTablet({ root, hand, handSize }: DressedBody): Group {
      const tablet = make('room-tablet', TABLET_PIECES, '#566b92');
      tablet.name = 'personal-tablet';
      return mount(tablet, root, { bone: hand, point: placeOf(root, hand), size: handSize });
    },
    dispose(): void {
      builder.dispose();
      for (const material of materials.values()) material.dispose();
      materials.clear();
    },
  };
}
