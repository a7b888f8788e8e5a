import { wait } from '#core/async.ts';
import { markSeekPoints } from '#core/recordings/webm.ts';
import { withDuration } from '#core/recordings/webmDuration.ts';

/** For streams without sound. With an audio codec, Firefox would create an empty file. */
const SILENT_TYPES = ['video/webm;codecs=vp9', 'video/webm;codecs=vp8', 'video/webm'];
const TYPES = ['video/webm;codecs=vp9,opus', 'video/webm;codecs=vp8,opus', 'video/webm'];
const WINDOW_MS = 30_000;
/** Maximum wait for data that the recorder hasn't delivered yet. */
const LAST_PIECE_MS = 500;
/** Maximum wait for the first data, because a busy device needs a while to encode it. */
const FIRST_PIECE_MS = 5_000;

/** Returns the format for clips, or undefined if this browser can't record any. */
export const getClipType = (hasSound = true): string | undefined =>
  'MediaRecorder' in globalThis
    ? (hasSound ? TYPES : SILENT_TYPES).find(type => MediaRecorder.isTypeSupported(type))
    : undefined;

export type Clip = { readonly file: Blob; readonly seconds: number };

/** Records a stream continuously, and only keeps the last part. */
export type RollingRecorder = {
  /** Returns the last 15 to 30 seconds, or less if the recorder has just started. Recording continues. */
  createClip(): Promise<Clip>;
  stop(): void;
};

type Segment = {
  readonly recorder: MediaRecorder;
  readonly pieces: Blob[];
  readonly startedAt: number;
  /** When the last piece arrived. The first piece may take seconds, and none arrive after a lost connection. */
  endedAt: number;
};

function startSegment(stream: MediaStream): Segment {
  const mimeType = getClipType(stream.getAudioTracks().length > 0);
  if (!mimeType) throw new Error('Clips are not supported in this browser.');
  const recorder = new MediaRecorder(stream, { mimeType, videoBitsPerSecond: 4_000_000 });
  const now = performance.now();
  const segment: Segment = { recorder, pieces: [], startedAt: now, endedAt: now };
  recorder.addEventListener('dataavailable', ({ data }) => {
    if (data.size === 0) return;
    segment.pieces.push(data);
    segment.endedAt = performance.now();
  });
  recorder.start(1_000);
  return segment;
}

function stopSegment({ recorder }: Segment) {
  if (recorder.state !== 'inactive') recorder.stop();
}

async function requestLastPiece({ recorder }: Segment) {
  if (recorder.state !== 'recording') return;
  const arrived = new Promise(resolve => {
    recorder.addEventListener('dataavailable', resolve, { once: true });
  });
  recorder.requestData();
  await Promise.race([arrived, wait(LAST_PIECE_MS)]);
}

/**
 * Keeps the last half minute of a stream. The start of a recording can't be cut off, so two recordings run at the same
 * time, started 15 seconds apart. The older one becomes the clip.
 */
export function startRollingRecorder(stream: MediaStream): RollingRecorder {
  let segments = [startSegment(stream)];
  // A recorder stops when an audio track is added to its stream.
  const restart = () => {
    segments.forEach(stopSegment);
    segments = [startSegment(stream)];
  };
  stream.addEventListener('addtrack', restart);
  const rotation = setInterval(() => {
    // After sharing has ended, keep what was recorded, so that it can still be saved.
    if (!stream.active) return;
    const [older, ...newer] = [...segments, startSegment(stream)];
    if (newer.length < 2) {
      segments = [older, ...newer].filter(one => one !== undefined);
      return;
    }
    if (older) stopSegment(older);
    segments = newer;
  }, WINDOW_MS / 2);

  return {
    async createClip() {
      const [oldest] = segments;
      if (!oldest) throw new Error('Nothing is being recorded.');
      await requestLastPiece(oldest);
      for (let ms = 0; oldest.pieces.length === 0 && ms < FIRST_PIECE_MS; ms += LAST_PIECE_MS)
        await wait(LAST_PIECE_MS);
      if (oldest.pieces.length === 0) throw new Error('Nothing to save yet. Try again in a few seconds.');
      const recording = new Blob(oldest.pieces, { type: 'video/webm' });
      const ms = Math.min(oldest.endedAt - oldest.startedAt, WINDOW_MS);
      return { file: await markSeekPoints(await withDuration(recording, ms)), seconds: ms / 1_000 };
    },
    stop() {
      clearInterval(rotation);
      stream.removeEventListener('addtrack', restart);
      segments.forEach(stopSegment);
      segments = [];
    },
  };
}
