import type { Overlays } from '#core/navigation/screens.ts';
import { CallOverlay, CallRingOverlay, PictureInPictureOverlay } from '#voice/CallOverlays.tsx';
import { ScreenSourcePicker } from '#voice/capture/ScreenSourcePicker.tsx';

/**
 * What may appear over every screen, in this order. Each is there as long as somebody is signed in, and decides itself
 * whether it shows anything. Null: not built yet. What it shows in the rare case, it loads late.
 */
export const overlays: Overlays = {
  announcement: null,

  /** The 3D room of a voice channel. */
  serverRoom: null,

  den: null,

  /** Asks whether to leave one 3D room for another. */
  roomSwitch: null,

  /** The direct call. */
  call: CallOverlay,

  callRing: CallRingOverlay,

  pictureInPicture: PictureInPictureOverlay,

  /** Which screen to share: the desktop application asks. */
  screenSourcePicker: ScreenSourcePicker,

  gameDetails: null,

  watchDialog: null,

  voiceInvites: null,

  /** Friends who buzz or begin to play. */
  friendActivity: null,

  reconnecting: null,
};
