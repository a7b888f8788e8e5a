import type { Object3D, Sprite, Vector3, Vector3Like } from 'three';
import type { CharacterAppearance } from '#contract/people/character.ts';
import type { PetModel, PetPose } from './petModel.ts';

/** The height that name tags are placed for, in metres. */
export const USUAL_HEIGHT = 1.8;

/** Pets grow with their owners, of whom this is the height. */
export const petScaleFor = (height: number): number => (Math.max(0.75, height) / USUAL_HEIGHT) * 1.3;

export type CharacterPose = 'idle' | 'walk' | 'sit';

/** Where a pet rests while its owner sits, and where it goes when it gets up. */
export type PetRestSpot = Vector3Like & {
  readonly heading: number;
  readonly pose: PetPose;
  readonly exit?: Vector3Like;
};

/** A living character, whatever it is made of. */
export type CharacterBody = {
  /** Stands on the floor between the feet and faces +z. Its owner places and turns it; the body never does. */
  readonly object: Object3D;
  /** Metres by which it is taller than usual. It may change as models arrive. */
  readonly labelOffset?: number;
  /**
   * Once a frame. A step of 0 seconds takes the pose without going on in time. `pace`: how fast it walks over the floor, in
   * metres a second; unless said, as fast as people walk in rooms.
   */
  animate(pose: CharacterPose, step: number, pace?: number): void;
  /** Begins an emote in place of a running one; false if there is none of that name. */
  emote(name: string): boolean;
  /** Turns the head, in radians: yaw to the character's left, pitch upwards. (0, 0) leaves it to itself. */
  look?(yaw: number, pitch: number): void;
  /** Where the top of the head is now, however the body sits or lies, with what is worn on it. In the world. */
  crown(into: Vector3): Vector3;
  /** How far to lift somebody who lies, until their back rests on what they lie on. */
  readonly backDepth: number;
  /** How high over the floor the seat is that it sits on: its legs reach down as far as they can. */
  setSeat(height: number): void;
  dispose(): void;

  /** Only characters with a pet or effects have these. */
  readonly petTag?: Sprite | null;
  petTrick?(kind: string): void;
  /** The pet follows this point instead of its owner; null brings it back. */
  setPetFollow?(position: Vector3Like | null): void;
  /** Hides the body and leaves its pet in sight. */
  setBodyHidden?(hidden: boolean): void;
  setPetRest?(spot: PetRestSpot | null): void;
};

export type CharacterKitOptions = {
  /** Holds the room's tablet in both hands. */
  readonly tablet?: boolean;
  /** The radius of the platform that the character stands on: its pet then circles there. */
  readonly petStageRadius?: number;
};

/** Makes characters out of models that are loaded once. */
export type CharacterKit = {
  /** The appearance may be anything stored or received. */
  readonly create: (appearance: unknown, options?: CharacterKitOptions) => CharacterBody;
  /** Does the slow part of `create` beforehand, in steps too short to be felt. */
  readonly prepare: (appearance: CharacterAppearance) => Promise<void>;
  /** A pet on its own, by its position in the list; null for none. */
  readonly pet: (index: number, color: string) => PetModel | null;
  /** After all its bodies: they share its models. */
  readonly dispose: () => void;
};
