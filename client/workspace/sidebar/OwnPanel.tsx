import { lazyComponent } from '#core/lazy/lazyComponent.ts';
import { getScreen } from '#core/navigation/screens.ts';
import { getDesktopBridge } from '#core/platform/desktopBridge.ts';
import { Contained } from '#ui/notices/Contained.tsx';
import { useCall } from '#voice/stores/call.ts';
import { useVoice } from '#voice/stores/voice.ts';
import { UserChip } from './UserChip.tsx';

const ActivityDock = lazyComponent(() => import('#parts/activity/ActivityDock.tsx'));

/** The lower part of every sidebar: the user's activity, their talk and their profile. */
export function OwnPanel() {
  const isInChannel = useVoice(state => state.channelId !== null);
  const isInCall = useCall(state => state.status === 'active');
  const Docks = getScreen('voiceDock');
  return (
    <>
      {/* Only the desktop app can detect other programs. */}
      {getDesktopBridge().activity && (
        <Contained instead={null}>
          <ActivityDock />
        </Contained>
      )}
      {(isInChannel || isInCall) && <Docks />}
      <UserChip />
    </>
  );
}
