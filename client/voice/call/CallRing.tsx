import { Phone, PhoneOff, Video } from 'lucide-react';
import { getAvatarProps } from '#parts/avatarProps.ts';
import { Button } from '#ui/controls/Button.tsx';
import { joinClasses } from '#ui/joinClasses.ts';
import { Dialog } from '#ui/layers/Dialog.tsx';
import { isTyping } from '#ui/layers/focus/focusNear.ts';
import { isTypingOutside } from '#ui/layers/focus/isTypingOutside.ts';
import { Avatar } from '#ui/people/Avatar.tsx';
import { useBusy } from '../controls/useBusy.ts';
import { toggleFullscreen } from '../fullscreen.ts';
import { useCall } from '../stores/call.ts';
import styles from './callRing.module.css';

/** Answers the call. Leaves full screen first, because a film would cover the button to hang up. */
function answer(withVideo?: boolean) {
  toggleFullscreen(null);
  return useCall.getState().acceptIncoming(withVideo);
}

/** Shown while a call rings, on this device or for the person being called. */
export default function CallRing() {
  const status = useCall(state => state.status);
  const other = useCall(state => state.other);
  const video = useCall(state => state.video);
  const isIncoming = status === 'incoming';
  // Answering may take a while, because the user may have to allow the microphone first.
  const [isAccepting, accept] = useBusy(() => answer());
  const [isAcceptingVideo, acceptVideo] = useBusy(() => answer(true));
  const [isEnding, end] = useBusy(() => {
    const { declineIncoming, cancelOutgoing } = useCall.getState();
    return isIncoming ? declineIncoming() : cancelOutgoing();
  });
  const isAnswered = isAccepting || isAcceptingVideo;
  if (!other || !(isIncoming || status === 'outgoing')) return null;
  const kind = video ? 'video' : 'voice';
  return (
    <Dialog
      // The dialog stays until the call is answered or over.
      busy
      // An incoming call doesn't take the focus from someone who is typing at that moment. An outgoing call leaves the
      // focus in any text field, until the other person answers.
      leavesFocus={isIncoming ? isTyping : isTypingOutside}
      onClose={() => undefined}
      className={`call-modal-overlay ${styles.ring}`}
      title={
        <>
          <Avatar
            {...getAvatarProps(other)}
            size={96}
            className={joinClasses(styles.face, isIncoming && styles.pulsing)}
          />
          {/* An alert is announced even while the focus stays in a text field. */}
          <span role={isIncoming ? 'alert' : undefined}>
            {!isIncoming && 'Calling '}
            <bdi>{other.displayName}</bdi>
            {isIncoming && ' is calling'}
          </span>
        </>
      }
      actions={
        isIncoming ? (
          <>
            <Button
              kind="primary"
              size="large"
              data-tip="Accept"
              busy={isAnswered && 'Connecting…'}
              onClick={accept}
            >
              {video ? <Video /> : <Phone />} Accept
            </Button>
            {!video && (
              <Button size="large" data-tip="Accept with video" disabled={isAnswered} onClick={acceptVideo}>
                <Video /> Video
              </Button>
            )}
            <Button kind="danger" size="large" data-tip="Decline" disabled={isEnding} onClick={end}>
              <PhoneOff /> Decline
            </Button>
          </>
        ) : (
          <Button kind="danger" size="large" data-tip="Cancel" disabled={isEnding} onClick={end}>
            <PhoneOff /> Cancel
          </Button>
        )
      }
    >
      <p className={styles.kind}>{isIncoming ? `Incoming ${kind} call` : 'Waiting for them to answer…'}</p>
    </Dialog>
  );
}
