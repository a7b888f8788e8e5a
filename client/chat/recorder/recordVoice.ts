import { withStarts } from '#core/webm.ts';
import { closeMicrophone, openMicrophone } from '#voice/microphone/openMicrophone.ts';
import { withMp4Duration } from './mp4Duration.ts';
import { withDuration } from './webmDuration.ts';

const VOICE_NOTE_MAX_SECONDS = 300;

/** What recordings can be, the best first, and how such a file ends. */
const KINDS = [
  ['audio/webm;codecs=opus', 'webm'],
  ['audio/webm', 'webm'],
  ['audio/ogg;codecs=opus', 'ogg'],
  ['audio/mp4', 'm4a'],
] as const;

const bestKind = () =>
  typeof MediaRecorder === 'undefined'
    ? undefined
    : KINDS.find(([type]) => MediaRecorder.isTypeSupported(type));

/** The media type that this browser records in, if it records at all. */
const pickRecorderMime = (): string | undefined => bestKind()?.[0];

/** The microphone is missing on pages that were not loaded securely. */
export const canRecord = (): boolean =>
  pickRecorderMime() !== undefined && navigator.mediaDevices?.getUserMedia !== undefined;

type RecordingEvents = {
  /** Called several times a second with the whole seconds so far. */
  onTick(seconds: number): void;
  /** The microphone is free. Null: there is no recording, or nobody wants it. */
  onEnd(recording: File | null, wasStopped: boolean): void;
};

/** Ends the recording, and says whether it is wanted. */
export type StopRecording = (isWanted: boolean | undefined) => void;

/**
 * Records what is said, until it is stopped or as long as a voice message may be. Gives the
 * way to stop, with whether the recording is wanted. Fails when there is no microphone to use.
 */
export async function recordVoice({ onTick, onEnd }: RecordingEvents): Promise<StopRecording> {
  const [mimeType, extension] = bestKind() ?? [];
  const microphone = await openMicrophone();
  const free = () => closeMicrophone(microphone);
  try {
    const recorder = new MediaRecorder(microphone, { mimeType, audioBitsPerSecond: 48_000 });
    const parts: Blob[] = [];
    /** Undefined if it stops by itself, at the time limit or when the microphone is pulled out. */
    let isWantedAtEnd: boolean | undefined;
    const startedAt = performance.now();
    const timer = setInterval(() => {
      const seconds = Math.floor((performance.now() - startedAt) / 1000);
      onTick(seconds);
      if (seconds < VOICE_NOTE_MAX_SECONDS) return;
      // At the limit it just ends, and nobody has said yet whether it is wanted.
      clearInterval(timer);
      recorder.stop();
    }, 250);
    const stop: StopRecording = isWanted => {
      isWantedAtEnd = isWanted;
      clearInterval(timer);
      if (recorder.state !== 'inactive') recorder.stop();
      free();
    };
    recorder.ondataavailable = ({ data }) => {
      if (data.size > 0) parts.push(data);
    };
    recorder.onstop = async () => {
      const length = performance.now() - startedAt;
      clearInterval(timer);
      free();
      const wasStopped = isWantedAtEnd !== undefined;
      if (isWantedAtEnd === false || parts.length === 0) return onEnd(null, wasStopped);
      const [type] = mimeType?.split(';') ?? [];
      const sound = new Blob(parts, { type });
      const tellLength = type === 'audio/mp4' ? withMp4Duration : withDuration;
      const whole = await tellLength(sound, length)
        .then(withStarts)
        .catch(() => sound);
      onEnd(new File([whole], `voice-message.${extension}`, { type }), wasStopped);
    };
    recorder.start(1_000);
    return stop;
  } catch (failure) {
    free();
    throw failure;
  }
}
