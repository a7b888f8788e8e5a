import type { DenItem } from '#contract/places/denLayout.ts';

/** True if a picture frame would overlap another one. `skip` is the frame's own index in the list. */
export function wallArtOverlaps(item: DenItem, items: readonly DenItem[], skip = -1): boolean {
  if (item.type !== 'wallArt') return false;
  const isTurned = item.rot % 2 === 1;
  return items.some((other, index) => {
    if (index === skip || other.type !== 'wallArt' || other.rot !== item.rot) return false;
    const [dx, dz] = [Math.abs(other.x - item.x), Math.abs(other.z - item.z)];
    const [across, along] = isTurned ? [dx, dz] : [dz, dx];
    const up = Math.abs((other.heightOffset ?? 0) - (item.heightOffset ?? 0));
    // Slightly less than a frame's 1.2 m by 0.9 m, so that frames can hang edge to edge.
    return across < 0.2 && along < 1.199 && up < 0.899;
  });
}
