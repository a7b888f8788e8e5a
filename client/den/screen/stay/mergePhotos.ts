import type { DenLayout, PhotoPin } from '#contract/places/denLayout.ts';
import { isSame } from '#core/records/sameRecords.ts';
import { changePins, pinPhoto, pinsIn } from '#rules/den/photoBoards.ts';

const byAddress = (den: DenLayout) => new Map(pinsIn(den).map(pin => [pin.imageUrl, pin]));

/** Returns the URLs of the photos that both dens have, in this den's order. */
const orderOf = (den: DenLayout, other: ReadonlyMap<string, PhotoPin>) =>
  pinsIn(den).flatMap(({ imageUrl }) => (other.has(imageUrl) ? [imageUrl] : []));

/** Sorts the photos of each board by `addresses`. Photos that aren't listed keep their position. */
function inOrder(den: DenLayout, addresses: readonly string[]): DenLayout {
  const items = den.items.map(item => {
    const isListed = ({ imageUrl }: PhotoPin) => addresses.includes(imageUrl);
    const sorted = item.pins
      ?.filter(isListed)
      .sort((one, other) => addresses.indexOf(one.imageUrl) - addresses.indexOf(other.imageUrl));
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
 * Adds what others did to the photos of a den between `begun` and `current`: new photos are added, deleted ones stay
 * deleted, and captions, crops and the order are taken over unless this den changed them itself.
 */
export function mergePhotos(den: DenLayout, begun: DenLayout, current: DenLayout): MergedPhotos {
  const [before, now, own] = [byAddress(begun), byAddress(current), byAddress(den)];
  const kept = changePins(den, pin => {
    const [old, latest] = [before.get(pin.imageUrl), now.get(pin.imageUrl)];
    if (!old) return [pin];
    if (!latest) return [];
    const caption = isSame(pin.caption, old.caption) ? latest.caption : pin.caption;
    const imageCrop = isSame(pin.imageCrop, old.imageCrop) ? latest.imageCrop : pin.imageCrop;
    return [
      { ...pin, ...(caption !== undefined && { caption }), ...(imageCrop !== undefined && { imageCrop }) },
    ];
  });
  const isReordered = !isSame(orderOf(den, before), orderOf(begun, own));
  const merged = isReordered ? kept : inOrder(kept, orderOf(current, own));
  const taken = [...now.values()].filter(({ imageUrl }) => !before.has(imageUrl) && !own.has(imageUrl));
  return taken.reduce<MergedPhotos>(
    ({ den: hung, left }, pin) => {
      const pinned = pinPhoto(hung, pin);
      return pinned ? { den: pinned, left } : { den: hung, left: [...left, pin] };
    },
    { den: merged, left: [] },
  );
}
