/*
 * Paints the still backdrop of a den's view onto a canvas of 1024 by 420 pixels. paintScenery
 * fills the whole canvas with sky, then paints a city, a sea or hills with plants over it, from
 * far to near. The horizon from getHorizon positions the sky's gradient, the sun and the sea. All
 * variation comes from the random source passed in, so the same sequence of numbers gives the same
 * picture.
 */
import type { DenView } from '#contract/places/denLayout.ts';
import { type Context, fillDisc, fillShape, withStops } from '#scene/painting.ts';
import type { Random } from '../surfaces/strokes.ts';
import {
  BUSHES,
  type ByDaylight,
  type Daylight,
  FIRS,
  getDaylight,
  getFlowerColor,
  isNightSky,
  MEADOW,
} from './sky.ts';

export const SCENERY_SIZE = [1024, 420] as const;
const [WIDTH, HEIGHT] = SCENERY_SIZE;

/** Returns the height of the horizon, in pixels from the top. */
export const getHorizon = (view: DenView) => (view === 'sea' ? 250 : 300);
/** Returns the position of the sun, as fractions of the painting's width and height. */
export const getSunPosition = (view: DenView) => [0.72, (getHorizon(view) - 70) / HEIGHT] as const;

type Scenery = { readonly view: DenView; readonly sky: string; readonly random: Random };

function paintSky(context: Context, { view, sky, random }: Scenery, horizon: number): void {
  const isNight = isNightSky(sky);
  const clear = isNight ? '#3b3f6a' : view === 'city' ? '#f2b27a' : '#fbe3b8';
  // Rain replaces the chosen sky colour with its own greys.
  const [top, bottom] = view === 'rain' ? ['#4d5866', '#7d8a97'] : [sky, clear];
  context.fillStyle = withStops(context.createLinearGradient(0, 0, 0, horizon), [
    [0, top],
    [1, bottom],
  ]);
  // Fills below the horizon too, where the gradient continues in its last colour, so no part of
  // the canvas stays empty.
  context.fillRect(0, 0, WIDTH, HEIGHT);
  if (isNight)
    for (let star = 0; star < 140; star++) {
      context.fillStyle = `rgba(255,255,240,${0.3 + 0.6 * random()})`;
      const [x, y] = [WIDTH * random(), 0.7 * horizon * random()];
      context.fillRect(x, y, random() < 0.1 ? 2 : 1, random() < 0.1 ? 2 : 1);
    }
  if (view === 'rain') return;
  const [sunX, sunY] = getSunPosition(view);
  // The moon shares the sun's x but hangs at a fixed height of 70 pixels, so getSunPosition gives
  // the right height only by day. By day the sun is 70 pixels above the horizon: y 180 at sea, 230
  // elsewhere.
  const [x, y] = [sunX * WIDTH, isNight ? 70 : sunY * HEIGHT];
  const shine = isNight ? '240,240,255' : '255,230,170';
  context.fillStyle = withStops(context.createRadialGradient(x, y, 4, x, y, 120), [
    [0, `rgba(${shine},${isNight ? 0.55 : 0.75})`],
    [1, `rgba(${shine},0)`],
  ]);
  // The glow has faded to zero at radius 120, so the edges of this square don't show.
  context.fillRect(x - 120, y - 120, 240, 240);
  context.fillStyle = isNight ? '#f1f0e6' : '#fff1c9';
  fillDisc(context, [x, y], isNight ? 18 : 26);
}

type Hill = {
  readonly base: number;
  readonly height: number;
  readonly color: string;
  readonly length: number;
};

function paintHill(context: Context, { base, height, color, length }: Hill, random: Random): void {
  // Up to 10 radians is more than a full wave, so a hill can start at any point of its curve.
  const shift = 10 * random();
  context.fillStyle = color;
  context.beginPath();
  context.moveTo(0, HEIGHT);
  // 1024 is a multiple of 8, so the last point lies exactly on the right edge. The two waves
  // together move the ridge at most 1.35 * height from its base: a base of 215 and a height of 26
  // stay between about 180 and 250.
  for (let x = 0; x <= WIDTH; x += 8)
    context.lineTo(
      x,
      base + height * Math.sin(x / length + shift) + 0.35 * height * Math.sin(x / (0.37 * length) + shift),
    );
  context.lineTo(WIDTH, HEIGHT);
  context.fill();
}

type House = {
  readonly left: number;
  readonly width: number;
  readonly height: number;
  readonly litShare: number;
};

function paintHouse(context: Context, { left, width, height, litShare }: House, random: Random): void {
  const roof = HEIGHT - height;
  // The walls and the mast use the fill colour set by the caller.
  context.fillRect(left, roof, width, height);
  if (random() < 0.3) context.fillRect(left + width / 2 - 1, roof - 16, 2, 16);
  // Windows are 3 by 5 pixels on a grid of 7 by 11. The limits keep them off the right edge of the
  // house and the bottom of the canvas.
  for (let y = roof + 8; y < HEIGHT - 10; y += 11)
    for (let x = left + 4; x < left + width - 5; x += 7) {
      // Unlit windows aren't painted, so the wall colour stands for them.
      if (random() >= litShare) continue;
      context.fillStyle = random() < 0.7 ? 'rgba(255,214,140,.85)' : 'rgba(170,215,255,.75)';
      context.fillRect(x, y, 3, 5);
    }
}

function paintCity(context: Context, { sky, random }: Scenery): void {
  const isNight = isNightSky(sky);
  const hill = { base: 250, height: 10, color: isNight ? '#2a2c4a' : '#b98a7a', length: 140 };
  paintHill(context, hill, random);
  // The paler row comes first, so the darker one with more lit windows stands in front of it.
  for (const [color, low, more, litShare] of [
    [isNight ? '#262a48' : '#8e6f78', 150, 110, 0.25],
    [isNight ? '#161a2e' : '#5b4652', 110, 150, 0.5],
  ] as const)
    for (let x = -10; x < WIDTH; ) {
      const width = 26 + 46 * random();
      // Set again for each house, because the windows of the previous one changed the fill colour.
      context.fillStyle = color;
      paintHouse(context, { left: x, width, height: low + more * random(), litShare }, random);
      x += width + 2 + 6 * random();
    }
}

function paintSea(context: Context, { sky, random }: Scenery, horizon: number): void {
  const isNight = isNightSky(sky);
  context.fillStyle = withStops(context.createLinearGradient(0, horizon, 0, HEIGHT), [
    [0, isNight ? '#2b3b66' : '#5f9bb8'],
    [1, isNight ? '#101830' : '#2f5f7a'],
  ]);
  context.fillRect(0, horizon, WIDTH, HEIGHT - horizon);
  context.fillStyle = isNight ? 'rgba(240,240,255,.35)' : 'rgba(255,235,180,.45)';
  for (let y = horizon + 4; y < HEIGHT; y += 6) {
    const near = y - horizon;
    // The glints lie under the sun or moon, at x 737, and spread out towards the viewer. At 4
    // pixels below the horizon they start between 726 and 746 and are 20 to 22 wide; at 100 below,
    // they start between 697 and 717 and are 20 to 80 wide.
    context.fillRect(727.28 - 0.3 * near + 20 * random(), y, 20 + 0.6 * near * random(), 2);
  }
  context.fillStyle = '#e9d4a6';
  context.beginPath();
  context.moveTo(0, HEIGHT);
  // The curve reaches only halfway to its control point, so the beach peaks at y 395, not 370.
  context.quadraticCurveTo(307.2, 370, 563.2, HEIGHT);
  context.fill();
}

/**
 * Ordered from far to near: each hill is painted over the ones before it and lies lower in the
 * picture.
 */
const HILLS: readonly (readonly [base: number, height: number, colors: ByDaylight, length: number])[] = [
  [215, 26, { day: '#a8b9a0', rain: '#6c7a80', night: '#2b3550' }, 160],
  [255, 20, { day: '#7f9d6e', rain: '#566868', night: '#22304a' }, 110],
  [305, 16, MEADOW, 80],
];

function paintFir(context: Context, x: number, y: number, size: number, color: string): void {
  context.fillStyle = color;
  context.fillRect(x - 1.5, y - 0.3 * size, 3, 0.3 * size);
  for (let tier = 0; tier < 3; tier++) {
    // Here y is the foot of the trunk. Tiers go from top to bottom and get wider: at size 20 the
    // top one spans 44 to 22 pixels above the foot, and the lowest 22 to 4.
    const [foot, half] = [y - size * (1.1 - 0.45 * tier), size * (0.35 + 0.15 * tier)];
    fillShape(context, [
      [x, y - size * (2.2 - 0.55 * tier)],
      [x + half, foot],
      [x - half, foot],
    ]);
  }
}

function paintLand(context: Context, { view, random }: Scenery, light: Daylight): void {
  for (const [base, height, colors, length] of HILLS)
    paintHill(context, { base, height, color: colors[light], length }, random);
  // The haze goes over the hills but under the plants, so only the distance looks faded.
  if (view === 'rain') {
    context.fillStyle = 'rgba(200,210,220,.25)';
    context.fillRect(0, 0, WIDTH, HEIGHT);
  }
  for (let plant = 0; plant < 70; plant++) {
    const [x, y, size] = [WIDTH * random(), 300 + 110 * random(), 14 + 26 * random()];
    const kind = random() > 0.5 ? 1 : 0;
    if (view !== 'garden') {
      paintFir(context, x, y, size, FIRS[kind][light]);
      continue;
    }
    context.fillStyle = BUSHES[kind];
    fillDisc(context, [x, y], 0.55 * size);
    for (let flower = 0; flower < 3; flower++) {
      context.fillStyle = getFlowerColor(plant + flower);
      fillDisc(context, [x + size * (random() - 0.5), y - 0.4 * size * random()], 2.5);
    }
  }
}

function paintPath(context: Context): void {
  context.fillStyle = '#d9c7a3';
  context.beginPath();
  // The path narrows from 174 pixels at the bottom edge to about 20 at y 300, the garden's
  // horizon.
  context.moveTo(460.8, HEIGHT);
  context.quadraticCurveTo(512, 330, 532.48, 300);
  context.lineTo(552.96, 300);
  context.quadraticCurveTo(573.44, 330, 634.88, HEIGHT);
  context.fill();
}

/** Paints the distant scenery behind the windows. Everything that moves is drawn over it. */
export function paintScenery(context: Context, scenery: Scenery): void {
  const { view, sky } = scenery;
  const horizon = getHorizon(view);
  paintSky(context, scenery, horizon);
  if (view === 'city') paintCity(context, scenery);
  else if (view === 'sea') paintSea(context, scenery, horizon);
  else paintLand(context, scenery, getDaylight(view, sky));
  // Comes last, so that the path covers any plants in its way.
  if (view === 'garden') paintPath(context);
}
