import type { Object3D, Sprite, Vector3, Vector3Like } from 'three';
import type { CharacterAppearance } from '#contract/people/character.ts';
import type { PetModel, PetPose } from './petModel.ts';

/** Height of most characters, in metres. Name tags are positioned for it. */
export const USUAL_HEIGHT = 1.8;

/** Pets grow with their owners. `height` is the owner's, in metres. */
export const getPetScale = (height: number): number => (Math.max(0.75, height) / USUAL_HEIGHT) * 1.3;

export type CharacterPose = 'idle' | 'walk' | 'sit';

/** Where a pet rests while its owner sits, and where the pet gets down again. */
export type PetRestSpot = Vector3Like & {
  readonly heading: number;
  readonly pose: PetPose;
  readonly exit?: Vector3Like;
};

export type CharacterBody = {
  /**
   * The character's root node. Its origin is on the floor between the feet, and it faces +z. Only the caller moves and
   * turns it, never the body.
   */
  readonly object: Object3D;
  /** How much taller than usual the character is, in metres. This can change when a model has loaded. */
  readonly labelOffset?: number;
  /**
   * Call this once per frame. A step of 0 seconds applies the pose immediately. `pace` is the walking speed in metres per
   * second. It defaults to the speed in rooms.
   */
  animate(pose: CharacterPose, step: number, pace?: number): void;
  /** Starts an emote, replacing one that is still playing. Returns false if there is none with that name. */
  emote(name: string): boolean;
  /** Turns the head, in radians: yaw to the character's left, pitch upwards. (0, 0) leaves only the head's own motion. */
  turnHead(yaw: number, pitch: number): void;
  /** Copies the current position of the head's top, hats included, into `into`. In world coordinates, in any pose. */
  getHeadTop(into: Vector3): Vector3;
  /** How far to lift someone who is lying down, so that their back rests on the bed. */
  readonly backDepth: number;
  /** Sets the height of the seat above the floor. The legs reach down as far as they can. */
  setSeat(height: number): void;
  dispose(): void;

  /** The members from here on exist only for characters with a pet or effects. */
  readonly petTag?: Sprite | null;
  petTrick?(kind: string): void;
  /** Makes the pet follow this point instead of its owner. Null brings it back. */
  setPetFollow?(position: Vector3Like | null): void;
  /** Hides the body, but not its pet. */
  setBodyHidden?(hidden: boolean): void;
  setPetRest?(spot: PetRestSpot | null): void;
};

export type CharacterKitOptions = {
  /** True if the character holds the room's tablet in both hands. */
  readonly tablet?: boolean;
  /** Radius of the platform that the character stands on. Its pet walks around on it. */
  readonly petStageRadius?: number;
};

/** Creates characters. They share their models, which are loaded only once. */
export type CharacterKit = {
  /** Accepts any stored or received value as the appearance. */
  readonly create: (appearance: unknown, options?: CharacterKitOptions) => CharacterBody;
  /** Does the slow part of `create` in advance, in steps too short to notice. */
  readonly prepare: (appearance: CharacterAppearance) => Promise<void>;
  /** Creates a pet on its own, by its index in the list of pets. Returns null for "none". */
  readonly pet: (index: number, color: string) => PetModel | null;
  /** Call this after disposing all bodies created here, because they share its models. */
  readonly dispose: () => void;
};
