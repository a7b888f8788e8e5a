import type { DenLayout, PhotoPin } from '#contract/places/denLayout.ts';
import { isEqual } from '#core/records/equalRecords.ts';
import { changePins, getPhotoPins, pinPhoto } from '#rules/den/photoBoards.ts';

const indexByUrl = (den: DenLayout) => new Map(getPhotoPins(den).map(pin => [pin.imageUrl, pin]));

/** Returns the URLs of the photos that both dens have, in the order of `den`. */
const getSharedOrder = (den: DenLayout, other: ReadonlyMap<string, PhotoPin>) =>
  getPhotoPins(den).flatMap(({ imageUrl }) => (other.has(imageUrl) ? [imageUrl] : []));

/** Sorts the photos of each board by `urls`. Photos that aren't listed keep their position. */
function sortPhotos(den: DenLayout, urls: readonly string[]): DenLayout {
  const items = den.items.map(item => {
    const isListed = ({ imageUrl }: PhotoPin) => urls.includes(imageUrl);
    const sorted = item.pins
      ?.filter(isListed)
      .sort((one, other) => urls.indexOf(one.imageUrl) - urls.indexOf(other.imageUrl));
    return sorted?.length
      ? { ...item, pins: item.pins?.map(pin => (isListed(pin) && sorted.shift()) || pin) }
      : item;
  });
  return { ...den, items };
}

type MergedPhotos = {
  readonly den: DenLayout;
  /** Photos that others added in the meantime, but that no board has room for. */
  readonly left: readonly PhotoPin[];
};

/**
 * Adds what others did to the photos of a den between `original` and `current`: new photos are added, deleted ones stay
 * deleted, and captions, crops and the order are taken over unless this den changed them itself.
 */
export function mergePhotos(den: DenLayout, original: DenLayout, current: DenLayout): MergedPhotos {
  const [before, now, own] = [indexByUrl(original), indexByUrl(current), indexByUrl(den)];
  const kept = changePins(den, pin => {
    const [old, latest] = [before.get(pin.imageUrl), now.get(pin.imageUrl)];
    if (!old) return [pin];
    if (!latest) return [];
    const caption = isEqual(pin.caption, old.caption) ? latest.caption : pin.caption;
    const imageCrop = isEqual(pin.imageCrop, old.imageCrop) ? latest.imageCrop : pin.imageCrop;
    return [
      { ...pin, ...(caption !== undefined && { caption }), ...(imageCrop !== undefined && { imageCrop }) },
    ];
  });
  const isReordered = !isEqual(getSharedOrder(den, before), getSharedOrder(original, own));
  const merged = isReordered ? kept : sortPhotos(kept, getSharedOrder(current, own));
  const taken = [...now.values()].filter(({ imageUrl }) => !before.has(imageUrl) && !own.has(imageUrl));
  return taken.reduce<MergedPhotos>(
    ({ den: hung, left }, pin) => {
      const pinned = pinPhoto(hung, pin);
      return pinned ? { den: pinned, left } : { den: hung, left: [...left, pin] };
    },
    { den: merged, left: [] },
  );
}
