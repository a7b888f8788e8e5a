import type { Material, Object3D } from 'three';
import type { CharacterAppearance } from '#contract/people/character.ts';
import { applyColorGrade, hasColorGrade } from './colorGrade.ts';
import { materialsOf, meshesIn } from './models.ts';

/** Called once by whoever builds a body, as soon as it stands; gives the way to undress it again. */
export type Dress = (model: Object3D) => () => void;

/** What an appearance adds to any body. */
export const dressCharacter =
  (appearance: CharacterAppearance): Dress =>
  model => {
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
    if (hasColorGrade(appearance))
      for (const mesh of meshesIn(model)) {
        const [first, ...more] = materialsOf(mesh).map(gradedOf);
        if (first) mesh.material = more.length > 0 ? [first, ...more] : first;
      }
    return () => {
      for (const material of graded.values()) material.dispose();
    };
  };
