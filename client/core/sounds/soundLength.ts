/** The longest sound that people can add, as the texts say. */
const MAX_SOUND_SECONDS = 5;
/** A clip cut to that length is often a little longer, and its container may say a little more than the clip has. */
export const TOLERATED_SECONDS = MAX_SOUND_SECONDS + 0.5;

/** Why a sound file is refused; null when it fits. */
export const getSoundFileError = async (file: Blob): Promise<string | null> =>
  getSoundLengthError(await soundLength(file));

export function getSoundLengthError(seconds: number): string | null {
  if (!Number.isFinite(seconds)) return 'That file does not look like audio.';
  if (seconds <= TOLERATED_SECONDS) return null;
  return `Clip is ${seconds.toFixed(1)}s — the max is ${MAX_SOUND_SECONDS}s.`;
}

/** In seconds; infinite when it is none, or does not know. */
function soundLength(file: Blob): Promise<number> {
  const url = URL.createObjectURL(file);
  const audio = new Audio();
  audio.preload = 'metadata';
  return new Promise<number>(resolve => {
    audio.onloadedmetadata = () => resolve(audio.duration);
    audio.onerror = () => resolve(Number.POSITIVE_INFINITY);
    audio.src = url;
  }).finally(() => URL.revokeObjectURL(url));
}
