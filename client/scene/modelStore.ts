import type { Object3D } from 'three';
import { ignoreFailure } from '#core/async.ts';
import { disposeModels } from './models.ts';

type Loaded<Model> = { readonly loading: Promise<Model>; readonly users: Set<object> };

/**
 * Creates a store for models that several scenes can show. Each model is loaded once, and kept for the next scene. Its GPU
 * resources are freed when its last user releases it. After a failure, the next request tries again.
 */
export function createModelStore<Source, Model>(
  read: (source: Source) => Promise<Model>,
  getRoot: (model: Model) => Object3D,
) {
  const models = new Map<Source, Loaded<Model>>();

  function load(source: Source): Loaded<Model> {
    const loaded = { loading: read(source), users: new Set<object>() };
    models.set(source, loaded);
    loaded.loading.catch(() => models.delete(source));
    return loaded;
  }
  return {
    /** Everyone who requests the same source gets the same model. */
    acquire(user: object, source: Source): Promise<Model> {
      const loaded = models.get(source) ?? load(source);
      loaded.users.add(user);
      return loaded.loading;
    },
    /** Releases all models that this user has acquired. Call this when none of them is shown any more. */
    release(user: object): void {
      for (const { loading, users } of models.values()) {
        if (!users.delete(user)) continue;
        const free = loading.then(model => {
          if (users.size === 0) disposeModels([getRoot(model)]);
        });
        void ignoreFailure(free, 'what did not load need not be freed');
      }
    },
  };
}
