import type { OwnSound, TalkState } from '../talk/talkState.ts';

/** The state without a talk. Muting is kept in `ownSound`. */
export const IDLE_TALK: Omit<TalkState, keyof OwnSound> = {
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
