import { useLayoutEffect, useRef, useState } from 'react';
import { useShallow } from 'zustand/react/shallow';
import { useDelayedFlag } from '#core/time/useDelayedFlag.ts';
import { classes } from '#ui/classes.ts';
import { Button } from '#ui/controls/Button.tsx';
import { keepFocus } from '#ui/controls/keepFocus.ts';
import { useFocusHandover } from '#ui/layers/focus/focusNear.ts';
import { noteSurprise } from '#ui/layoutShifts.ts';
import { useCall } from '../stores/call.ts';
import type { CallState } from '../stores/callState.ts';
import { useVoice } from '../stores/voice.ts';
import type { VoiceState } from '../stores/voiceState.ts';
import styles from './alsoHeard.module.css';

type HeardText = {
  readonly text: string;
  /**
   * Label of the button that stops it. One press both mutes and hides the user. A shared screen is stopped separately,
   * because it may be a film for everyone.
   */
  readonly end: string;
};

/**
 * Once the other person has left the call, nobody hears the user there, but every button still shows the microphone as on.
 */
const UNHEARD: HeardText = { text: 'does not hear you.', end: 'Unmute there' };

/**
 * Returns what to say about a voice channel that can hear or see the user during a call, or will once they
 * accept it. Returns null if it can't and someone else hears them. The two talks are muted separately, and each
 * has its own camera and screen.
 */
export function getHeardText(
  call: Pick<CallState, 'status' | 'muted' | 'otherLeft'>,
  { channelId, muted, cameraOn, screenOn }: Pick<VoiceState, 'channelId' | 'muted' | 'cameraOn' | 'screenOn'>,
): HeardText | null {
  if (call.status === 'idle' || channelId === null) return null;
  if (muted && !cameraOn && !screenOn) return call.otherLeft && !call.muted ? UNHEARD : null;
  const you = [!muted && 'hears', cameraOn && 'sees'].filter(Boolean).join(' and ');
  const text = [you && `${you} you`, screenOn && 'sees your screen'].filter(Boolean).join(' and ');
  const isBoth = !muted && !call.otherLeft && !(call.status === 'active' && call.muted);
  const [withCamera, without] = muted
    ? ['Hide there', 'Stop sharing there']
    : ['Mute and hide there', 'Mute there'];
  return { text: text + (isBoth ? ', too.' : '.'), end: cameraOn ? withCamera : without };
}

type AlsoHeardProps = {
  className?: string;
  /** Another visible view announces the text to screen readers. */
  isSilent?: boolean;
  /** Mutes the user in the channel. */
  onMute?(): void;
};

/** How long the line keeps its space. Otherwise a quick second press would hit whatever moves there. */
const LINGERS_MS = 500;

const toggleThere = () => useVoice.getState().toggleMute();

/**
 * Shown during a call, or while one rings, if a voice channel can hear or see the user, too. Its button stops
 * that only in the channel.
 */
export function AlsoHeard(props: AlsoHeardProps) {
  const call = useCall(useShallow(({ status, muted, otherLeft }) => ({ status, muted, otherLeft })));
  const now = useVoice(useShallow(voice => getHeardText(call, voice)));
  // This text appears by itself, and would push away the docks that the user is about to press. The other view shows it.
  const content = props.isSilent && now === UNHEARD ? null : now;
  const [last, setLast] = useState(content);
  // Otherwise the opposite button would appear under the pointer that has just muted or unmuted.
  const isOver = !content || (last !== null && (content === UNHEARD) !== (last === UNHEARD));
  const hasGone = useDelayedFlag(isOver, LINGERS_MS);
  if (content && content !== last && (!isOver || hasGone)) setLast(content);
  return last && !hasGone && <Line {...props} content={last} isOver={isOver} />;
}

type LineProps = AlsoHeardProps & { content: HeardText; isOver: boolean };

function Line({ content, isOver, className, isSilent, onMute = toggleThere }: LineProps) {
  const name = useVoice(state => state.channelName) || 'The voice channel';
  const end = () => {
    const voice = useVoice.getState();
    // A second press, or one just as the channel ends, would turn on what is off.
    if (getHeardText(useCall.getState(), voice)?.end !== content.end) return;
    if (content === UNHEARD) return toggleThere();
    if (!voice.muted) onMute();
    if (voice.cameraOn) void voice.toggleCamera();
    else if (voice.muted) void voice.toggleScreen();
  };
  const box = useRef<HTMLDivElement>(null);
  useFocusHandover(box);
  useLayoutEffect(() => noteSurprise(box.current), []);
  return (
    <div ref={box} className={classes(styles.told, isOver && styles.over, className)}>
      <p role={isSilent ? undefined : 'status'}>
        <bdi className="truncate">{name}</bdi> {content.text}
      </p>
      <Button size="small" onMouseDown={keepFocus} onClick={end}>
        {content.end}
      </Button>
    </div>
  );
}
