import { Mic } from 'lucide-react';
import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import { useIsCoveredByCallOrRoom } from '#core/navigation/useIsCovered.ts';
import { useDirectCalls } from '#core/people/directCalls.ts';
import { warnBeforeUnload } from '#core/platform/reloadApp.ts';
import { Button } from '#ui/controls/Button.tsx';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { keepFocus } from '#ui/controls/keepFocus.ts';
import { formatClock } from '#ui/player/formatClock.ts';
import { useConversation } from '../conversationContext.ts';
import { addToDraft } from '../drafts/field.ts';
import { createPendingFile } from '../drafts/tray.ts';
import styles from './recorder.module.css';
import { canRecord, recordVoice, type StopRecording } from './recordVoice.ts';

const LABEL = 'Record a voice message';

type VoiceNoteRecorderProps = {
  readonly disabled: boolean;
  /** Sends the recording. If that fails, keeps it in the draft. */
  onRecorded(recording: File): Promise<void>;
  /** Called when the user presses "Send" or "Cancel". Both buttons disappear then, so this can move the focus. */
  onDone(): void;
};

/**
 * Records a voice message. If the recorder is removed, or covered by a 3D room or a call, the recording so far is added to
 * the draft's files, because the same conversation may then be shown elsewhere, such as beside a call.
 */
export function VoiceNoteRecorder({ disabled, onRecorded, onDone }: VoiceNoteRecorderProps) {
  const { id } = useConversation();
  const [step, setStep] = useState<'idle' | 'asking' | 'recording' | 'sending'>('idle');
  const [seconds, setSeconds] = useState(0);
  const [error, setError] = useState('');
  const stop = useRef<StopRecording | null>(null);
  /** Replaced whenever something covers the page or uncovers it. */
  const visit = useRef<object>(null);
  const isBehind = useIsCoveredByCallOrRoom();

  // biome-ignore lint/correctness/useExhaustiveDependencies: anything that covers the page stops the recording
  useLayoutEffect(() => {
    visit.current = {};
    const release = warnBeforeUnload(() => stop.current !== null);
    return () => {
      visit.current = null;
      release();
      stop.current?.(undefined);
    };
  }, [isBehind]);

  // An answered call stops the recording, so that nothing said in the call is sent to someone else.
  const isInCall = useDirectCalls(state => state.running);
  useEffect(() => {
    if (isInCall) stop.current?.(undefined);
  }, [isInCall]);

  if (!canRecord()) return null;

  const end = async (recording: File | null, isComplete: boolean) => {
    stop.current = null;
    if (recording && isComplete) {
      setStep('sending');
      await onRecorded(recording);
    } else if (recording) {
      // The user has not stopped the recording, so it isn't sent. It is added to the draft's files.
      addToDraft(id, createPendingFile(recording, { name: 'Voice message' }));
    }
    setStep('idle');
  };
  const start = async () => {
    if (step !== 'idle') return;
    setError('');
    setSeconds(0);
    setStep('asking');
    const startedIn = visit.current;
    try {
      const stopRecording = await recordVoice({ onTick: setSeconds, onEnd: end });
      stop.current = stopRecording;
      if (visit.current === startedIn) setStep('recording');
      else stopRecording(false);
    } catch {
      setError('Microphone not available');
      setStep('idle');
    }
  };

  const finish = (isWanted: boolean) => {
    stop.current?.(isWanted);
    // Removing the view now, before the recording has ended, must not change the user's decision.
    stop.current = null;
    onDone();
  };

  if (step === 'recording') {
    return (
      <div className={styles.recording} role="status">
        <i aria-hidden="true" />
        <span className={styles.clock} role="timer" aria-label="Recording">
          {formatClock(seconds)}
        </span>
        <Button kind="quiet" size="small" onMouseDown={keepFocus} onClick={() => finish(false)}>
          Cancel
        </Button>
        <Button kind="primary" size="small" onMouseDown={keepFocus} onClick={() => finish(true)}>
          Send
        </Button>
      </div>
    );
  }
  return (
    <>
      {error && (
        <small className={`float ${styles.error}`} role="status">
          {error}
        </small>
      )}
      <IconButton
        label={LABEL}
        data-tip={error || LABEL}
        disabled={disabled || step === 'sending'}
        onMouseDown={keepFocus}
        onClick={() => void start()}
      >
        <Mic />
      </IconButton>
    </>
  );
}
