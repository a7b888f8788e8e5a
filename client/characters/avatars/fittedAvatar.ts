import type { Object3D } from 'three';
import type { GLTF } from 'three/addons/loaders/GLTFLoader.js';
import { cloneWithBones, getMaterials, getMeshes, getNodes } from '#scene/models.ts';
import type { DressAnyHead } from '../accessories/dress.ts';
import type { CharacterBody } from '../body/characterBody.ts';
import type { MotionStyles } from '../body/motion/motionStyles.ts';
import { createVrmAnimator } from './vrmAnimator.ts';
import { analyseVrmRig, findHumanoidNodes } from './vrmRig.ts';

export type ModelCopy = {
  /** A copy of the model. It can be changed, except for the geometries and materials it shares with the original. */
  readonly model: Object3D;
  /** Bones by joint name. All files of this format use the same names. */
  readonly bones: ReadonlyMap<string, Object3D>;
};

type FittedOptions = {
  readonly file: GLTF;
  /** Height while standing, in metres. */
  readonly height: number;
  readonly tailor: (copy: ModelCopy) => void;
  readonly styles: MotionStyles;
  readonly dress: DressAnyHead;
};

/** Creates a character from its own copy of a model, which `tailor` changes. */
export function prepareFittedAvatar({ file, height, tailor, styles, dress }: FittedOptions): CharacterBody {
  const model = cloneWithBones(file.scene);
  const nodes = getNodes(model);
  const { associations } = file.parser;
  const own = new Map(
    getNodes(file.scene).flatMap((original, i) => {
      const [copy, reference] = [nodes[i], associations.get(original)];
      return copy && reference ? [[copy, reference]] : [];
    }),
  );
  tailor({ model, bones: findHumanoidNodes(file, nodes, own) });
  const rig = analyseVrmRig(file, height, model, own);
  // Geometries and materials that only this body uses, because they were created when its meshes were joined.
  const drawn = getMeshes(model).flatMap(mesh => [mesh.geometry, ...getMaterials(mesh)]);
  const body = createVrmAnimator({ rig, styles, dress, model });
  return {
    ...body,
    dispose() {
      body.dispose();
      for (const thing of drawn) thing.dispose();
    },
  };
}
