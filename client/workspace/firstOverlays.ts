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

/** What may appear in the first moment, or while nothing can be loaded. All others begin in `FollowUp.tsx`. */
export const firstOverlays = {
  announcement: AnnouncementBanner,

  /** The direct call. */
  call: CallOverlay,

  /** A few words about the voice channel, such as why the user is no longer in it. */
  voiceNotice: VoiceNoticeOverlay,

  callRing: CallRingOverlay,

  pictureInPicture: PictureInPictureOverlay,

  gameDetails: GameDetailsModal,

  /** A film, a show or somebody's collection, from wherever it was opened. */
  watchDialog: WatchDialog,

  reconnecting: ReconnectingBanner,
};
