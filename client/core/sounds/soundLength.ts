/** Maximum length of a sound that people add. The app's texts name it, too. */
const MAX_SOUND_SECONDS = 5;
/** A clip that was cut to the maximum is often a little longer, and its file may state a little more than it contains. */
export const TOLERATED_SECONDS = MAX_SOUND_SECONDS + 0.5;

/** Returns why a sound file is refused, or null if it fits. */
export const getSoundFileError = async (file: Blob): Promise<string | null> =>
  getSoundLengthError(await soundLength(file));

export function getSoundLengthError(seconds: number): string | null {
  if (!Number.isFinite(seconds)) return 'That file does not look like audio.';
  if (seconds <= TOLERATED_SECONDS) return null;
  return `Clip is ${seconds.toFixed(1)}s — the max is ${MAX_SOUND_SECONDS}s.`;
}

/** Returns the length in seconds. Infinite if the file isn't a sound or doesn't state its length. */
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
