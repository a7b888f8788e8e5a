import type { Material, Object3D, Vector3 } from 'three';
import type { CharacterAppearance } from '#contract/people/character.ts';
import { copyMaterial, ownMaterials } from '#scene/models.ts';
import { trackHeadTop } from '../body/headTop.ts';
import { applyColorGrade, hasColorGrade } from '../body/meshes/colorGrade.ts';
import type { AccessoryKit, DressedBody } from './accessoryKit.ts';

/**
 * Depth of a tail while its wearer lies on it, as a fraction of its usual depth. A deeper one would
 * stick out below a thin bed.
 */
const FLATTENED = 0.4;

type Clothes = {
  /** Flattens a worn tail while its wearer lies on it. Call this in every frame. */
  lie(isLying: boolean): void;
  undress(): void;
  /** Copies the current position of the head's top, hats included, into `into`. In world coordinates. */
  getHeadTop(into: Vector3): Vector3;
};

/** Dresses a body. Call this once for each new body, while it stands at rest. */
export type Dress = (body: DressedBody) => Clothes;

/** Dresses bodies whose builder doesn't know the shape of their head. */
export type DressAnyHead = (body: Omit<DressedBody, 'frames'>) => Clothes;

type DressOptions = {
  readonly accessories: AccessoryKit;
  readonly appearance: CharacterAppearance;
  /** True if the character holds the tablet instead of the chosen item. */
  readonly tablet: boolean;
};

/** Returns a function that adds colours, worn items and the held item of an appearance to any body. */
export const dressCharacter =
  ({ accessories, appearance, tablet }: DressOptions): Dress =>
  body => {
    // Change the body's colours first: items keep their own.
    const graded = hasColorGrade(appearance) ? gradeColors(body.root, appearance) : [];
    const { items, tail, pressed, top, hat } = accessories.attach(body, appearance);
    const dressed = { ...body, topHeight: Math.max(body.topHeight, top) };
    const held = tablet ? accessories.attachTablet(body) : accessories.attachHeld(dressed, appearance);
    const depth = tail?.scale.z ?? 1;
    return {
      lie(isLying) {
        if (tail) tail.scale.z = isLying ? FLATTENED * depth : depth;
      },
      getHeadTop: trackHeadTop({ ...body, hatHeight: hat }),
      undress() {
        for (const item of items) item.removeFromParent();
        held?.removeFromParent();
        for (const own of [...graded, ...pressed]) own.dispose();
      },
    };
  };

/** Replaces a model's materials with colour-graded copies, and returns the copies. */
const gradeColors = (model: Object3D, appearance: CharacterAppearance): readonly Material[] =>
  ownMaterials(model, material => {
    const own = copyMaterial(material);
    applyColorGrade(own, appearance);
    return own;
  });
