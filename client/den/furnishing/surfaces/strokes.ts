import type { Context } from '#scene/painting.ts';
export type Random = () => number;

/** Lines between the cells of a square canvas, both ways, its edges included. */
export function strokeGrid(context: Context, cell: number, color: string, width: number): void {
  const side = context.canvas.width;
  context.fillStyle = color;
  for (let at = 0; at <= side; at += cell) {
    context.fillRect(at - width / 2, 0, width, side);
    context.fillRect(0, at - width / 2, side, width);
  }
}

/** A grain of tiny squares all over a square canvas, in two colours with the same chance. */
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

/** Black and white specks that hardly show. */
export const greys = (alpha: number) => [`rgba(255,255,255,${alpha})`, `rgba(0,0,0,${alpha})`] as const;
