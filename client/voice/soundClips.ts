/** The length of a soundboard clip that the texts name; the form forgives half a second. */
export const MAX_SOUND_SECONDS = 5;

/** An audio file's length in seconds; infinite when it cannot be read, so that it counts as too long. */
export function audioDuration(file: Blob): Promise<number> {
  const url = URL.createObjectURL(file);
  const audio = new Audio();
  audio.preload = 'metadata';
  const duration = new Promise<number>(resolve => {
    audio.onloadedmetadata = () => resolve(audio.duration);
    audio.onerror = () => resolve(Number.POSITIVE_INFINITY);
  });
  audio.src = url;
  return duration.finally(() => URL.revokeObjectURL(url));
}
