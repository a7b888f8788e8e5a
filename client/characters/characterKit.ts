import type { GLTF } from 'three/addons/loaders/GLTFLoader.js';
import type { CharacterAppearance } from '#contract/people/character.ts';
import { CLASSIC_OUTFITS, STYLIZED_LOOKS } from '#rules/appearance/bodies.ts';
import { normalizeAppearance } from '#rules/appearance/normalize.ts';
import { disposeModels, loadModel } from '#scene/models.ts';
import { createAccessoryKit } from './accessories/accessoryKit.ts';
import { dressCharacter } from './accessories/dress.ts';
import { loadVrmAvatar } from './avatars/vrmAvatars.ts';
import type { CharacterBody, CharacterKit } from './body/characterBody.ts';
import { buildClassicCharacter } from './classic/classicCharacter.ts';
import { createCharacterEffects } from './effects/characterEffects.ts';
import { createPetFactory } from './pets/petFactory.ts';
import { buildStudioCharacter, prepareStudioCharacter, STUDIO_BASES } from './studio/studioCharacter.ts';

/** Whoever holds the tablet holds it like a book, and sits and stands still with it. */
const motionOf = ({ walkStyle, idleStyle, sitStyle, heldItem }: CharacterAppearance, tablet: boolean) =>
  tablet
    ? { walk: walkStyle, idle: 0, sit: 0, held: 1, tablet }
    : { walk: walkStyle, idle: idleStyle, sit: sitStyle, held: heldItem, tablet };

const basics = new Map<string, Promise<GLTF>>();

/** Scenes come and go, each with a kit of its own; what every kit needs is read once, and stays. */
function loadBasic(file: string): Promise<GLTF> {
  const known = basics.get(file);
  if (known) return known;
  const loading = loadModel(`characters/${file}`);
  basics.set(file, loading);
  loading.catch(() => basics.delete(file));
  return loading;
}

/** Loads what every character may need. Each scene has a kit of its own, and disposes it after its bodies. */
export async function createCharacterKit(): Promise<CharacterKit> {
  const outfits = Object.values(CLASSIC_OUTFITS).flat();
  const files = [...outfits.map(({ file }): string => file), ...Object.values(STUDIO_BASES)];
  const loads = await Promise.allSettled(files.map(loadBasic));
  const models = new Map(
    loads.flatMap((load, at) => (load.status === 'fulfilled' ? [[files[at] ?? '', load.value]] : [])),
  );
  const accessories = createAccessoryKit();
  const avatars = loadVrmAvatar('characters/avatars/');
  const pets = createPetFactory();
  const effects = createCharacterEffects();
  const dispose = () => {
    for (const part of [avatars, accessories, pets, effects]) part.dispose();
    disposeModels([...models.values()].map(({ scene }) => scene));
    models.clear();
  };
  const failed = loads.find(load => load.status === 'rejected');
  if (failed) {
    dispose();
    throw failed.reason;
  }
  function buildBody(appearance: CharacterAppearance, tablet: boolean): CharacterBody {
    const dress = dressCharacter({ accessories, appearance, tablet });
    const styles = motionOf(appearance, tablet);
    const classic = () => buildClassicCharacter({ models, appearance, styles, dress });
    const { family } = appearance;
    if (family === 'studio') return buildStudioCharacter({ models, appearance, styles, dress });
    const look = family === 'cute' || family === 'anime' ? STYLIZED_LOOKS[family][appearance.look] : null;
    return look ? avatars.create({ look, styles, dress, fallback: classic }) : classic();
  }
  return {
    create(given, options) {
      const appearance = normalizeAppearance(given);
      const body = buildBody(appearance, options?.tablet === true);
      const pet = pets.build(appearance.pet, appearance.petColor);
      return effects.wrap({ body, appearance, pet, stageRadius: options?.petStageRadius });
    },
    async prepare(appearance) {
      if (appearance.family === 'studio') await prepareStudioCharacter(models, appearance);
    },
    pet: pets.build,
    dispose,
  };
}
