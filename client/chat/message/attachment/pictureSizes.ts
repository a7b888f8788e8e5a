import type { Size } from '#ui/layers/placement.ts';

const LARGEST: Size = { width: 420, height: 320 };
/** Most pictures are nearly this, so that little moves once the real size is known. */
const USUAL: Size = { width: 420, height: 280 };
/** Pictures far off the screen are not fetched yet. Theirs comes with the load event. */
const HEADER_WAIT_MS = 2_000;
/** A timer and not each frame: asking for frames keeps the whole page at work, even if nothing changes. */
const LOOKS_EVERY_MS = 50;

/** The sizes of the pictures seen so far, by address. Messages do not tell them. */
const known = new Map<string, Size>();

export const knownSize = (url: string): Size | undefined => known.get(url);

/** An uploaded picture has the size of the file it was sent from. */
export function copyKnownSize(from: string, to: string): void {
  const size = known.get(from);
  if (size) known.set(to, size);
}

/** How large a picture stands in the conversation: never larger than it is. */
export function sizeInMessage(size: Size = USUAL): Size {
  const scale = Math.min(1, LARGEST.width / size.width, LARGEST.height / size.height);
  return { width: Math.round(size.width * scale), height: Math.round(size.height * scale) };
}

/** Notes the size of a picture as soon as it is known. */
export function learnSize(url: string, { naturalWidth: width, naturalHeight: height }: HTMLImageElement) {
  if (width > 0 && height > 0) known.set(url, { width, height });
}

/**
 * Calls back when a picture's size is known. Browsers learn it from the first bytes, long before the whole picture
 * has loaded, but raise no event for it.
 */
export function whenSized(picture: HTMLImageElement, callback: () => void): () => void {
  const giveUpAt = performance.now() + HEADER_WAIT_MS;
  let timer: ReturnType<typeof setTimeout> | undefined;
  const look = () => {
    if (picture.naturalWidth > 0) callback();
    else if (performance.now() < giveUpAt) timer = setTimeout(look, LOOKS_EVERY_MS);
  };
  look();
  return () => clearTimeout(timer);
}
