import { useRef, useState } from 'react';
import { useShallow } from 'zustand/react/shallow';
import { useDelayedFlag } from '#core/time/useDelayedFlag.ts';
import { classes } from '#ui/classes.ts';
import { Button } from '#ui/controls/Button.tsx';
import { keepFocus } from '#ui/controls/keepFocus.ts';
import { useFocusHandover } from '#ui/layers/focus/focusNear.ts';
import { useCall } from '../stores/call.ts';
import type { CallState } from '../stores/callState.ts';
import { useVoice } from '../stores/voice.ts';
import type { VoiceState } from '../stores/voiceState.ts';
import styles from './alsoHeard.module.css';

const SEES = 'sees you.';

/**
 * What to say of the voice channel that hears or sees the user during a call, or will once they accept it; null when it
 * does neither. The two talks are muted apart, and have a camera each.
 */
export function alsoHears(
  call: Pick<CallState, 'status' | 'muted'>,
  { channelId, muted, cameraOn }: Pick<VoiceState, 'channelId' | 'muted' | 'cameraOn'>,
): string | null {
  if (call.status === 'idle' || channelId === null) return null;
  if (muted) return cameraOn ? SEES : null;
  return `hears ${cameraOn ? 'and sees ' : ''}you${call.status === 'active' && call.muted ? '.' : ', too.'}`;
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

const muteThere = () => useVoice.getState().toggleMute();

/** Tells during a call, and while one rings, that a voice channel hears or sees the user as well, and ends that there alone. */
export function AlsoHeard(props: AlsoHeardProps) {
  const call = useCall(useShallow(({ status, muted }) => ({ status, muted })));
  const words = useVoice(voice => alsoHears(call, voice));
  const [last, setLast] = useState(words);
  if (words && words !== last) setLast(words);
  const hasGone = useDelayedFlag(!words, LINGERS_MS);
  return last && !hasGone && <Told {...props} words={last} isOver={!words} />;
}

type ToldProps = AlsoHeardProps & { words: string; isOver: boolean };

function Told({ words, isOver, className, isSilent, onMute = muteThere }: ToldProps) {
  const name = useVoice(state => state.channelName) || 'The voice channel';
  const isOnlySeen = words === SEES;
  /** Pressed again, or as the channel ends, it would turn what is muted into its opposite. */
  const end = () => {
    if (alsoHears(useCall.getState(), useVoice.getState()) !== words) return;
    if (isOnlySeen) void useVoice.getState().toggleCamera();
    else onMute();
  };
  const box = useRef<HTMLDivElement>(null);
  useFocusHandover(box);
  return (
    <div ref={box} className={classes(styles.told, isOver && styles.over, className)}>
      <p role={isSilent ? undefined : 'status'}>
        <bdi className="truncate">{name}</bdi> {words}
      </p>
      <Button size="small" onMouseDown={keepFocus} onClick={end}>
        {isOnlySeen ? 'Stop camera there' : 'Mute there'}
      </Button>
    </div>
  );
}
