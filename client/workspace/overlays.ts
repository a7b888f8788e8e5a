import type { Overlays } from '#core/navigation/screens.ts';
import { DenHost } from '#den/entry/DenHost.tsx';
import { GameDetailsModal } from '#games/details/GameDetailsModal.tsx';
import { RoomSwitchDialog } from '#rooms/host/RoomSwitchDialog.tsx';
import { ServerRoomHost } from '#rooms/host/ServerRoomHost.tsx';
import {
  CallOverlay,
  CallRingOverlay,
  PictureInPictureOverlay,
  VoiceNoticeOverlay,
} from '#voice/CallOverlays.tsx';
import { ScreenSourcePicker } from '#voice/capture/ScreenSourcePicker.tsx';
import { WatchDialog } from '#watch/WatchDialog.tsx';
import { AnnouncementBanner } from './notices/AnnouncementBanner.tsx';
import { AppToasts } from './notices/AppToasts.tsx';
import { ReconnectingBanner } from './notices/ReconnectingBanner.tsx';

/**
 * What may appear over every screen, in this order. Each is there as long as somebody is signed in, and decides itself
 * whether it shows anything. What it shows in the rare case, it loads late.
 */
export const overlays: Overlays = {
  announcement: AnnouncementBanner,

  /** The 3D room of a voice channel. */
  serverRoom: ServerRoomHost,

  /** A den, and who asks to enter the user's own. */
  den: DenHost,

  /** Asks whether to leave one 3D room for another. */
  roomSwitch: RoomSwitchDialog,

  /** The direct call. */
  call: CallOverlay,

  /** A few words about the voice channel, such as why the user is no longer in it. */
  voiceNotice: VoiceNoticeOverlay,

  callRing: CallRingOverlay,

  pictureInPicture: PictureInPictureOverlay,

  /** Which screen to share: the desktop application asks. */
  screenSourcePicker: ScreenSourcePicker,

  gameDetails: GameDetailsModal,

  /** A film, a show or somebody's collection, from wherever it was opened. */
  watchDialog: WatchDialog,

  /** Friends who invite, buzz or begin to play. */
  toasts: AppToasts,

  reconnecting: ReconnectingBanner,
};
