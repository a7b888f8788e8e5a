import { GameDetailsModal } from '#games/details/GameDetailsModal.tsx';
import {
  CallOverlay,
  CallRingOverlay,
  PictureInPictureOverlay,
  VoiceNoticeOverlay,
} from '#voice/CallOverlays.tsx';
import { WatchDialog } from '#watch/WatchDialog.tsx';
import { AnnouncementBanner } from './notices/AnnouncementBanner.tsx';
import { ReconnectingBanner } from './notices/ReconnectingBanner.tsx';

/** Overlays that may be needed immediately, or while nothing can be loaded. All others are in `FollowUp.tsx`. */
export const firstOverlays = {
  announcement: AnnouncementBanner,

  call: CallOverlay,

  /** A notice about the voice channel, such as the reason why the user was muted. */
  voiceNotice: VoiceNoticeOverlay,

  callRing: CallRingOverlay,

  pictureInPicture: PictureInPictureOverlay,

  gameDetails: GameDetailsModal,

  /** A film, a show or someone's collection, opened from anywhere. */
  watchDialog: WatchDialog,

  reconnecting: ReconnectingBanner,
};
