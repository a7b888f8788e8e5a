import type { Material, Object3D } from 'three';
import type { CharacterAppearance } from '#contract/people/character.ts';
import type { AccessoryKit, DressedBody } from '../accessories/accessoryKit.ts';
import { applyColorGrade, hasColorGrade } from './colorGrade.ts';
import { meshesIn } from './models.ts';

/** Called once by whoever builds a body, as soon as it stands; gives the way to undress it again. */
export type Dress = (body: DressedBody) => () => void;

interface Wardrobe {
  readonly accessories: AccessoryKit;
  readonly appearance: CharacterAppearance;
  /** In place of what is held otherwise. */
  readonly tablet: boolean;
}

/** What an appearance adds to any body. */
export const dressCharacter =
  ({ accessories, appearance, tablet }: Wardrobe): Dress =>
  body => {
    // Things that are put on keep their own colours.
    const graded = hasColorGrade(appearance) ? gradeColors(body.root, appearance) : [];
    const held = tablet ? accessories.attachTablet(body) : accessories.attachHeld(body, appearance);
    const attached = [...accessories.attach(body, appearance), ...(held ? [held] : [])];
    return () => {
      for (const item of attached) item.removeFromParent();
      for (const material of graded) material.dispose();
    };
  };

/** Gives a model graded copies of its materials. */
function gradeColors(model: Object3D, appearance: CharacterAppearance): readonly Material[] {
  const graded = new Map<Material, Material>();
  const gradedOf = (material: Material) => {
    const known = graded.get(material);
    if (known) return known;
    const own = material.clone();
    // Copies leave these behind.
    own.onBeforeCompile = material.onBeforeCompile;
    own.customProgramCacheKey = material.customProgramCacheKey;
    applyColorGrade(own, appearance);
    graded.set(material, own);
    return own;
  };
  for (const mesh of meshesIn(model))
    mesh.material = Array.isArray(mesh.material) ? mesh.material.map(gradedOf) : gradedOf(mesh.material);
  return [...graded.values()];
}
