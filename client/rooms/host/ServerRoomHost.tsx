import { Component, type ReactNode, useEffect, useMemo, useState } from 'react';
import { lazyComponent } from '#core/lazy/lazyComponent.ts';
import { useRoom } from '#core/navigation/room.ts';
import { isDesktop } from '#core/platform/platform.ts';
import { useAuth } from '#core/session/auth.ts';
import { Button } from '#ui/controls/Button.tsx';
import { requestLeaveVoice } from '#voice/channel/leaveVoice.ts';
import { useVoicePeople } from '#voice/channel/people.ts';
import { useVoice } from '#voice/stores/voice.ts';
import { enterAwaitedRoom } from './enterAwaitedRoom.ts';
import styles from './serverRoom.module.css';

const Lounge = lazyComponent(
  () => import('../overlay/Lounge.tsx'),
  undefined,
  <div className={`stage ${styles.instead}`} role="status">
    Opening your room...
  </div>,
);

const closeRoom = () => useRoom.getState().closeServer();

/** Shows the 3D room of the joined voice channel while the user wants to be there. */
export function ServerRoomHost() {
  const requestedId = useRoom(state => state.serverRoomId);
  const channelId = useVoice(state => state.channelId);
  const theme = useVoice(state => state.roomTheme);
  const userId = useAuth(state => state.user?.id);
  useEffect(enterAwaitedRoom, []);
  // Loads the room's code early for people in its voice channel, because they may enter it next.
  const mayEnterSoon = isDesktop && channelId !== null && theme !== 'None';
  useEffect(() => {
    if (mayEnterSoon) Lounge.preload();
  }, [mayEnterSoon]);

  const isOpen = requestedId === channelId && theme !== 'None';
  useEffect(() => {
    if (requestedId && !isOpen) closeRoom();
  }, [requestedId, isOpen]);
  return (
    requestedId &&
    userId &&
    isOpen && (
      <RoomErrorBoundary key={requestedId}>
        <ServerRoom channelId={requestedId} userId={userId} />
      </RoomErrorBoundary>
    )
  );
}

function ServerRoom({ channelId, userId }: { channelId: string; userId: string }) {
  const [isMissing, setMissing] = useState(false);
  // The error boundary shows a message for this.
  if (isMissing) throw new Error('The 3D room could not be loaded.');
  const theme = useVoice(state => state.roomTheme);
  const name = useVoice(state => state.channelName) ?? 'Voice';
  const members = useVoicePeople(useVoice(state => state.serverId));
  // People who have left the server keep their names in the room's chat.
  const [known] = useState(members);
  const people = useMemo(() => new Map([...known, ...members]), [known, members]);
  return (
    <Lounge
      channelId={channelId}
      channelName={name}
      roomTheme={theme}
      userId={userId}
      usersById={people}
      // If the room closes before the user has entered it, its code couldn't be loaded.
      onClose={() => (useRoom.getState().room ? closeRoom() : setMissing(true))}
      onRequestLeave={requestLeaveVoice}
    />
  );
}

/** Catches errors of the 3D room, so that the rest of the app and the call continue. */
class RoomErrorBoundary extends Component<{ children: ReactNode }> {
  override state = { hasFailed: false };

  static getDerivedStateFromError() {
    return { hasFailed: true };
  }

  override componentDidCatch(error: unknown) {
    console.error('Could not render the 3D room.', error);
  }

  override render() {
    if (!this.state.hasFailed) return this.props.children;
    return (
      <div className={`stage ${styles.instead}`} role="alert">
        3D room could not load. Your voice call is still active.
        <Button autoFocus onClick={closeRoom}>
          Close room
        </Button>
      </div>
    );
  }
}
