import { createContext, useContext } from 'react';
import { type StoreApi, useStore } from 'zustand';
import { createStore } from 'zustand/vanilla';
import type { RoomAvatar, RoomChatMessage, TvQueueItem } from '#contract/loungeHub.ts';
import type { CameraView, LoungeScene, ScenePrompt, TvAnchor } from '../scene/loungeScene.ts';
import type { LoungeSession, RoomVideo } from '../session/loungeSession.ts';

/** The photo that the user has not left in the den yet. It waits for them there while the memories are closed. */
export type MemoryDraft = {
  readonly photo: Blob | null;
  readonly caption: string;
  /** What is on its way to the wall: this photo, or one before it. */
  readonly pinning: Blob | null;
};

/** What the controls over an open room show. */
export type RoomView = {
  /** Null until the room is opened. */
  readonly session: LoungeSession | null;
  /** Null where there is no 3D, and while another theme is built. What was set in one scene has to be set in the next. */
  readonly scene: LoungeScene | null;
  /** There is a picture of the room. */
  readonly isSeen: boolean;
  /** Why the last theme could not be shown. */
  readonly sceneError: string;

  /** How the connection is, and what came of what was asked over it. */
  readonly status: string;
  /** What the scene says. It stays true when the room is joined again. */
  readonly sceneStatus: string;
  readonly avatars: readonly RoomAvatar[];
  readonly messages: readonly RoomChatMessage[];
  readonly video: RoomVideo | null;
  readonly queue: readonly TvQueueItem[];
  /** Grows when the den's photos or notes have changed. */
  readonly memoriesVersion: number;
  readonly memoryDraft: MemoryDraft;

  readonly hint: string;
  readonly prompt: ScenePrompt | null;
  readonly cameraView: CameraView;
  readonly isFirstPerson: boolean;
  readonly isSeated: boolean;
  readonly isTvFocused: boolean;
  /** How loud the TV is where the user stands, 0 to 1. */
  readonly tvGain: number;
  /** Moves the TV's controls to where its screen is seen. Called on every frame. */
  readonly placeTvControls: ((anchor: TvAnchor) => void) | null;
};

export type RoomViewStore = StoreApi<RoomView>;

export const createRoomView = (): RoomViewStore =>
  createStore<RoomView>()(() => ({
    session: null,
    scene: null,
    isSeen: false,
    sceneError: '',
    status: 'Joining lounge...',
    sceneStatus: '',
    avatars: [],
    messages: [],
    video: null,
    queue: [],
    memoriesVersion: 0,
    memoryDraft: { photo: null, caption: '', pinning: null },
    hint: 'Click the room to look around · WASD to move · E to sit · Alt: toggle cursor',
    prompt: null,
    cameraView: 'follow',
    isFirstPerson: true,
    isSeated: false,
    isTvFocused: false,
    tvGain: 1,
    placeTvControls: null,
  }));

export const RoomViewContext = createContext<RoomViewStore>(createRoomView());

/** The store itself, for what is asked only when something is pressed. */
export const useRoomViewStore = (): RoomViewStore => useContext(RoomViewContext);

export const useRoomView = <Value>(select: (view: RoomView) => Value): Value =>
  useStore(useRoomViewStore(), select);
