import type { Context } from '#scene/painting.ts';
export type Random = () => number;

/** Draws a grid of square cells on a square canvas, including its edges. */
export function strokeGrid(context: Context, cell: number, color: string, width: number): void {
  const side = context.canvas.width;
  context.fillStyle = color;
  for (let at = 0; at <= side; at += cell) {
    context.fillRect(at - width / 2, 0, width, side);
    context.fillRect(0, at - width / 2, side, width);
  }
}

/** Scatters tiny squares over a square canvas, half of them in each colour on average. */
export function scatterSpecks(
  context: Context,
  count: number,
  [one, other]: readonly [string, string],
  random: Random,
): void {
  const side = context.canvas.width;
  for (let speck = 0; speck < count; speck++) {
    context.fillStyle = random() > 0.5 ? one : other;
    context.fillRect(random() * side, random() * side, 2, 2);
  }
}

/** White and black for specks that should barely be visible. */
export const greys = (alpha: number) => [`rgba(255,255,255,${alpha})`, `rgba(0,0,0,${alpha})`] as const;
