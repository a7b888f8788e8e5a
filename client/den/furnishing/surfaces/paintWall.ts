/*
 * Paints wall textures on a square canvas, with one painter for each style. The canvas can stand
 * for a different width and height in each style, so shapes that look stretched here get their
 * proportions from `WALL_STYLE_SCALES`. Change a pattern's pixel sizes and its scale together.
 * Wallpaper and stripes use no randomness and depend on the colour alone.
 */
import type { WallStyle } from '#contract/places/denLayout.ts';
import { type Context, fillEllipse } from '#scene/painting.ts';
import { shade } from '../toolkit/colors.ts';
import { greys, type Random, scatterSpecks } from './strokes.ts';

const SIDE = 256;
/**
 * The left edges of four columns, each 64 pixels wide.
 */
const BOARDS = [0, 64, 128, 192] as const;

type Painter = (context: Context, color: string, random: Random) => void;

const PAINTERS: Readonly<Record<WallStyle, Painter>> = {
  wallpaper(context, color) {
    context.fillStyle = shade(color, 1.35);
    context.fillRect(0, 0, SIDE, SIDE);
    for (let x = 0; x < SIDE; x += 32) {
      context.fillStyle = shade(color, 1.1);
      context.fillRect(x, 0, 2, SIDE);
      context.fillStyle = shade(color, 1.6);
      context.fillRect(x + 14, 0, 4, SIDE);
      for (let y = 16; y < SIDE; y += 48) {
        // Every other column is lowered by 24 pixels, half the distance between motifs. The two
        // ellipses tilt in opposite directions, like a pair of leaves.
        const height = y + (x % 64 ? 24 : 0);
        fillEllipse(context, [x + 24, height], [2.5, 5], 0.5);
        fillEllipse(context, [x + 28, height + 2], [2.5, 5], -0.5);
      }
    }
  },
  paint(context, color, random) {
    context.fillStyle = shade(color, 1.35);
    context.fillRect(0, 0, SIDE, SIDE);
    scatterSpecks(context, 1500, greys(0.03), random);
  },
  brick(context, color, random) {
    context.fillStyle = '#cfc7b8';
    context.fillRect(0, 0, SIDE, SIDE);
    // Odd courses are shifted by half a brick. Brick -1 then starts at -31 and fills the gap at
    // the left edge, while brick 3 is cut off at the right. Each brick is 2 pixels smaller than
    // its place, which leaves the mortar visible.
    for (let course = 0; course < 8; course++)
      for (let brick = -1; brick < 4; brick++) {
        context.fillStyle = shade(color, 1.15 + 0.4 * random());
        context.fillRect(64 * brick + 1 + (course % 2) * 32, 32 * course + 1, 62, 30);
      }
  },
  tiles(context, color, random) {
    context.fillStyle = '#e8e6df';
    context.fillRect(0, 0, SIDE, SIDE);
    for (let y = 2; y < SIDE; y += 32)
      for (const x of BOARDS) {
        context.fillStyle = shade(color, 1.5 + 0.12 * random());
        context.fillRect(x + 2, y, 60, 28);
        // A pale band along the upper edge makes the tile look glazed.
        context.fillStyle = 'rgba(255,255,255,.28)';
        context.fillRect(x + 4, y + 2, 56, 6);
      }
  },
  stripes(context, color) {
    for (const x of BOARDS) {
      // The remainder is 0 for the columns at 0 and 128, and 64 for the others, so the two shades
      // alternate.
      context.fillStyle = shade(color, x % 128 ? 1.12 : 1.5);
      context.fillRect(x, 0, 64, SIDE);
    }
  },
  panels(context, color, random) {
    for (const x of BOARDS) {
      context.fillStyle = shade(color, 1.15 + 0.25 * random());
      context.fillRect(x, 0, 64, SIDE);
      context.strokeStyle = 'rgba(30,15,5,.16)';
      context.lineWidth = 1;
      for (let grain = 0; grain < 5; grain++) {
        // Lines start 8 to 56 pixels into the board and bend by less than 4, so they stay on it.
        // They end at the x where they began and therefore continue when the texture repeats
        // upwards.
        const start = x + 8 + 48 * random();
        context.beginPath();
        context.moveTo(start, 0);
        context.bezierCurveTo(start + 4, 80, start - 4, 170, start, SIDE);
        context.stroke();
      }
      context.fillStyle = 'rgba(20,10,5,.5)';
      context.fillRect(x, 0, 2, SIDE);
    }
  },
};

/** Paints a wall. Styles that only newer versions know become plain paint. */
export const paintWall = (style: WallStyle, ...painting: Parameters<Painter>): void =>
  (PAINTERS[style] ?? PAINTERS.paint)(...painting);

/** The width and height that one painting covers, in metres. */
export const WALL_STYLE_SCALES: Readonly<Record<WallStyle, readonly [across: number, up: number]>> = {
  wallpaper: [2.4, 2.125],
  paint: [2.4, 2.125],
  brick: [0.96, 0.6],
  tiles: [1.2, 1.2],
  stripes: [1.2, 3.4],
  panels: [0.6, 3.4],
};
