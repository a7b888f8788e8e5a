import type { Group, Object3D, Scene } from 'three';
import type { DenEffectKind } from '#contract/loungeHub.ts';
import type { DenLayout } from '#contract/places/denLayout.ts';
import type { FloorPoint } from '#rules/rooms/floor.ts';
import type { BuiltRoom } from '../themes/kit/builtRoom.ts';

/** A wall mirror: one that reflects, which costs a second drawing of the room, and a plain one in the same place. */
export type DenMirror = { readonly reflector: Object3D; readonly fallback: Object3D };

/** A den's surroundings. */
export type DenRoomController = BuiltRoom & {
  readonly mirrors: readonly DenMirror[];
  /**
   * Closes the doors of these walls and opens all others, away from somebody at `from`. Answers whether another way
   * is free or blocked now.
   */
  setDoors(closed: ReadonlySet<number>, animate?: boolean, from?: FloorPoint | null): boolean;
  setDashboard(text: string, canOpen: boolean): void;
  setMusicPlaying(on: boolean): void;
  effect(kind: DenEffectKind, itemIndex: number): void;
};

/** Puts a group named `den` into the scene, and all that stands in the way into the collider group. */
export type BuildDenRoom = (
  scene: Scene,
  colliders: Group,
  den: DenLayout,
  onError: (text: string) => void,
) => DenRoomController;

/** What can be used in a den: the den's builder puts these into `userData` of the meshes that take the click. */
export type DenMarks = {
  readonly denAction?: { readonly action: string; readonly index: number };
  readonly denMusic?: boolean;
  readonly denJukebox?: boolean;
  readonly denMemories?: boolean;
  /** The photo board's place among the den's items. */
  readonly denBoard?: number;
  readonly denDashboard?: boolean;
  /** The door's wall. */
  readonly denDoor?: number;
};
