import type { Object3D, Ray } from 'three';
import type { DenEffectKind } from '#contract/loungeHub.ts';
import type { DenLayout } from '#contract/places/denLayout.ts';
import type { RoomTheme } from '#contract/places/servers.ts';
import type { Triple } from '#scene/pieces.ts';
import type { LoungeSession } from '../session/loungeSession.ts';
import type { GameActivityGroup } from '../themes/gameActivities.ts';
import type { BuildDenRoom } from './denRoom.ts';

/** What is shown with somebody's avatar. */
export type AvatarUserInfo = {
  readonly displayName: string;
  readonly accentColor: string | null;
  readonly speaking: boolean;
  readonly muted: boolean;
  readonly deafened: boolean;
  readonly sharingScreen: boolean;
};

export type CameraView = 'follow' | 'overview';

/** A point of the scene's element, in pixels. */
export type ViewPoint = { readonly x: number; readonly y: number };

/** What the user can do where they are: with a seat, with a thing beside them, or with both. */
export type ScenePrompt = ViewPoint & {
  /** `none` when there is only something to use. */
  readonly action: 'sit' | 'lie' | 'stand' | 'none';
  readonly use?: ViewPoint & { readonly label: string; readonly key: 'E' | 'F' };
};

/** Where the TV's controls belong: below the middle of its screen. */
export type TvAnchor = ViewPoint & { readonly visible: boolean };

/** How the camera looks at a game table. */
export type TableFocus = { readonly target: Triple; readonly position: Triple };

/** Takes the pointer's ray into the room. Answers whether a click was taken, or a hover is over something to take. */
export type TablePointer = (ray: Ray, kind: 'click' | 'hover') => boolean;

/** What a den adds to a room. What has no callback here can't be used in the den. */
export type DenServices = {
  readonly build: BuildDenRoom;
  /** Its owner is changing it: then only its doors can be used. */
  isDecorating?(): boolean;
  onOpenDashboard?(): void;
  /** With the place of a photo board among the den's items; without one for all memories. */
  onOpenMemories?(board?: number): void;
  onOpenMusic?(): void;
  /** One of the interactive pieces was used. */
  onDenAction?(action: string, itemIndex: number): void;
};

/** What `createLoungeScene` is given. Nothing is called after `dispose`. */
export type LoungeSceneSetup = {
  /** The scene fills it, and follows its size. */
  readonly container: HTMLElement;
  readonly session: LoungeSession;
  readonly theme: RoomTheme;
  /** Asked on every frame. */
  userInfo(userId: string): AvatarUserInfo;
  /** Failures and notices for the room's status line. */
  onStatus(text: string): void;
  /** Now the room can be seen. */
  onFirstPicture?(): void;
  onPrompt?(prompt: ScenePrompt | null): void;
  onViewChange?(view: CameraView): void;
  /** How mouse and keys work now. */
  onHint?(text: string): void;
  onScreenFocusChange?(focused: boolean): void;
  /** On every drawn frame: move an element, render nothing. The record is used again for the next frame. */
  onTvAnchor?(anchor: TvAnchor): void;
  /** On every drawn frame: how loud the TV is where the user stands, 0 to 1. */
  onTvGain?(gain: number): void;
  /** Shown in the Lounge. */
  readonly server?: {
    readonly name: string;
    readonly iconUrl: string | null;
    readonly bannerUrl: string | null;
  };
  readonly den?: DenServices;
};

/** The 3D view of one open room. */
export type LoungeScene = {
  /** Whom a point of the page shows, as their user id; never the user themselves. */
  pickAvatar(clientX: number, clientY: number): string | null;
  /** What is seen now, as a JPEG. */
  snapshot(): Promise<Blob | null>;
  /** Gets up, or sits on the nearest free seat in reach, or on the given one. */
  sitOrStand(seat?: number): void;
  /** Uses what the prompt offers. */
  interact(): void;
  setView(view: CameraView): void;
  setFirstPerson(on: boolean): void;
  /** Brings the TV before the camera. */
  setScreenFocus(on: boolean): void;
  setTableFocus(focus: TableFocus | null): void;
  setSoundsEnabled(on: boolean): void;
  tableSound(kind: string): void;
  fireDistance(metres: number): void;
  /** The cameras of people in the room, by user id, shown above them. */
  setCameraFeeds(feeds: ReadonlyMap<string, MediaStream>): void;
  /** Shows what somebody has said over their head. */
  showChat(userId: string, text: string): void;
  setGameActivities(groups: readonly GameActivityGroup[]): void;
  /** Builds the den anew. */
  setDen(den: DenLayout): void;
  setDenDashboard(text: string, canOpen: boolean): void;
  setDenMusic(playing: boolean): void;
  denEffect(kind: DenEffectKind, itemIndex: number): void;
  /** A shared screen on the room's TV. */
  setScreen(stream: MediaStream | null): void;
  /** A page on the room's TV. The element is drawn at 960 by 540 pixels. */
  setVideoElement(element: HTMLElement | null): void;
  setTablePointer(handler: TablePointer | null): void;
  addObject(object: Object3D): void;
  removeObject(object: Object3D): void;
  setNamedVisible(name: string, visible: boolean): void;
  /** Where a point of the room is seen; null behind the camera. */
  project(x: number, y: number, z: number): ViewPoint | null;
  setInputEnabled(on: boolean): void;
  focus(): void;
  resumeMouseLook(): void;
  dispose(): void;
};

/** Fails where there is no 3D. */
export type CreateLoungeScene = (setup: LoungeSceneSetup) => LoungeScene;
