import { createContext, useContext } from 'react';
import { type StoreApi, useStore } from 'zustand';
import { createStore } from 'zustand/vanilla';
import type { RoomAvatar, RoomChatMessage, TvQueueItem } from '#contract/loungeHub.ts';
import type { CameraView, LoungeScene, ScenePrompt, TvAnchor } from '../scene/loungeScene.ts';
import type { LoungeSession, RoomVideo } from '../session/loungeSession.ts';

type RoomView = {
  /** Null until the room is open. */
  readonly session: LoungeSession | null;
  /** Null on devices without 3D, and while another theme loads. Apply settings again to each new scene. */
  readonly scene: LoungeScene | null;
  /** True after the first frame of the room has been drawn. */
  readonly isSeen: boolean;
  /** Error message if the last theme couldn't be shown. */
  readonly sceneError: string;

  /** The state of the connection, or the result of the last action. */
  readonly status: string;
  /** A message from the scene. It isn't cleared when the user rejoins the room. */
  readonly sceneStatus: string;
  readonly avatars: readonly RoomAvatar[];
  readonly messages: readonly RoomChatMessage[];
  readonly video: RoomVideo | null;
  readonly queue: readonly TvQueueItem[];
  /** Increases whenever the den's photos or notes change. */
  readonly memoriesVersion: number;

  readonly hint: string;
  readonly prompt: ScenePrompt | null;
  readonly cameraView: CameraView;
  readonly isFirstPerson: boolean;
  readonly isSeated: boolean;
  readonly isTvFocused: boolean;
  /** Volume of the TV at the user's position, from 0 to 1. */
  readonly tvGain: number;
  /** Moves the TV's controls to the position of its screen in the view. Called on every frame. */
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

/** Returns the store itself, for values that are only needed when the user does something. */
export const useRoomViewStore = (): RoomViewStore => useContext(RoomViewContext);

export const useRoomView = <Value>(select: (view: RoomView) => Value): Value =>
  useStore(useRoomViewStore(), select);
