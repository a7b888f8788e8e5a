import type { Size } from '#ui/layers/placement.ts';

/** Tiles in an even grid have at least this share of the largest possible width. */
const MIN_EVEN_SHARE = 0.9;

/**
 * Returns the largest width for which this many 16:9 tiles fit into a box. An even grid only has full rows, and as few of
 * them as possible. Its tiles may be slightly smaller.
 */
export function getTileWidth(
  count: number,
  { width, height, gap }: Size & { readonly gap: number },
  isEven = false,
): number {
  const widths = Array.from({ length: count }, (_, index) => {
    const columns = index + 1;
    const rows = Math.ceil(count / columns);
    return Math.min((width - gap * (columns - 1)) / columns, (((height - gap * (rows - 1)) / rows) * 16) / 9);
  });
  const widest = Math.max(...widths);
  const even = widths.findLast((each, index) => count % (index + 1) === 0 && each >= widest * MIN_EVEN_SHARE);
  const chosen = isEven && even ? even : widest;
  // Round down. Otherwise the last tile of a row could move to the next one.
  return Math.max(0, Math.floor(chosen * 100) / 100);
}
