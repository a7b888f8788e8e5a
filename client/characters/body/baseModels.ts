import type { GLTF } from 'three/addons/loaders/GLTFLoader.js';

/** The models that characters are made from, by file name. */
export type BaseModels = ReadonlyMap<string, GLTF>;

export function getBaseModel(models: BaseModels, file: string): GLTF {
  const model = models.get(file);
  if (!model) throw new Error(`Missing character model: ${file}`);
  return model;
}
