/*
 * Wraps a body in an object with the same interface that also runs its aura, trail and pet. Each
 * `animate` call moves the body first, then advances one clock that times the aura and the pet,
 * and finally updates the trail. All effects are children of the body's object, but the pet and
 * its name tag get their world matrices directly and don't simply move along. The sprites are
 * shared by all wrapped bodies, so they have to outlive them.
 */
import { Quaternion, Vector3 } from 'three';
import type { CharacterAppearance } from '#contract/people/character.ts';
import { type CharacterBody, USUAL_HEIGHT } from '../body/characterBody.ts';
import type { PetModel } from '../body/petModel.ts';
import { createAura } from './aura.ts';
import { createPetMotion, type PetMoment } from './petMotion.ts';
import { createPetTag } from './petTag.ts';
import { createParticleSprites } from './sprites.ts';
import { createStagePet } from './stagePet.ts';
import { createTrail } from './trail.ts';

const UPRIGHT = new Quaternion();
const TAG_SIZE = new Vector3(0.55, 0.14, 1);

type WrapOptions = {
  readonly body: CharacterBody;
  readonly appearance: CharacterAppearance;
  readonly pet: PetModel | null;
  /** Radius of the character's platform, if there is one. */
  readonly stageRadius?: number | undefined;
};

function createPetSlot({ body, appearance, pet, stageRadius }: WrapOptions) {
  if (!pet) return null;
  const { object } = body;
  const tag = createPetTag(appearance.petName, appearance.tagColor);
  const motion = createPetMotion({ pet, owner: object });
  const move =
    stageRadius === undefined ? motion.update : createStagePet({ pet, owner: object, radius: stageRadius });
  // The pet's world matrix is set directly. Otherwise the pet would turn with its owner.
  pet.object.matrixAutoUpdate = false;
  pet.object.matrixWorldAutoUpdate = false;
  object.add(pet.object);
  if (tag) object.add(tag);

  const place = new Vector3();
  const turn = new Quaternion();
  const size = new Vector3();
  return {
    tag,
    motion,
    update(moment: PetMoment): void {
      // Has to come first, because the tag's place is read from the matrix that this call updates.
      move(moment);
      if (!tag) return;
      pet.object.matrixWorld.decompose(place, turn, size);
      // The tag floats above the ears of the tallest pet.
      place.y += 0.44 * Math.max(0.2, size.y) + 0.09;
      // Leaves out the pet's rotation and scale, so the tag stays level and equally large for
      // every pet. For a pet of size 0.5 it floats 0.31 above the pet's origin; sizes below 0.2
      // count as 0.2.
      tag.matrixWorld.compose(place, UPRIGHT, TAG_SIZE);
    },
    dispose(): void {
      pet.object.removeFromParent();
      pet.dispose();
      tag?.removeFromParent();
      // In three.js, disposing a material doesn't dispose its texture.
      tag?.material.map?.dispose();
      tag?.material.dispose();
    },
  };
}

/** Adds auras, trails and pets to bodies. Bodies without any of them stay as they are. */
export function createCharacterEffects() {
  const sprites = createParticleSprites();
  return {
    wrap(options: WrapOptions): CharacterBody {
      const { body, appearance, pet } = options;
      const { object } = body;
      const { aura: auraKind, auraColor: color, trail: trailKind } = appearance;
      if (auraKind === 0 && trailKind === 0 && !pet) return body;
      const aura = createAura({ owner: object, kind: auraKind, color, sprites });
      const trail = createTrail({ owner: object, kind: trailKind, color, sprites });
      const slot = createPetSlot(options);
      // Starts at a random time, so that characters who appear together don't move in step.
      let clock = 10 * Math.random();

      return {
        object,
        // Reads the body on each access, so a value that changes later is still passed on.
        get labelOffset() {
          return body.labelOffset;
        },
        animate(pose, step, pace) {
          body.animate(pose, step, pace);
          clock += step;
          const height = USUAL_HEIGHT + (body.labelOffset ?? 0);
          aura?.update(clock, height);
          slot?.update({ pose, step, clock, height });
          trail?.update(step, pose === 'walk');
        },
        emote: name => body.emote(name),
        getHeadTop: into => body.getHeadTop(into),
        get backDepth() {
          return body.backDepth;
        },
        setSeat: height => body.setSeat(height),
        turnHead: (yaw, pitch) => body.turnHead(yaw, pitch),
        dispose() {
          aura?.dispose();
          trail?.dispose();
          slot?.dispose();
          body.dispose();
        },

        petTag: slot?.tag ?? null,
        // Passes the clock that `animate` advances, so a trick is timed like the pet's other
        // movements.
        petTrick: kind => slot?.motion.trick(kind, clock),
        setPetFollow: position => slot?.motion.follow(position),
        setBodyHidden(hidden) {
          // Hides the children one by one, because hiding `object` itself would hide the pet and
          // the tag too.
          for (const child of object.children)
            if (child !== pet?.object && child !== slot?.tag) child.visible = !hidden;
        },
        setPetRest: spot => slot?.motion.rest(spot),
      };
    },
    /** Call this after disposing all bodies with effects. */
    dispose: sprites.dispose,
  };
}
