import { Mic } from 'lucide-react';
import { useEffect, useRef, useState } from 'react';
import { Button } from '#ui/controls/Button.tsx';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { formatClock } from '#ui/player/formatClock.ts';
import styles from './recorder.module.css';
import { canRecord, recordVoice } from './recordVoice.ts';

const LABEL = 'Record a voice message';

interface VoiceNoteRecorderProps {
  readonly disabled: boolean;
  /** Sends the recording. Fails when it could not be sent. */
  onRecorded(recording: File): Promise<void>;
}

type Step =
  | { readonly name: 'idle' | 'asking' | 'recording' }
  /** It is being sent, or waits for another try. */
  | { readonly name: 'sending' | 'unsent'; readonly recording: File };

/** Records a voice message and hands it over. Whoever leaves the conversation leaves the recording behind. */
export function VoiceNoteRecorder({ disabled, onRecorded }: VoiceNoteRecorderProps) {
  const [step, setStep] = useState<Step>({ name: 'idle' });
  const [seconds, setSeconds] = useState(0);
  const [error, setError] = useState('');
  const stop = useRef<((isWanted: boolean) => void) | null>(null);
  const isHere = useRef(true);

  useEffect(() => {
    isHere.current = true;
    return () => {
      isHere.current = false;
      stop.current?.(false);
    };
  }, []);

  if (!canRecord()) return null;

  const send = async (recording: File) => {
    setError('');
    setStep({ name: 'sending', recording });
    try {
      await onRecorded(recording);
      setStep({ name: 'idle' });
    } catch {
      setError('Could not send the voice message');
      setStep({ name: 'unsent', recording });
    }
  };
  const start = async () => {
    if (step.name !== 'idle') return;
    setError('');
    setSeconds(0);
    setStep({ name: 'asking' });
    const onEnd = (recording: File | null) => {
      stop.current = null;
      if (!isHere.current) return;
      if (recording) void send(recording);
      else setStep({ name: 'idle' });
    };
    try {
      const stopRecording = await recordVoice({ onTick: setSeconds, onEnd });
      stop.current = stopRecording;
      if (isHere.current) setStep({ name: 'recording' });
      else stopRecording(false);
    } catch {
      setError('Microphone not available');
      setStep({ name: 'idle' });
    }
  };

  const status = error && (
    <small className={`float ${styles.error}`} role="status">
      {error}
    </small>
  );
  if (step.name === 'recording' || step.name === 'unsent') {
    const { name } = step;
    return (
      <>
        {status}
        <div className={styles.recording} data-ended={name === 'unsent' || undefined}>
          <i aria-hidden="true" />
          <span className={styles.clock} role="timer" aria-label="Recording">
            {formatClock(seconds)}
          </span>
          <Button
            kind="quiet"
            size="sm"
            onClick={() => {
              setError('');
              if (name === 'unsent') setStep({ name: 'idle' });
              else stop.current?.(false);
            }}
          >
            Cancel
          </Button>
          <Button
            kind="primary"
            size="sm"
            onClick={() => (name === 'unsent' ? void send(step.recording) : stop.current?.(true))}
          >
            Send
          </Button>
        </div>
      </>
    );
  }
  return (
    <>
      {status}
      <IconButton
        label={LABEL}
        data-tip={error || LABEL}
        disabled={disabled || step.name === 'sending'}
        onClick={() => void start()}
      >
        <Mic />
      </IconButton>
    </>
  );
}
