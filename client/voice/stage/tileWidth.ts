import type { Size } from '#ui/layers/placement.ts';

/** What an even arrangement leaves at least of that width. */
const EVEN_LEAVES = 0.9;

/**
 * The widest that so many tiles of 16:9 can be side by side in a box. An even arrangement may cost them a little: it
 * has full rows, and rather few of them.
 */
export function tileWidth(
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
  const even = widths.findLast((each, index) => count % (index + 1) === 0 && each >= widest * EVEN_LEAVES);
  const chosen = isEven && even ? even : widest;
  // Rounded up, the last tile of a row could fall into the next.
  return Math.max(0, Math.floor(chosen * 100) / 100);
}
