import { useLayoutEffect, useRef, useState } from 'react';
import { useShallow } from 'zustand/react/shallow';
import { formatList } from '#core/text/format.ts';
import { useDelayedFlag } from '#core/time/useDelayedFlag.ts';
import { Button } from '#ui/controls/Button.tsx';
import { keepFocus } from '#ui/controls/keepFocus.ts';
import { joinClasses } from '#ui/joinClasses.ts';
import { useFocusHandover } from '#ui/layers/focus/focusNear.ts';
import { trackSurprise } from '#ui/layoutShifts.ts';
import { useCall } from '../stores/call.ts';
import type { CallState } from '../stores/callState.ts';
import { useVoice } from '../stores/voice.ts';
import type { VoiceState } from '../stores/voiceState.ts';
import { isBotConnection } from '../talk/peers.ts';
import styles from './alsoHeard.module.css';

type HeardText = {
  /** The texts before and after the channel's name. */
  readonly before: string;
  readonly after: string;
  readonly button: string;
  /**
   * What the button does. `hide` mutes the user in the channel and turns off their camera there. A shared screen
   * is stopped separately, because it may be a film for everyone.
   */
  readonly action: 'hide' | 'unmute' | 'end call';
  /** True if a second button offers to end the call, because the two people can talk in the channel as well. */
  readonly canEndCall?: boolean;
};

/**
 * The user is muted in the channel, and the other person has left the call. So nobody hears the user, although the main
 * mute button shows the microphone as on.
 */
const UNHEARD: HeardText = {
  before: "You're muted in ",
  after: '.',
  button: 'Unmute there',
  action: 'unmute',
};

/** Both people are in the channel. Nobody else is there, or the other person has already left the call. */
const TOGETHER: HeardText = {
  before: "You're both in ",
  after: ' and can talk there.',
  button: 'Leave call',
  action: 'end call',
};

type Call = Pick<CallState, 'status' | 'muted' | 'otherLeft' | 'other'>;
type Channel = Pick<VoiceState, 'channelId' | 'muted' | 'cameraOn' | 'screenOn' | 'peers'>;

/**
 * Returns the notice about the voice channel during a call, or while one rings. It says that people in the channel can hear
 * or see the user, or that nobody hears them in either talk. Returns null if there is nothing to say. The two talks are
 * muted separately, and each has its own camera and screen.
 */
export function getHeardText(call: Call, channel: Channel): HeardText | null {
  const { channelId, muted, cameraOn, screenOn } = channel;
  if (call.status === 'idle' || channelId === null) return null;
  if (muted && !cameraOn && !screenOn) return call.otherLeft && !call.muted ? UNHEARD : null;
  const people = Object.entries(channel.peers).filter(([connectionId]) => !isBotConnection(connectionId));
  const isOther = ([, { userId }]: (typeof people)[number]) => userId === call.other?.id;
  const canEndCall = call.status === 'active' && !muted && people.some(isOther);
  if (canEndCall && (call.otherLeft || people.every(isOther))) return TOGETHER;
  const can = [
    ...(muted ? [] : ['hear you']),
    ...(cameraOn ? ['see you'] : []),
    ...(screenOn ? ['see your screen'] : []),
  ];
  const isBoth = !muted && !call.otherLeft && !(call.status === 'active' && call.muted);
  const [withCamera, without] = muted
    ? ['Turn off camera there', 'Stop sharing there']
    : ['Mute and turn off camera there', 'Mute there'];
  return {
    before: 'People in ',
    after: ` can ${formatList(can)}${isBoth ? ' too' : ''}.`,
    button: cameraOn ? withCamera : without,
    action: 'hide',
    canEndCall,
  };
}

type AlsoHeardProps = {
  className?: string;
  /** Mutes the user in the channel. */
  onMute?(): void;
};

/**
 * How long a notice stays after it no longer applies, so that a quick second press doesn't hit whatever takes its place.
 */
const LINGERS_MS = 500;

const endCall = () => void useCall.getState().endCall();
const toggleThere = () => useVoice.getState().toggleMute();

/**
 * Shown during a call, or while one rings, if people in a voice channel can hear or see the user, too. Its button changes
 * only what the channel hears and sees. If the other person is in the channel as well, the user can end the call instead.
 */
export function AlsoHeard(props: AlsoHeardProps) {
  const call = useCall(
    useShallow(({ status, muted, otherLeft, other }) => ({ status, muted, otherLeft, other })),
  );
  const content = useVoice(useShallow(voice => getHeardText(call, voice)));
  const [last, setLast] = useState(content);
  // Keep the last notice for a moment, or another button would appear under the pointer, for example "Unmute there"
  // right after "Mute there".
  const isOver = !content || (last !== null && content.action !== last.action);
  const hasGone = useDelayedFlag(isOver, LINGERS_MS);
  if (content && content !== last && (!isOver || hasGone)) setLast(content);
  return last && !hasGone && <Line {...props} content={last} isOver={isOver} />;
}

type LineProps = AlsoHeardProps & { content: HeardText; isOver: boolean };

function Line({ content, isOver, className, onMute = toggleThere }: LineProps) {
  const name = useVoice(state => state.channelName) || 'your voice channel';
  const act = () => {
    const voice = useVoice.getState();
    // Ignore a second press, and a press just as the user leaves the channel. Either could unmute the
    // user or turn on their video.
    if (getHeardText(useCall.getState(), voice)?.button !== content.button) return;
    if (content.action === 'end call') return endCall();
    if (content.action === 'unmute') return toggleThere();
    if (!voice.muted) onMute();
    if (voice.cameraOn) void voice.toggleCamera();
    else if (voice.muted) void voice.toggleScreen();
  };
  const box = useRef<HTMLDivElement>(null);
  useFocusHandover(box);
  useLayoutEffect(() => trackSurprise(box.current), []);
  return (
    <div ref={box} className={joinClasses(styles.told, isOver && styles.over, className)}>
      <p role="status">
        {content.before}
        <bdi className="truncate">{name}</bdi>
        {content.after}
      </p>
      <div className={styles.buttons}>
        <Button size="small" onMouseDown={keepFocus} onClick={act}>
          {content.button}
        </Button>
        {content.canEndCall && (
          <Button size="small" onMouseDown={keepFocus} onClick={endCall}>
            Leave call
          </Button>
        )}
      </div>
    </div>
  );
}
