import { useEffect } from 'react';
import { followScheduledFailures } from '#chat/later/scheduled.ts';
import { combineStops } from '#core/listeners.ts';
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

  /** An open den, and requests to enter the user's own. */
  den: DenHost,

  /** Asks before switching from one 3D room to another. */
  roomSwitch: RoomSwitchDialog,

  /** Lets the user choose the screen to share in the desktop app. */
  screenSourcePicker: ScreenSourcePicker,

  /** Notifications about friends who invite or buzz the user, or start a game. */
  toasts: AppToasts,
};

/**
 * Everything that a signed-in user needs, but not on the first screen. Starts after that screen, so each part has to find
 * out by itself what has already happened.
 */
export default function FollowUp() {
  useEffect(
    () => combineStops([followScheduledFailures(), startActivitySharing(), startEvents(), publishBadge()]),
    [],
  );
  return <Overlays views={views} />;
}
