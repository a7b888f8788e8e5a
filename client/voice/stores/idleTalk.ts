import type { OwnSound, TalkState } from '../talk/talkState.ts';

/** Nobody is talking. Whether the user is muted has its own rule. */
export const IDLE_TALK: Omit<TalkState, keyof OwnSound> = {
  connecting: false,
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
