/** How long a sound file plays, in seconds; infinite when it is none. */
export function soundLength(file: Blob): Promise<number> {
  const url = URL.createObjectURL(file);
  const audio = new Audio();
  audio.preload = 'metadata';
  return new Promise<number>(resolve => {
    audio.onloadedmetadata = () => resolve(audio.duration);
    audio.onerror = () => resolve(Number.POSITIVE_INFINITY);
    audio.src = url;
  }).finally(() => URL.revokeObjectURL(url));
}
