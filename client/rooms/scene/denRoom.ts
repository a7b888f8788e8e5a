import type { Group, Object3D, Scene } from 'three';
import type { DenEffectKind } from '#contract/loungeHub.ts';
import type { DenLayout } from '#contract/places/denLayout.ts';
import type { FloorPoint } from '#rules/rooms/floor.ts';
import type { BuiltRoom } from '../themes/kit/builtRoom.ts';

/**
 * A wall mirror in two versions at the same position: one that reflects, which renders the room a
 * second time, and a plain one.
 */
export type DenMirror = { readonly reflector: Object3D; readonly fallback: Object3D };

export type DenRoomController = BuiltRoom & {
  readonly mirrors: readonly DenMirror[];
  /**
   * Closes the doors in these walls, and opens all others, away from a person at `from`. Returns true if any
   * doorway became free or blocked.
   */
  setDoors(closed: ReadonlySet<number>, animate?: boolean, from?: FloorPoint | null): boolean;
  setDashboard(text: string, canOpen: boolean): void;
  setMusicPlaying(on: boolean): void;
  effect(kind: DenEffectKind, itemIndex: number): void;
};

/** Adds a group named `den` to the scene, and everything that blocks the way to the collider group. */
export type BuildDenRoom = (
  scene: Scene,
  colliders: Group,
  den: DenLayout,
  onError: (text: string) => void,
) => DenRoomController;

/** Data in a mesh's `userData` that describes what a click on the mesh does in a den. Set by the den's builder. */
export type DenMarks = {
  readonly denAction?: { readonly action: string; readonly index: number };
  readonly denMusic?: boolean;
  readonly denJukebox?: boolean;
  readonly denMemories?: boolean;
  /** The index of the photo board among the den's items. */
  readonly denBoard?: number;
  readonly denDashboard?: boolean;
  /** The index of the door's wall. */
  readonly denDoor?: number;
};
