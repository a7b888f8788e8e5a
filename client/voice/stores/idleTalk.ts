import type { MuteState, TalkState } from '../talk/talkState.ts';

/** State while there is no talk. Without the mute state, because the user can already choose that for the next channel. */
export const IDLE_TALK: Omit<TalkState, keyof MuteState> = {
  connecting: false,
  speaking: false,
  cameraOn: false,
  cameraOpening: false,
  cameraFacing: 'user',
  screenOn: false,
  peers: {},
  videoStreams: {},
  screenStreams: {},
  watchedScreenIds: [],
  picked: undefined,
  selfVideo: null,
  selfScreen: null,
};
