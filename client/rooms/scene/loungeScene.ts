import type { Object3D, Ray } from 'three';
import type { DenEffectKind } from '#contract/loungeHub.ts';
import type { DenLayout } from '#contract/places/denLayout.ts';
import type { RoomTheme } from '#contract/places/servers.ts';
import type { Triple } from '#scene/pieces.ts';
import type { LoungeSession } from '../session/loungeSession.ts';
import type { GameActivityGroup } from '../themes/gameActivities.ts';
import type { ServerPictures } from '../themes/lounge/serverPictures.ts';
import type { BuildDenRoom } from './denRoom.ts';

export type AvatarUserInfo = {
  readonly displayName: string;
  readonly accentColor: string | null;
  readonly speaking: boolean;
  readonly muted: boolean;
  readonly deafened: boolean;
  readonly sharingScreen: boolean;
};

export type CameraView = 'follow' | 'overview';

/** A position inside the scene's element, in pixels. */
export type ViewPoint = { readonly x: number; readonly y: number };

/** The actions offered at the user's position: for a seat, for something next to them, or for both. */
export type ScenePrompt = ViewPoint & {
  /** `none` if the prompt doesn't offer anything for a seat. */
  readonly action: 'sit' | 'lie' | 'stand' | 'none';
  readonly use?: ViewPoint & { readonly label: string; readonly key: 'E' | 'F' };
};

/** The position of the TV's controls, below the centre of its screen. */
export type TvAnchor = ViewPoint & { readonly visible: boolean };

export type TableFocus = { readonly target: Triple; readonly position: Triple };

/**
 * Handles a click or hover with a ray into the room. Returns true if the click was used, or if there is something
 * to click under the pointer.
 */
export type TablePointer = (ray: Ray, kind: 'click' | 'hover') => boolean;

/** The callbacks of a den. Things whose callback is missing can't be used. */
export type DenServices = {
  readonly build: BuildDenRoom;
  /** True while the owner is editing the den. Only doors can be used then. */
  isDecorating?(): boolean;
  onOpenDashboard?(): void;
  /** `board` is the index of a photo board among the den's items. Without it, all memories open. */
  onOpenMemories?(board?: number): void;
  onOpenMusic?(): void;
  /** Called when the user uses an interactive piece of furniture. */
  onDenAction?(action: string, itemIndex: number): void;
};

/** Options for `createLoungeScene`. No callback is called after `dispose`. */
export type LoungeSceneSetup = {
  /** The element that the scene fills. The scene adapts when the element's size changes. */
  readonly container: HTMLElement;
  readonly session: LoungeSession;
  readonly theme: RoomTheme;
  /** Called on every frame, for each person. */
  userInfo(userId: string): AvatarUserInfo;
  /** Receives errors and notices for the room's status line. */
  onStatus(text: string): void;
  /** Called when the room becomes visible. */
  onFirstPicture?(): void;
  onPrompt?(prompt: ScenePrompt | null): void;
  onViewChange?(view: CameraView): void;
  /** Receives a text that explains the current mouse and keyboard controls. */
  onHint?(text: string): void;
  onScreenFocusChange?(focused: boolean): void;
  /**
   * Called on every drawn frame, so only move an element, and don't re-render anything. The same object is
   * reused for the next frame.
   */
  onTvAnchor?(anchor: TvAnchor): void;
  /** Called on every drawn frame with the volume of the TV at the user's position, from 0 to 1. */
  onTvGain?(gain: number): void;
  /** Shown on the wall of the Lounge. */
  readonly server?: ServerPictures;
  readonly den?: DenServices;
};

export type LoungeScene = {
  /** Returns the id of the user at a point of the page, but never the signed-in user's. */
  pickAvatar(clientX: number, clientY: number): string | null;
  /** Returns the current view as a JPEG. */
  snapshot(): Promise<Blob | null>;
  /** Makes the user stand up, or sit down on the nearest free seat within reach. */
  sitOrStand(): void;
  /** Uses the thing that the prompt currently offers. */
  interact(): void;
  setView(view: CameraView): void;
  setFirstPerson(on: boolean): void;
  /** Fills the view with the TV, or returns to the previous view. */
  setScreenFocus(on: boolean): void;
  setTableFocus(focus: TableFocus | null): void;
  setSoundsEnabled(on: boolean): void;
  tableSound(kind: string): void;
  /** Sets the active cameras, by user id. Their videos appear above the people. */
  setCameraFeeds(feeds: ReadonlyMap<string, MediaStream>): void;
  /** Shows a chat message above a person's head. */
  showChat(userId: string, text: string): void;
  setGameActivities(groups: readonly GameActivityGroup[]): void;
  setDen(den: DenLayout): void;
  setDenDashboard(text: string, canOpen: boolean): void;
  setDenMusic(playing: boolean): void;
  denEffect(kind: DenEffectKind, itemIndex: number): void;
  setScreen(stream: MediaStream | null): void;
  /** Shows a page on the room's TV. The element is 960 × 540 pixels. */
  setVideoElement(element: HTMLElement | null): void;
  setTablePointer(handler: TablePointer | null): void;
  addObject(object: Object3D): void;
  removeObject(object: Object3D): void;
  setNamedVisible(name: string, visible: boolean): void;
  /** Converts a point of the room to its position in the scene's element. Null if the point is behind the camera. */
  project(x: number, y: number, z: number): ViewPoint | null;
  setInputEnabled(on: boolean): void;
  focus(): void;
  resumeMouseLook(): void;
  dispose(): void;
};

/** Throws an error if 3D isn't available. */
export type CreateLoungeScene = (setup: LoungeSceneSetup) => LoungeScene;
