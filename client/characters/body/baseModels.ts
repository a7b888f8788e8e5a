import type { GLTF } from 'three/addons/loaders/GLTFLoader.js';

/** What every character may be made of, by the names of the files. */
export type BaseModels = ReadonlyMap<string, GLTF>;

export function baseModel(models: BaseModels, file: string): GLTF {
  const model = models.get(file);
  if (!model) throw new Error(`Missing character model: ${file}`);
  return model;
}
