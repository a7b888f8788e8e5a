/*
 * Decides which docks are in the sidebar from the voice and call stores. The two are independent,
 * so both can show at once, each in its own container with a leave button to fall back on.
 */
import { Contained } from '#ui/notices/Contained.tsx';
import { requestLeaveVoice } from '../channel/leaveVoice.ts';
import { LeaveButton } from '../controls/LeaveButton.tsx';
import { isCallSmall, useCall } from '../stores/call.ts';
import { useVoice } from '../stores/voice.ts';
import { CallDock } from './CallDock.tsx';
import styles from './dock.module.css';
import { VoiceDock } from './VoiceDock.tsx';

/** The user's voice channel and call. The user can leave them even if the dock fails to render. */
export default function TalkDocks() {
  // This is also the container's key, so moving to another channel mounts a fresh container and a
  // failure in the last one doesn't carry over.
  const channelId = useVoice(state => state.channelId);
  const partner = useCall(({ status, other }) => (status === 'active' ? other : null));
  // The empty box is there just while the small call has no rectangle of its own.
  const hasSmallCall = useCall(call => isCallSmall(call) && call.smallRect === null);
  return (
    <>
      {channelId !== null && (
        <Contained key={channelId} instead={<LeaveButton label="Disconnect" onLeave={requestLeaveVoice} />}>
          <VoiceDock channelId={channelId} />
        </Contained>
      )}
      {hasSmallCall && <div className={styles.smallCall} />}
      {partner && (
        <Contained
          record={partner}
          instead={<LeaveButton label="Leave direct call" onLeave={useCall.getState().endCall} />}
        >
          <CallDock other={partner} />
        </Contained>
      )}
    </>
  );
}
