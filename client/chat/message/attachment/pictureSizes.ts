import type { Size } from '#ui/layers/placement.ts';

const MAX_SIZE: Size = { width: 420, height: 320 };
/** Used until the real size is known. Most pictures are close to this size, so the layout hardly shifts. */
const DEFAULT_SIZE: Size = { width: 420, height: 280 };

/** Cached picture sizes by URL, because messages don't contain them. */
const sizes = new Map<string, Size>();

export const getKnownSize = (url: string): Size | undefined => sizes.get(url);

/** Copies the size of a chosen picture to its uploaded version, which has another URL. */
export function copyKnownSize(from: string, to: string): void {
  const size = sizes.get(from);
  if (size) sizes.set(to, size);
}

/** Returns the size of a picture in the conversation. Small pictures are never enlarged. */
export function getSizeInMessage(size: Size = DEFAULT_SIZE): Size {
  const scale = Math.min(1, MAX_SIZE.width / size.width, MAX_SIZE.height / size.height);
  return { width: Math.round(size.width * scale), height: Math.round(size.height * scale) };
}

/** Saves the size of a picture if it is known. */
export function saveSize(url: string, { naturalWidth: width, naturalHeight: height }: HTMLImageElement) {
  if (width > 0 && height > 0) sizes.set(url, { width, height });
}
