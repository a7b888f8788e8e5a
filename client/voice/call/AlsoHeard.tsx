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

type Told = {
  readonly text: string;
  /** What ends it. One press hides whom it mutes; a shared screen may be a film for all, and is ended by itself. */
  readonly end: string;
};

/** Once the other one has left the call, its open microphone reaches nobody, but all buttons show it. */
const UNHEARD: Told = { text: 'does not hear you.', end: 'Unmute there' };

/**
 * What to say of the voice channel that hears or sees the user during a call, or will once they accept it; null when it
 * does neither, and somebody else hears them. The two talks are muted apart, and have their own pictures.
 */
export function alsoHears(
  call: Pick<CallState, 'status' | 'muted' | 'otherLeft'>,
  { channelId, muted, cameraOn, screenOn }: Pick<VoiceState, 'channelId' | 'muted' | 'cameraOn' | 'screenOn'>,
): Told | null {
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
  /** Another view that is in sight together with this one has it read out. */
  isSilent?: boolean;
  /** Mutes the user in the channel. */
  onMute?(): void;
};

/** For so long its room stays: a hurried second press would hit what moves there. */
const LINGERS_MS = 500;

const toggleThere = () => useVoice.getState().toggleMute();

/** Tells during a call, and while one rings, that a voice channel hears or sees the user as well, and ends that there alone. */
export function AlsoHeard(props: AlsoHeardProps) {
  const call = useCall(useShallow(({ status, muted, otherLeft }) => ({ status, muted, otherLeft })));
  const now = useVoice(useShallow(voice => alsoHears(call, voice)));
  // It comes by itself, and would push the docks away that one is about to press. The other view tells it.
  const told = props.isSilent && now === UNHEARD ? null : now;
  const [last, setLast] = useState(told);
  // The opposite would come under the pointer that has just muted, or unmuted.
  const isOver = !told || (last !== null && (told === UNHEARD) !== (last === UNHEARD));
  const hasGone = useDelayedFlag(isOver, LINGERS_MS);
  if (told && told !== last && (!isOver || hasGone)) setLast(told);
  return last && !hasGone && <Line {...props} told={last} isOver={isOver} />;
}

type LineProps = AlsoHeardProps & { told: Told; isOver: boolean };

function Line({ told, isOver, className, isSilent, onMute = toggleThere }: LineProps) {
  const name = useVoice(state => state.channelName) || 'The voice channel';
  const end = () => {
    const voice = useVoice.getState();
    // Pressed again, or as the channel ends, it would turn what is off into its opposite.
    if (alsoHears(useCall.getState(), voice)?.end !== told.end) return;
    if (told === UNHEARD) return toggleThere();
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
        <bdi className="truncate">{name}</bdi> {told.text}
      </p>
      <Button size="small" onMouseDown={keepFocus} onClick={end}>
        {told.end}
      </Button>
    </div>
  );
}
