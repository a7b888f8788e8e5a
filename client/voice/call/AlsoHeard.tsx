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

/**
 * What to say of the voice channel that hears the user during a call, or will once they accept it; null when none does.
 * The two talks are muted apart.
 */
export function alsoHears(
  call: Pick<CallState, 'status' | 'muted'>,
  { channelId, muted }: Pick<VoiceState, 'channelId' | 'muted'>,
): string | null {
  if (call.status === 'idle' || channelId === null || muted) return null;
  return call.status === 'active' && call.muted ? 'hears you.' : 'hears you, too.';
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

/** Tells during a call, and while one rings, that a voice channel hears the user as well, and mutes them there alone. */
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
  /** Pressed again, or as the channel ends, it would turn what is muted into its opposite. */
  const mute = () => alsoHears(useCall.getState(), useVoice.getState()) && onMute();
  const box = useRef<HTMLDivElement>(null);
  useFocusHandover(box);
  return (
    <div ref={box} className={classes(styles.told, isOver && styles.over, className)}>
      <p role={isSilent ? undefined : 'status'}>
        <bdi className="truncate">{name}</bdi> {words}
      </p>
      <Button size="small" onMouseDown={keepFocus} onClick={mute}>
        Mute there
      </Button>
    </div>
  );
}
