/*
 * Paints the canvas pictures for a log fire: one flame, a puff of smoke and a patch of bark.
 * Coordinates are fixed, so the flame needs a canvas of 64 by 128 and the other two need 64 by 64.
 * Flame and bark take their variation from the random source passed in, while smoke comes out the
 * same each time.
 */
import { type Context, type Stops, withStops } from '#scene/painting.ts';

/**
 * One tongue of a flame: half its width, its minimum height, the random extra height, how far its
 * tip leans, and its colours.
 */
type Tongue = readonly [half: number, height: number, more: number, lean: number, stops: Stops];

/**
 * Ordered from the widest, reddest tongue to the narrow, pale core. The last stop of each has zero
 * alpha, so the tips fade out.
 */
const TONGUES: readonly Tongue[] = [
  [
    26,
    112,
    12,
    1,
    [
      [0, 'rgba(255,70,10,.8)'],
      [0.55, 'rgba(255,110,20,.5)'],
      [1, 'rgba(255,60,0,0)'],
    ],
  ],
  [
    19,
    92,
    14,
    1,
    [
      [0, 'rgba(255,140,30,.75)'],
      [0.6, 'rgba(255,175,55,.5)'],
      [1, 'rgba(255,120,20,0)'],
    ],
  ],
  [
    11,
    66,
    14,
    0.6,
    [
      [0, 'rgba(255,215,130,.6)'],
      [0.65, 'rgba(255,230,160,.4)'],
      [1, 'rgba(255,220,130,0)'],
    ],
  ],
  [
    5,
    36,
    10,
    0.3,
    [
      [0, 'rgba(255,250,225,.45)'],
      [1, 'rgba(255,250,210,0)'],
    ],
  ],
];

export function paintFlame(context: Context, random: () => number): void {
  // Overlapping tongues add up their light, which makes the shared base the brightest part.
  context.globalCompositeOperation = 'lighter';
  for (const [half, least, more, lean, stops] of TONGUES) {
    // The tallest tongue stays below 112 + 12 = 124, so its tip ends at y 2 or lower and is not
    // cut off by the canvas.
    const height = least + more * random();
    const tip = 32 + (random() - 0.5) * 14 * lean;
    // The upper control points are pulled against the lean, which curves the tongue. A tip at 39
    // gives a bend of 2.1.
    const bend = 0.3 * (tip - 32);
    context.fillStyle = withStops(context.createLinearGradient(0, 126, 0, 126 - height), stops);
    context.beginPath();
    context.moveTo(32 - half, 126);
    context.bezierCurveTo(
      32 - 1.25 * half,
      126 - 0.5 * height,
      tip - 0.35 * half - bend,
      126 - 0.78 * height,
      tip,
      126 - height,
    );
    context.bezierCurveTo(
      tip + 0.35 * half - bend,
      126 - 0.78 * height,
      32 + 1.25 * half,
      126 - 0.5 * height,
      32 + half,
      126,
    );
    context.fill();
  }
}

export function paintSmoke(context: Context): void {
  // The gradient reaches zero alpha at radius 32, the canvas edge, so the square outline of the
  // sprite stays invisible.
  context.fillStyle = withStops(context.createRadialGradient(32, 32, 0, 32, 32, 32), [
    [0, 'rgba(120,110,100,.35)'],
    [1, 'rgba(120,110,100,0)'],
  ]);
  context.fillRect(0, 0, 64, 64);
}

export function paintBark(context: Context, random: () => number): void {
  context.fillStyle = '#4a2f1c';
  context.fillRect(0, 0, 64, 64);
  for (let streak = 0; streak < 40; streak++) {
    context.fillStyle = random() > 0.5 ? '#2e1d12' : '#6b4a30';
    // Streaks run the full height, so the picture's top and bottom edges match.
    context.fillRect(random() * 64, 0, 1 + 2 * random(), 64);
  }
}
