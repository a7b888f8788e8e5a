/*
 * Supplies pets either from model files or built from simple shapes, chosen by index. A pet from a
 * file is returned at once with only its shadow, and gets its body when loading ends; if that
 * fails, a pet built in code takes its place behind the same interface. The prepared model is
 * shared through a store, while each pet has its own clone, animation mixer and, if needed, tinted
 * materials. Pets must be disposed before their factory.
 */
import {
  type AnimationAction,
  type AnimationClip,
  AnimationMixer,
  Box3,
  Group,
  type Material,
  MathUtils,
  MeshStandardMaterial,
  type Object3D,
  SkinnedMesh,
  Vector3,
} from 'three';
import { isReducedMotion } from '#core/settings/motion.ts';
import { DEFAULT_PET_COLOR } from '#rules/appearance/extras.ts';
import { createContactShadows } from '#scene/contactShadows.ts';
import { createModelStore } from '#scene/modelStore.ts';
import { cloneWithBones, disposeModels, getMeshes, loadModel, ownMaterials } from '#scene/models.ts';
import { joinMeshes } from '../body/meshes/joinMeshes.ts';
import type { PetModel, PetStep } from '../body/petModel.ts';
import { createBuiltPets } from './builtPet.ts';
import { addCatFace } from './catFace.ts';
import { buildPetRestPoses, type PetFile } from './restPoses.ts';

type PetModelFile = {
  readonly file: PetFile;
  /** Height while standing, in metres. */
  readonly height: number;
  /**
   * Turn around the vertical axis that makes the model from the file face +z.
   */
  readonly yaw: number;
  /** How fast the paws move over the ground when the clips play at normal speed, in metres per second. */
  readonly speed: { readonly walk: number; readonly run: number };
  /**
   * Exact names of clips in the file. Without a match there is no action, and the pet goes on with
   * its current one.
   */
  readonly clips: { readonly idle: string; readonly walk: string; readonly run: string };
  readonly isCoat: (material: string) => boolean;
};

const GALLOPING = { idle: 'Idle', walk: 'Walk', run: 'Gallop' };
const isMain = (material: string) => material === 'Main';

/** Pets that are loaded from files, by their index in `PETS`. */
const PET_MODELS: Readonly<Partial<Record<number, PetModelFile>>> = {
  1: {
    file: 'cat',
    height: 0.29,
    yaw: -Math.PI / 2,
    speed: { walk: 0.4, run: 1.8 },
    clips: { idle: 'CatArmature|Idle', walk: 'CatArmature|Walking', run: 'CatArmature|Running' },
    isCoat: material => material === 'Grey',
  },
  2: {
    file: 'dog',
    height: 0.35,
    yaw: 0,
    speed: { walk: 0.45, run: 1.4 },
    clips: GALLOPING,
    isCoat: isMain,
  },
  3: {
    file: 'rabbit',
    height: 0.24,
    yaw: 0,
    speed: { walk: 1.5, run: 1.5 },
    clips: { idle: 'Armature|Basic', walk: 'Armature|Running', run: 'Armature|Running' },
    isCoat: material => material.startsWith('Fur'),
  },
  6: {
    file: 'fox',
    height: 0.34,
    yaw: 0,
    speed: { walk: 0.45, run: 1.8 },
    clips: GALLOPING,
    isCoat: isMain,
  },
};

const FADE_SECONDS = 0.2;
const SHADOW_WIDTH = 0.42;

type LoadedPet = {
  readonly model: Object3D;
  readonly clips: readonly AnimationClip[];
};

async function loadPet({ file, height, yaw, isCoat }: PetModelFile): Promise<LoadedPet> {
  const { scene, animations } = await loadModel(`pets/${file}`);
  const model = new Group().add(scene);
  try {
    scene.rotation.y = yaw;
    model.updateMatrixWorld(true);
    const box = new Box3().setFromObject(scene, true);
    // The lower limit avoids a division by zero for a model without height.
    const scale = height / Math.max(box.max.y - box.min.y, 1e-6);
    const middle = box.getCenter(new Vector3());
    scene.scale.multiplyScalar(scale);
    // Scaling happens around the scene's own origin, so the offset is scaled as well. If a model
    // reaches from y = 1 to 3 and should be 0.35 high, the scale is 0.175 and y becomes -0.175,
    // which puts its lowest point at 0.
    scene.position.sub(middle.setY(box.min.y)).multiplyScalar(scale);
    joinMeshes(scene, { isTinted: isCoat });
    // Only now, because the face is placed in the coordinates of the turned and scaled cat.
    if (file === 'cat') addCatFace(model);
    return { model, clips: [...animations, ...buildPetRestPoses(model, file)] };
  } catch (error) {
    // Nobody else has the half-prepared model yet, so it is freed here. The error goes on to the
    // pet, which then falls back to simple shapes.
    disposeModels([model]);
    throw error;
  }
}

function animatePet(root: Object3D, clips: readonly AnimationClip[], { clips: names, speed }: PetModelFile) {
  const mixer = new AnimationMixer(root);
  const action = (name: string) => {
    const clip = clips.find(candidate => candidate.name === name);
    return clip ? mixer.clipAction(clip) : null;
  };
  // The rabbit names the same clip for walking and running, and the mixer returns the same action
  // for both.
  const actions = { idle: action(names.idle), walk: action(names.walk), run: action(names.run) };
  const poses = { sit: action('PetSit'), lie: action('PetLie') };
  let current: AnimationAction | null = actions.idle;
  current?.setEffectiveTimeScale(0.8).play();
  // Start at a random time, so that pets never move in step.
  mixer.update(0);
  mixer.update(2 * Math.random());

  const isGait = (one: AnimationAction) => one === actions.walk || one === actions.run;
  // Moving takes precedence over a pose, and a pet without a running clip walks.
  const getAction = ({ moving, running, pose }: PetStep) => {
    if (moving) return (running && actions.run) || actions.walk;
    return pose ? poses[pose] : actions.idle;
  };
  return {
    update(step: number, how: PetStep): void {
      const next = getAction(how);
      if (next && next !== current) {
        const before = current;
        // An action that has faded out is disabled, and only a reset lets it play again.
        next.reset().setEffectiveWeight(1).play();
        if (before) {
          // Keeps the paws in phase when changing between walking and running: 0.3 into a clip of
          // 1.2 seconds is a quarter, so a clip of 0.8 seconds starts at 0.2. Must follow the
          // reset, which sets the time to zero.
          if (isGait(before) && isGait(next))
            next.time = (before.time / before.getClip().duration) * next.getClip().duration;
          // On a stage, no time passes with reduced motion, so a fade would never end.
          if (step === 0 && isReducedMotion()) before.stop();
          else next.crossFadeFrom(before, FADE_SECONDS, false);
        }
        current = next;
      }
      if (how.moving && current) {
        const isRun = current === actions.run && actions.run !== actions.walk;
        const ground = isRun ? speed.run : speed.walk;
        // Matches the paws to the ground: a dog walking at 0.9 m/s with a clip made for 0.45 plays
        // it at double speed. The limits keep very slow or fast pets from freezing or blurring.
        const wanted =
          how.speed === undefined ? (how.running ? 1.8 : 1) : MathUtils.clamp(how.speed / ground, 0.45, 4);
        // Approaches the wanted speed gradually and independently of the frame rate; a step of 0
        // changes nothing.
        current.timeScale = MathUtils.damp(current.timeScale, wanted, 10, step);
      }
      mixer.update(step);
    },
    stop(): void {
      mixer.stopAllAction();
      mixer.uncacheRoot(root);
    },
  };
}

/** Replaces the materials of the coat with copies in another colour, and returns the copies. */
const tintCoat = (root: Object3D, color: string, isCoat: PetModelFile['isCoat']): Material[] =>
  ownMaterials(root, material => {
    if (!(material instanceof MeshStandardMaterial) || !isCoat(material.name)) return null;
    const copy = material.clone();
    copy.color.set(color);
    return copy;
  });

const pets = createModelStore(loadPet, ({ model }) => model);

/** Creates pets. Each model is loaded once, when someone first has such a pet. */
export function createPetFactory() {
  const shadows = createContactShadows();
  const contactShadow = () => shadows.create(SHADOW_WIDTH);
  const built = createBuiltPets(contactShadow);
  // Stands for this factory in the store: the same object acquires each model and releases them in
  // `dispose`.
  const user = {};
  let isDisposed = false;

  function buildModelPet(index: number, kind: PetModelFile, color: string): PetModel {
    const object = new Group().add(contactShadow());
    object.name = 'character-pet';
    let isGone = false;
    let alive: ReturnType<typeof animatePet> | null = null;
    let replacement: PetModel | null = null;
    let coat: Material[] = [];

    async function settle(): Promise<void> {
      try {
        const { model, clips } = await pets.acquire(user, kind);
        // The pet or the factory may have been disposed during loading; a clone added now would
        // never be freed.
        if (isGone || isDisposed) return;
        const own = cloneWithBones(model);
        // The default colour keeps the materials of the file, so there is nothing to copy or
        // dispose.
        if (color.toLowerCase() !== DEFAULT_PET_COLOR) coat = tintCoat(own, color, kind.isCoat);
        alive = animatePet(own, clips, kind);
        object.add(own);
      } catch (error) {
        if (isGone || isDisposed) return;
        console.error(`Failed to load pet model: ${kind.file}`, error);
        replacement = built.build(index, color);
        // Removes the shadow, too, because the replacement has its own.
        object.clear();
        if (replacement) object.add(replacement.object);
      }
    }

    return {
      object,
      ready: settle(),
      // True while loading, too, and false only once the replacement is there.
      get realistic() {
        return replacement === null;
      },
      update(step, how) {
        if (replacement) replacement.update(step, how);
        else alive?.update(step, how);
      },
      dispose() {
        // Tells a load that is still running to add nothing.
        isGone = true;
        alive?.stop();
        for (const material of coat) material.dispose();
        // Must run before `object.clear()`, since the meshes are found through the children. The
        // shared model stays in the store for other pets.
        for (const mesh of getMeshes(object)) if (mesh instanceof SkinnedMesh) mesh.skeleton.dispose();
        replacement?.dispose();
        object.clear();
      },
    };
  }

  return {
    /** `index` is the position in the list of pets. Returns null for "none". */
    build(index: number, color: string): PetModel | null {
      const kind = PET_MODELS[index];
      // An index without a file goes to the pets built in code, which return null for 0 and for
      // unknown numbers.
      return kind ? buildModelPet(index, kind, color) : built.build(index, color);
    },
    // Loads a model ahead of time. Unlike `build`, it passes a failure on to the caller.
    async load(index: number): Promise<void> {
      const kind = PET_MODELS[index];
      if (kind) await pets.acquire(user, kind);
    },
    /** Call this after disposing all pets created here. */
    dispose(): void {
      // Set before the release, so that loads still under way don't use a model that was given
      // back.
      isDisposed = true;
      pets.release(user);
      built.dispose();
      shadows.dispose();
    },
  };
}
