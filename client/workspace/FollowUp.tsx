import { useEffect } from 'react';
import { startScheduled } from '#chat/later/scheduled.ts';
import { together } from '#core/listeners.ts';
import { startActivitySharing } from '#core/people/activity/activitySharing.ts';
import { startEvents } from '#core/servers/events.ts';
import { DenHost } from '#den/entry/DenHost.tsx';
import { RoomSwitchDialog } from '#rooms/host/RoomSwitchDialog.tsx';
import { ServerRoomHost } from '#rooms/host/ServerRoomHost.tsx';
import { ScreenSourcePicker } from '#voice/capture/ScreenSourcePicker.tsx';
import { AppToasts } from './notices/AppToasts.tsx';
import { Overlays } from './Overlays.tsx';
import { publishBadge } from './rail/publishBadge.ts';

const views = {
  /** The 3D room of a voice channel. */
  serverRoom: ServerRoomHost,

  /** A den, and who asks to enter the user's own. */
  den: DenHost,

  /** Asks whether to leave one 3D room for another. */
  roomSwitch: RoomSwitchDialog,

  /** Which screen to share: the desktop application asks. */
  screenSourcePicker: ScreenSourcePicker,

  /** Friends who invite, buzz or begin to play. */
  toasts: AppToasts,
};

/**
 * What is there as long as somebody is signed in, and yet not needed for the first picture: it begins right after that.
 * What begins here must find out by itself what has happened before.
 */
export default function FollowUp() {
  useEffect(() => together([startScheduled(), startActivitySharing(), startEvents(), publishBadge()]), []);
  return <Overlays views={views} />;
}
