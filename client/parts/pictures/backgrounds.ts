/** File types that can be chosen for the picture behind a conversation. */
export const BACKGROUND_FILES = 'image/png,image/jpeg,image/webp,image/bmp';

export const BACKGROUND_CROP = { aspect: 16 / 9, outWidth: 1600, round: false } as const;

/** Returns why a file can't be used as a background, or null if it can. */
export function getBackgroundError({ type }: File): string | null {
  if (type === 'image/gif') return 'Backgrounds must be a still image — GIFs are not allowed.';
  return type.startsWith('image/') ? null : 'Please choose an image file.';
}
