/*
 * Paints a square ceiling texture: 16 boards for wood, and a speckled coat of colour for any other
 * style.
 */
import type { CeilingStyle } from '#contract/places/denLayout.ts';
import { type Context, strokeLine } from '#scene/painting.ts';
import { shade } from '../toolkit/colors.ts';
import { type Random, scatterSpecks } from './strokes.ts';

const SIDE = 256;
const BOARD = 16;

export function paintCeiling(style: CeilingStyle, context: Context, color: string, random: Random): void {
  context.fillStyle = color;
  context.fillRect(0, 0, SIDE, SIDE);
  if (style !== 'wood') {
    scatterSpecks(context, 1800, ['rgba(255,255,255,.08)', 'rgba(160,130,100,.08)'], random);
    return;
  }
  for (let y = 0; y < SIDE; y += BOARD) {
    context.fillStyle = shade(color, 0.88 + 0.24 * random());
    context.fillRect(0, y, SIDE, BOARD);
    context.strokeStyle = 'rgba(40,20,8,.16)';
    context.lineWidth = 1;
    // Nine points span the full width, 4 to 12 pixels below the board's top, so the grain stays
    // clear of the dark joint in its last pixel row.
    strokeLine(
      context,
      Array.from({ length: 9 }, (_, step) => [32 * step, y + 4 + 8 * random()]),
    );
    context.fillStyle = 'rgba(20,10,5,.5)';
    context.fillRect(0, y + BOARD - 1, SIDE, 1);
  }
}
