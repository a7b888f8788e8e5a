import { lazyComponent } from '#core/lazyComponent.ts';
import { screenOf } from '#core/navigation/screens.ts';
import { desktopBridge } from '#core/platform/desktopBridge.ts';
import { Contained } from '#ui/notices/Contained.tsx';
import { useCall } from '#voice/stores/call.ts';
import { useVoice } from '#voice/stores/voice.ts';
import { UserChip } from './UserChip.tsx';

const ActivityDock = lazyComponent(() => import('#parts/activity/ActivityDock.tsx'));

/** The foot of every sidebar: what the user does, what they talk in, and the user. */
export function OwnPanel() {
  const isInChannel = useVoice(state => state.channelId !== null);
  const isInCall = useCall(state => state.status === 'active');
  const Docks = screenOf('voiceDock');
  return (
    <>
      {/* Browsers and phones cannot see what goes on beside them. */}
      {desktopBridge().activity && (
        <Contained instead={null}>
          <ActivityDock />
        </Contained>
      )}
      {(isInChannel || isInCall) && <Docks />}
      <UserChip />
    </>
  );
}
