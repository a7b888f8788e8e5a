import type { Object3D } from 'three';
import { ignoreFailure } from '#core/async.ts';
import { disposeModels } from './models.ts';

type Loaded<Model> = { readonly loading: Promise<Model>; readonly users: Set<object> };

/**
 * Models that several scenes show at once. Each is read once, and stays for the next scene; what it holds on the graphics
 * card goes with its last user. A failure is forgotten, so that the next one tries again.
 */
export function createModelStore<Source, Model>(
  read: (source: Source) => Promise<Model>,
  rootOf: (model: Model) => Object3D,
) {
  const models = new Map<Source, Loaded<Model>>();

  function load(source: Source): Loaded<Model> {
    const loaded = { loading: read(source), users: new Set<object>() };
    models.set(source, loaded);
    loaded.loading.catch(() => models.delete(source));
    return loaded;
  }
  return {
    /** The same model for everybody who asks. */
    acquire(user: object, source: Source): Promise<Model> {
      const loaded = models.get(source) ?? load(source);
      loaded.users.add(user);
      return loaded.loading;
    },
    /** Everything that this user has acquired, after all that shows it. */
    release(user: object): void {
      for (const { loading, users } of models.values()) {
        if (!users.delete(user)) continue;
        const free = loading.then(model => {
          if (users.size === 0) disposeModels([rootOf(model)]);
        });
        void ignoreFailure(free, 'what did not load need not be freed');
      }
    },
  };
}
