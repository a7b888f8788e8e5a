import { screenOf } from '#core/navigation/screens.ts';
import { ActivityChip } from '#parts/activity/ActivityChip.tsx';
import { useCall } from '#voice/stores/call.ts';
import { useVoice } from '#voice/stores/voice.ts';
import { UserChip } from './UserChip.tsx';

/** The foot of every sidebar: what the user talks in, what they do, and the user. */
export function OwnPanel() {
  const isInChannel = useVoice(state => state.channelId !== null);
  const isInCall = useCall(state => state.status === 'active');
  const Docks = (isInChannel || isInCall) && screenOf('voiceDock');
  return (
    <>
      {Docks && <Docks />}
      <ActivityChip />
      <UserChip />
    </>
  );
}
