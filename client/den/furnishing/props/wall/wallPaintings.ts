/*
 * Paints the default pictures of the wall pieces on canvases that the caller provides. Each
 * function first enlarges the coordinate system, so its numbers are in smaller units than canvas
 * pixels: the poster's 128 by 190 fill 256 by 380 pixels. The scale is not undone, so each call
 * needs a fresh context.
 */
import { type Context, centerText, fillDisc, fillShape, withStops } from '#scene/painting.ts';

const MOUNTAINS = [
  [0, 190],
  [0, 130],
  [34, 100],
  [62, 135],
  [92, 95],
  [128, 140],
  [128, 190],
] as const;

/**
 * Paints from back to front: sky, stars, disc, mountains. The ridges must come last, since they
 * cover the lower sides of the disc.
 */
export function paintPoster(context: Context, color: string, random: () => number): void {
  context.scale(2, 2);
  context.fillStyle = withStops(context.createLinearGradient(0, 0, 0, 190), [
    [0, '#1b1230'],
    [0.6, color],
    [1, '#f2c14e'],
  ]);
  context.fillRect(0, 0, 128, 190);
  context.fillStyle = '#ffffff';
  for (let star = 0; star < 14; star++) fillDisc(context, [random() * 128, random() * 60], 1);
  context.fillStyle = '#fff3c4';
  fillDisc(context, [64, 100], 28);
  context.fillStyle = '#1b1230';
  fillShape(context, MOUNTAINS);
}

const PALETTES = [
  ['#e9c46a', '#f4a261', '#e76f51', '#264653'],
  ['#cdb4db', '#ffc8dd', '#bde0fe', '#5e548e'],
  ['#d8e2dc', '#ffcad4', '#9d8189', '#3d405b'],
] as const;

/** Paints coloured discs. The palette depends on `place`, the picture's position in the den. */
export function paintWallArt(context: Context, place: number, random: () => number): void {
  context.scale(4, 4);
  // A place of -2.5 gives -17.5, rounded to -17, made 17, and so palette 2. Without Math.abs the
  // remainder would be -2, which is no index.
  const [first, second, third, ground] = PALETTES[Math.abs(Math.round(7 * place)) % 3] ?? PALETTES[0];
  context.fillStyle = ground;
  context.fillRect(0, 0, 128, 96);
  // Later discs cover earlier ones. The radii run from 10 to 36.
  for (const color of [first, second, third, first, second, third]) {
    context.fillStyle = color;
    fillDisc(context, [128 * random(), 96 * random()], 10 + 26 * random());
  }
}

export function paintLabel(context: Context, text: string, ink: string, color: string): void {
  context.scale(2, 2);
  context.fillStyle = color;
  context.fillRect(0, 0, 256, 64);
  context.strokeStyle = 'rgba(42,32,24,.45)';
  context.lineWidth = 3;
  context.strokeRect(4, 4, 248, 56);
  centerText(context, 'bold 30px sans-serif');
  context.fillStyle = ink;
  context.fillText(text, 128, 34, 228);
}

export function paintNeon(context: Context, color: string): void {
  context.scale(2, 2);
  context.fillStyle = '#14151a';
  context.fillRect(0, 0, 256, 116);
  centerText(context, 'bold 54px sans-serif');
  context.lineWidth = 6;
  context.lineCap = context.lineJoin = 'round';
  // Set after the background is filled, so that only the letters glow.
  context.strokeStyle = context.shadowColor = color;
  // Canvas scaling does not apply to shadowBlur, so this is 28 real pixels, or 14 of the units
  // used here.
  context.shadowBlur = 28;
  context.strokeText('GAME ON', 128, 58, 230);
}
