import type { DenLayout, PhotoPin } from '#contract/places/denLayout.ts';
import { changePins, pinPhoto, pinsIn } from '#rules/den/photoBoards.ts';

const byAddress = (den: DenLayout) => new Map(pinsIn(den).map(pin => [pin.imageUrl, pin]));

const isSame = (one: PhotoPin, other: PhotoPin) => (one.caption ?? '') === (other.caption ?? '');

/**
 * A working copy with what visitors have done to the photos since the owner began it: what they took hangs there too,
 * what they took down does not come back, and captions are theirs where the owner left them alone.
 */
export function mergePhotos(draft: DenLayout, begun: DenLayout, current: DenLayout): DenLayout {
  const [before, now, own] = [byAddress(begun), byAddress(current), byAddress(draft)];
  const merged = changePins(draft, pin => {
    const [old, latest] = [before.get(pin.imageUrl), now.get(pin.imageUrl)];
    if (!old) return [pin];
    if (!latest) return [];
    return [isSame(pin, old) ? { ...pin, caption: latest.caption } : pin];
  });
  const taken = [...now.values()].filter(({ imageUrl }) => !before.has(imageUrl) && !own.has(imageUrl));
  return taken.reduce((den, pin) => pinPhoto(den, pin) ?? den, merged);
}
