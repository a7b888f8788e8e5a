export type Room = { readonly width: number; readonly height: number; readonly gap: number };

/** The widest that so many tiles of 16:9 can be side by side in a box. */
export function tileWidth(count: number, { width, height, gap }: Room): number {
  const widths = Array.from({ length: count }, (_, index) => {
    const columns = index + 1;
    const rows = Math.ceil(count / columns);
    return Math.min((width - gap * (columns - 1)) / columns, (((height - gap * (rows - 1)) / rows) * 16) / 9);
  });
  // Rounded up, the last tile of a row could fall into the next.
  return Math.max(0, Math.floor(Math.max(...widths) * 100) / 100);
}
