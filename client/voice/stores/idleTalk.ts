import type { TalkState } from '../talk/talkState.ts';

/** Nobody is talking, and the next talk begins with the sound on. */
export const IDLE_TALK: TalkState = {
  connecting: false,
  muted: false,
  deafened: false,
  speaking: false,
  cameraOn: false,
  cameraFacing: 'user',
  screenOn: false,
  peers: {},
  videoStreams: {},
  screenStreams: {},
  watchedScreenIds: [],
  selfVideo: null,
  selfScreen: null,
};
