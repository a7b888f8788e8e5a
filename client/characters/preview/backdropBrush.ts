import { type Context, fillEllipse, type Point, type Stops, withStops } from '#scene/painting.ts';
import { repeatableRandom } from '#scene/paintTexture.ts';

export const BACKDROP_ASPECT = 4 / 3;
export const HEIGHT = 768;
export const WIDTH = HEIGHT * BACKDROP_ASPECT;

type Range = readonly [from: number, to: number];

type Glow = {
  readonly x: number;
  readonly y: number;
  readonly radius: number;
  readonly color: string;
  readonly alpha: number;
};

type Lights = {
  readonly count: number;
  readonly colors: readonly string[];
  readonly y: Range;
  readonly radius: Range;
  readonly alpha: Range;
};

/** Paints the parts of backdrops: large soft areas, lights and shapes. */
export function createBrush(paint: Context) {
  const random = repeatableRandom(11);
  const between = ([from, to]: Range) => from + (to - from) * random();
  const pick = (colors: readonly string[]) => colors[Math.floor(random() * colors.length)] ?? '#ffffff';

  function band([top, bottom]: Range, stops: Stops): void {
    paint.fillStyle = withStops(paint.createLinearGradient(0, top, 0, bottom), stops);
    paint.fillRect(0, top, WIDTH, bottom - top);
  }
  function glow({ x, y, radius, color, alpha }: Glow): void {
    paint.globalAlpha = alpha;
    paint.fillStyle = withStops(paint.createRadialGradient(x, y, 0, x, y, radius), [
      [0, color],
      [1, `${color}00`],
    ]);
    paint.fillRect(x - radius, y - radius, 2 * radius, 2 * radius);
    paint.globalAlpha = 1;
  }
  function ellipse(color: string, at: Point, size: Point): void {
    paint.fillStyle = color;
    fillEllipse(paint, at, size);
  }
  return {
    paint,
    random,
    between,
    pick,
    band,
    glow,
    ellipse,
    disc: (color: string, x: number, y: number, radius: number) => ellipse(color, [x, y], [radius, radius]),
    floor: (share: number, from: string, to: string) =>
      band(
        [share * HEIGHT, HEIGHT],
        [
          [0, from],
          [1, to],
        ],
      ),
    /** Bokeh: distant lights, out of focus and brighter where they overlap. */
    farLights({ count, colors, y, radius, alpha }: Lights): void {
      paint.globalCompositeOperation = 'lighter';
      for (let light = 0; light < count; light += 1)
        // Keep the order of these fields: they use random numbers, and every painting must come out the same each time.
        glow({
          radius: between(radius),
          x: between([0, WIDTH]),
          y: between(y),
          color: pick(colors),
          alpha: between(alpha),
        });
      paint.globalCompositeOperation = 'source-over';
    },
    /** Draws something a little out of focus, like everything behind the character. */
    blurred(pixels: number, draw: () => void): void {
      paint.filter = `blur(${pixels}px)`;
      draw();
      paint.filter = 'none';
    },
  };
}

export type Brush = ReturnType<typeof createBrush>;
