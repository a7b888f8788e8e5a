import type { GLTF } from 'three/addons/loaders/GLTFLoader.js';
import type { CharacterAppearance } from '#contract/people/character.ts';
import { wait } from '#core/async.ts';
import { CLASSIC_OUTFITS, STYLIZED_LOOKS } from '#rules/appearance/bodies.ts';
import { normalizeAppearance } from '#rules/appearance/normalize.ts';
import { createModelStore } from '#scene/modelStore.ts';
import { loadModel } from '#scene/models.ts';
import { createAccessoryKit } from './accessories/accessoryKit.ts';
import { dressCharacter } from './accessories/dress.ts';
import { loadVrmAvatar } from './avatars/vrmAvatars.ts';
import type { CharacterBody, CharacterKit } from './body/characterBody.ts';
import { buildClassicCharacter } from './classic/classicCharacter.ts';
import { classicSteps } from './classic/classicParts.ts';
import { createCharacterEffects } from './effects/characterEffects.ts';
import { createPetFactory } from './pets/petFactory.ts';
import { buildStudioCharacter, STUDIO_BASES, studioSteps } from './studio/studioCharacter.ts';

/** Returns the motion styles of an appearance. People hold the tablet like a book, and sit and stand still with it. */
const getMotionStyles = (
  { walkStyle, idleStyle, sitStyle, heldItem }: CharacterAppearance,
  tablet: boolean,
) =>
  tablet
    ? { walk: walkStyle, idle: 0, sit: 0, held: 1, tablet }
    : { walk: walkStyle, idle: idleStyle, sit: sitStyle, held: heldItem, tablet };

/** Returns the complete avatar that the user chose, if any. */
const findAvatar = ({ family, look }: CharacterAppearance) =>
  family === 'cute' || family === 'anime' ? STYLIZED_LOOKS[family][look] : undefined;

const basics = createModelStore(
  (file: string) => loadModel(`characters/${file}`),
  ({ scene }) => scene,
);

/**
 * Loads the models that characters are built from. Complete avatars and pets are loaded when someone first has one. Each
 * scene has its own kit, and disposes it after its bodies.
 */
export async function createCharacterKit(): Promise<CharacterKit> {
  const outfits = Object.values(CLASSIC_OUTFITS).flat();
  const files = [...outfits.map(({ file }): string => file), ...Object.values(STUDIO_BASES)];
  const models = new Map<string, GLTF>();
  const loads = await Promise.allSettled(files.map(file => basics.acquire(models, file)));
  for (const [at, load] of loads.entries())
    if (load.status === 'fulfilled') models.set(files[at] ?? '', load.value);
  const accessories = createAccessoryKit();
  const avatars = loadVrmAvatar();
  const pets = createPetFactory();
  const effects = createCharacterEffects();
  const dispose = () => {
    for (const part of [avatars, accessories, pets, effects]) part.dispose();
    basics.release(models);
  };
  const failed = loads.find(load => load.status === 'rejected');
  if (failed) {
    dispose();
    throw failed.reason;
  }
  function buildBody(appearance: CharacterAppearance, tablet: boolean): CharacterBody {
    const dress = dressCharacter({ accessories, appearance, tablet });
    const styles = getMotionStyles(appearance, tablet);
    const classic = () => buildClassicCharacter({ models, appearance, styles, dress });
    if (appearance.family === 'studio') return buildStudioCharacter({ models, appearance, styles, dress });
    const look = findAvatar(appearance);
    return look ? avatars.create({ look, styles, dress, fallback: classic }) : classic();
  }
  const fitted = new Set<string>();
  /**
   * Returns functions that build a body in advance, if it is the first one or wears something that has to be fitted. The
   * fit is cached, so showing the character later doesn't delay a frame.
   */
  function fittingSteps(appearance: CharacterAppearance): (() => unknown)[] {
    const fitting = accessories.getFittingKey(appearance);
    const isFirst = fitted.size === 0;
    if (fitted.has(fitting) || !(fitting || isFirst)) return [];
    fitted.add(fitting);
    let model: CharacterBody | undefined;
    const bareheaded = { ...appearance, headItem: 0, faceItem: 0 };
    const make = (look: CharacterAppearance) => () => {
      model = buildBody(look, false);
    };
    const undress = () => model?.dispose();
    // The first body, without a hat, only warms up the code, so that no step takes long.
    return [...(isFirst ? [make(bareheaded), undress] : []), ...(fitting ? [make(appearance), undress] : [])];
  }
  return {
    create(given, options) {
      const appearance = normalizeAppearance(given);
      const body = buildBody(appearance, options?.tablet === true);
      const pet = pets.build(appearance.pet, appearance.petColor);
      return effects.wrap({ body, appearance, pet, stageRadius: options?.petStageRadius });
    },
    async prepare(appearance) {
      const { family, pet } = appearance;
      const avatar = findAvatar(appearance);
      // Anything that fails to load is replaced when the character is created.
      await Promise.allSettled([pets.load(pet), avatar && avatars.load(avatar)]);
      const steps = [
        ...accessories.steps(appearance),
        ...(family === 'studio' ? studioSteps(models, appearance) : []),
        ...(family === 'classic' ? classicSteps(models, appearance) : []),
        ...fittingSteps(appearance),
      ];
      for (const step of steps) {
        step();
        await wait(0);
      }
    },
    pet: pets.build,
    dispose,
  };
}
