/** What a file chooser offers for the picture behind a conversation. */
export const BACKGROUND_FILES = 'image/png,image/jpeg,image/webp,image/bmp';

/** Which part of the picture is used, and how large it becomes. */
export const BACKGROUND_CROP = { aspect: 16 / 9, outWidth: 1600, round: false } as const;

/** Why a picked file cannot stand there; null if it can. */
export function refusedBackground({ type }: File): string | null {
  if (type === 'image/gif') return 'Backgrounds must be a still image — GIFs are not allowed.';
  return type.startsWith('image/') ? null : 'Please choose an image file.';
}
