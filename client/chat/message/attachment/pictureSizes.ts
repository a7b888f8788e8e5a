import type { Size } from '#ui/layers/placement.ts';

const MAX_SIZE: Size = { width: 420, height: 320 };
/** Used until the real size is known. Most pictures are close to this size, so the layout hardly shifts. */
const DEFAULT_SIZE: Size = { width: 420, height: 280 };
/**
 * Stops checking for the size of a picture after this time. Pictures far outside the view load later, and their size
 * comes with the load event.
 */
const HEADER_WAIT_MS = 2_000;
/** A timer, because `requestAnimationFrame` would make the browser render every frame, even if nothing changes. */
const CHECK_EVERY_MS = 50;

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

/**
 * Calls back once a picture's size is known. Browsers know it from the first bytes, long before the whole picture has
 * loaded, but have no event for it.
 */
export function waitForSize(picture: HTMLImageElement, callback: () => void): () => void {
  const stopAt = performance.now() + HEADER_WAIT_MS;
  let timer: ReturnType<typeof setTimeout> | undefined;
  const check = () => {
    if (picture.naturalWidth > 0) callback();
    else if (performance.now() < stopAt) timer = setTimeout(check, CHECK_EVERY_MS);
  };
  check();
  return () => clearTimeout(timer);
}
