import { markSeekPoints } from '#core/recordings/webm.ts';
import { withDuration } from '#core/recordings/webmDuration.ts';
import { closeMicrophone, openMicrophone } from '#voice/microphone/openMicrophone.ts';
import { withMp4Duration } from './mp4Duration.ts';

const VOICE_NOTE_MAX_SECONDS = 300;

/** Recording formats in order of preference, with their file extensions. */
const FORMATS = [
  ['audio/webm;codecs=opus', 'webm'],
  ['audio/webm', 'webm'],
  ['audio/ogg;codecs=opus', 'ogg'],
  ['audio/mp4', 'm4a'],
] as const;

/** Returns undefined if this browser can't record. */
const getBestFormat = () =>
  typeof MediaRecorder === 'undefined'
    ? undefined
    : FORMATS.find(([type]) => MediaRecorder.isTypeSupported(type));

/** Browsers only offer the microphone on pages loaded over HTTPS. */
export const canRecord = (): boolean =>
  getBestFormat() !== undefined && navigator.mediaDevices?.getUserMedia !== undefined;

type RecordingEvents = {
  /** Called several times a second with the length so far, in whole seconds. */
  onTick(seconds: number): void;
  /**
   * Called when the microphone is free again. The recording is null if it is empty or was cancelled, and incomplete if
   * something interrupted it.
   */
  onEnd(recording: File | null, isComplete: boolean): void;
};

/** Stops the recording. `isWanted` is false to discard it, and undefined if the user has not decided. */
export type StopRecording = (isWanted: boolean | undefined) => void;

/**
 * Records a voice message until it is stopped or reaches the maximum length. Returns a function that stops it. Rejects if
 * no microphone can be used.
 */
export async function recordVoice({ onTick, onEnd }: RecordingEvents): Promise<StopRecording> {
  const [mimeType, extension] = getBestFormat() ?? [];
  const microphone = await openMicrophone();
  const release = () => closeMicrophone(microphone);
  try {
    const recorder = new MediaRecorder(microphone, { mimeType, audioBitsPerSecond: 48_000 });
    const parts: Blob[] = [];
    /** Undefined if something interrupts the recording, such as an unplugged microphone. */
    let isWantedAtEnd: boolean | undefined;
    const startedAt = performance.now();
    const timer = setInterval(() => {
      const seconds = Math.floor((performance.now() - startedAt) / 1000);
      onTick(seconds);
      if (seconds >= VOICE_NOTE_MAX_SECONDS) stop(true);
    }, 250);
    const stop: StopRecording = isWanted => {
      isWantedAtEnd = isWanted;
      clearInterval(timer);
      if (recorder.state !== 'inactive') recorder.stop();
      release();
    };
    recorder.ondataavailable = ({ data }) => {
      if (data.size > 0) parts.push(data);
    };
    recorder.onstop = async () => {
      const length = performance.now() - startedAt;
      clearInterval(timer);
      release();
      const isComplete = isWantedAtEnd !== undefined;
      if (isWantedAtEnd === false || parts.length === 0) return onEnd(null, isComplete);
      const [type] = mimeType?.split(';') ?? [];
      const sound = new Blob(parts, { type });
      const writeDuration = type === 'audio/mp4' ? withMp4Duration : withDuration;
      const whole = await writeDuration(sound, length)
        .then(markSeekPoints)
        .catch(() => sound);
      onEnd(new File([whole], `voice-message.${extension}`, { type }), isComplete);
    };
    recorder.start(1_000);
    return stop;
  } catch (failure) {
    release();
    throw failure;
  }
}
