/*
 * Loads all classic outfits up front, so that `create` can build a body at once from shared models
 * and accessories. Each look is normalized and dressed before the body is built.
 */
import { CLASSIC_OUTFITS } from '#rules/appearance/models.ts';
import { normalizeAppearance } from '#rules/appearance/normalize.ts';
import { createAccessoryKit } from '../accessories/accessoryKit.ts';
import { buildClassicCharacter } from '../classic/classicCharacter.ts';
import type { CharacterKit } from './characterBody.ts';
import { dressCharacter } from './dress.ts';
import { disposeModels, loadModel } from './models.ts';

/** Loads what every character may need. Each scene has a kit of its own, and disposes it after its bodies. */
export async function createCharacterKit(): Promise<CharacterKit> {
  const files = Object.values(CLASSIC_OUTFITS).flatMap(outfits => outfits.map(({ file }) => file));
  // Waits for all loads even if one fails. Otherwise, models that arrive after the failure would
  // never be freed.
  const loads = await Promise.allSettled(files.map(file => loadModel(`characters/${file}`)));
  // Results are in the order of `files`, so the index finds the name that belongs to each model.
  const models = new Map(
    loads.flatMap((load, at) => (load.status === 'fulfilled' ? [[files[at] ?? '', load.value]] : [])),
  );
  const accessories = createAccessoryKit();
  const dispose = () => {
    accessories.dispose();
    disposeModels([...models.values()].map(({ scene }) => scene));
    models.clear();
  };
  const failed = loads.find(load => load.status === 'rejected');
  if (failed) {
    // Frees what did load before passing on the first failure, since the caller gets no kit to
    // dispose.
    dispose();
    throw failed.reason;
  }
  return {
    create(given, options) {
      const appearance = normalizeAppearance(given);
      const tablet = options?.tablet === true;
      const dress = dressCharacter({ accessories, appearance, tablet });
      return buildClassicCharacter({ models, appearance, dress, tablet });
    },
    dispose,
  };
}
