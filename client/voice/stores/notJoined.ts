/*
 * Lets callers use a talk's actions without first checking that a talk exists, because these do
 * nothing and touch no state.
 */
import type { TalkActions } from '../types.ts';

/** The actions of a talk while there is none. */
export const NOT_JOINED: TalkActions = {
  toggleMute: () => undefined,
  toggleDeafen: () => undefined,
  // Async, so callers still get a promise, which resolves at once.
  toggleCamera: async () => undefined,
  flipCamera: async () => undefined,
  toggleScreen: async () => undefined,
  setScreenQuality: async () => undefined,
  setCameraQuality: async () => undefined,
  watchScreenAudio: () => undefined,
  unwatchScreenAudio: () => undefined,
  setUserVolume: () => undefined,
  refreshUserAudio: () => undefined,
  changeInputDevice: () => undefined,
  changeOutputDevice: () => undefined,
  linkStats: () => null,
  diagnostics: () => '',
};
