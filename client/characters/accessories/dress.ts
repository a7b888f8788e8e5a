import type { Material, Object3D, Vector3 } from 'three';
import type { CharacterAppearance } from '#contract/people/character.ts';
import { copyMaterial, ownMaterials } from '#scene/models.ts';
import { followCrown } from '../body/crown.ts';
import { applyColorGrade, hasColorGrade } from '../body/meshes/colorGrade.ts';
import type { AccessoryKit, DressedBody } from './accessoryKit.ts';

/** How much of its depth a tail keeps under somebody who lies on it: it must not come out under a thin bed. */
const FLATTENED = 0.4;

type Clothes = {
  /** To be told in each frame. */
  lie(isLying: boolean): void;
  undress(): void;
  /** Where the top of the head is now, with what is on it, in the world. */
  crown(into: Vector3): Vector3;
};

/** To be called once for each new body, as soon as it stands. */
export type Dress = (body: DressedBody) => Clothes;

/** The same for a body whose builder does not know how its head is shaped. */
export type DressAnyHead = (body: Omit<DressedBody, 'frames'>) => Clothes;

type DressOptions = {
  readonly accessories: AccessoryKit;
  readonly appearance: CharacterAppearance;
  /** In place of what is held otherwise. */
  readonly tablet: boolean;
};

/** What an appearance adds to any body. */
export const dressCharacter =
  ({ accessories, appearance, tablet }: DressOptions): Dress =>
  body => {
    // Things that are put on keep their own colours.
    const graded = hasColorGrade(appearance) ? gradeColors(body.root, appearance) : [];
    const { items, tail, pressed, top, hat } = accessories.attach(body, appearance);
    const dressed = { ...body, topHeight: Math.max(body.topHeight, top) };
    const held = tablet ? accessories.attachTablet(body) : accessories.attachHeld(dressed, appearance);
    const depth = tail?.scale.z ?? 1;
    return {
      lie(isLying) {
        if (tail) tail.scale.z = isLying ? FLATTENED * depth : depth;
      },
      crown: followCrown({ ...body, hatHeight: hat }),
      undress() {
        for (const item of items) item.removeFromParent();
        held?.removeFromParent();
        for (const own of [...graded, ...pressed]) own.dispose();
      },
    };
  };

/** Gives a model graded copies of its materials. */
const gradeColors = (model: Object3D, appearance: CharacterAppearance): readonly Material[] =>
  ownMaterials(model, material => {
    const own = copyMaterial(material);
    applyColorGrade(own, appearance);
    return own;
  });
