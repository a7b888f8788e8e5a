import { useCall } from '../stores/call.ts';
import { useVoice } from '../stores/voice.ts';
import { CallDock } from './CallDock.tsx';
import { VoiceDock } from './VoiceDock.tsx';

/** Whatever the user talks in now. */
export default function TalkDocks() {
  const channelId = useVoice(state => state.channelId);
  const partner = useCall(({ status, other }) => (status === 'active' ? other : null));
  return (
    <>
      {channelId !== null && <VoiceDock key={channelId} channelId={channelId} />}
      {partner && <CallDock other={partner} />}
    </>
  );
}
