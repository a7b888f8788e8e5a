/*
 * Paints the moving layer that lies over the still scenery behind the windows: clouds, small life
 * suited to the view, sun glow and weather. No position is remembered between frames. Each is
 * computed afresh from the time `t` and a fixed list of particles, so a frame can be drawn for any
 * moment and nothing drifts when frames are skipped. The same particles serve as lights, leaves,
 * raindrops or snowflakes, depending on the painter that reads them. Painters run from back to
 * front, so weather covers the rest.
 */
import { MathUtils } from 'three';
import type { DenView, DenWeather } from '#contract/places/denLayout.ts';
import { type Context, fillEllipse, fillShape, withStops } from '#scene/painting.ts';
import type { Random } from '../surfaces/strokes.ts';
import { getHorizon, getSunPosition } from './paintScenery.ts';
import { getFlowerColor, sunGlowAmount } from './sky.ts';

export const WEATHER_SIZE = [512, 210] as const;
const [WIDTH, HEIGHT] = WEATHER_SIZE;

/** Something that falls, flies or glitters: its position, speed and phase. */
type Particle = { readonly x: number; readonly y: number; readonly s: number; readonly p: number };

/**
 * Draws four random numbers per particle in the order x, y, s, p. With a seeded generator,
 * changing that order or the count rearranges the whole picture. `s` lies between 0.5 and 1.5, `p`
 * between 0 and 2π.
 */
export const scatterParticles = (random: Random): readonly Particle[] =>
  Array.from({ length: 70 }, () => ({
    x: WIDTH * random(),
    y: HEIGHT * random(),
    s: 0.5 + random(),
    p: 2 * Math.PI * random(),
  }));

/** The moment to draw: `t` seconds after the view was created. */
type Moment = { readonly t: number; readonly isNight: boolean; readonly particles: readonly Particle[] };
type Life = (context: Context, moment: Moment) => void;

/** Wraps positions around, so that things that leave on one side return on the other. */
const wrap = MathUtils.euclideanModulo;

function drawClouds(context: Context, { t, isNight }: Moment): void {
  context.fillStyle = isNight ? 'rgba(180,190,230,.08)' : 'rgba(255,255,255,.22)';
  for (let cloud = 0; cloud < 4; cloud++) {
    // The path is 672 wide: the canvas plus 80 on both sides. A cloud reaches at most about 45
    // from its centre, so it is out of sight when it jumps from 592 back to -80. Higher `cloud`
    // numbers move faster, from 4 to 7 units per second.
    const x = wrap(150 * cloud + t * (4 + cloud), 672) - 80;
    for (const [offset, radius] of [
      [0, 12.6],
      [16, 15.4],
      [34, 11.2],
      [-16, 9.1],
    ] as const)
      fillEllipse(context, [x + offset, 18 + 13 * cloud], [radius, radius]);
  }
}

function drawRain(
  context: Context,
  { t, particles }: Moment,
  [fall, drift, length]: readonly [number, number, number],
) {
  // The caller has to set the stroke colour first. All streaks go into one path and are stroked
  // together.
  context.lineWidth = 0.7;
  context.beginPath();
  for (const { x, y, s } of particles) {
    const [left, top] = [wrap(x - drift * t * s, WIDTH), wrap(y + fall * t * s, HEIGHT)];
    context.moveTo(left, top);
    // The lower end is shifted left to match the drift: by 2 for a length of 9, by 3 for a length
    // of 11.
    context.lineTo(left - Math.round(length / 4), top + length);
  }
  context.stroke();
}

const LIVES: Readonly<Record<DenView, Life>> = {
  city(context, { t, particles }) {
    for (const { x, y, s, p } of particles.slice(0, 40)) {
      // A light is on only while its sine exceeds 0.2, so lights blink at their own pace and out
      // of step.
      if (Math.sin(1.3 * t * s + p) <= 0.2) continue;
      context.fillStyle = p > 3 ? 'rgba(255,214,130,.9)' : 'rgba(160,210,255,.85)';
      context.fillRect(Math.floor(x), 95 + Math.floor(y / 2), 2, 3);
    }
    for (let car = 0; car < 6; car++) {
      const isGoingRight = car % 2 === 1;
      context.fillStyle = isGoingRight ? 'rgba(255,240,200,.95)' : 'rgba(255,90,80,.9)';
      // Odd cars go right at height 199, even ones left at 202. Going left makes the position
      // negative, which `wrap` brings back to the right edge.
      context.fillRect(wrap(97 * car + (isGoingRight ? 30 : -30) * t, WIDTH), 202 - 3 * (car % 2), 4, 1.5);
    }
  },
  rain(context, moment) {
    context.strokeStyle = 'rgba(210,225,245,.45)';
    drawRain(context, moment, [160, 20, 9]);
    for (let ring = 0; ring < 6; ring++) {
      // Runs from 0 to 1 every 1.25 seconds. Meanwhile the ring grows from radius 2 to 12 and
      // fades out, so its restart goes unnoticed. The 0.37 keeps the rings out of step.
      const spread = wrap(0.8 * moment.t + 0.37 * ring, 1);
      context.strokeStyle = `rgba(210,225,245,${0.35 * (1 - spread)})`;
      const radius = 2 + 10 * spread;
      context.beginPath();
      context.ellipse(((89 * ring) % WIDTH) + 20, 200, radius, 0.3 * radius, 0, 0, 2 * Math.PI);
      context.stroke();
    }
  },
  forest(context, { t, isNight, particles }) {
    // By night these are 30 glowing dots that hover between about 114 and 206 and never dim below
    // 0.4. By day they are 16 spinning leaves that fall and return at the top.
    for (const { x, y, s, p } of particles.slice(0, isNight ? 30 : 16)) {
      const left = wrap(x + 12 * Math.sin(0.5 * t + p) + t * s * (isNight ? 2 : 14), WIDTH);
      if (isNight) {
        context.fillStyle = `rgba(220,255,140,${0.4 + 0.6 * Math.max(0, Math.sin(2 * t * s + p))})`;
        fillEllipse(context, [left, 120 + (y % 80) + 6 * Math.cos(t + p)], [1.6, 1.6]);
      } else {
        context.fillStyle = p > 3 ? '#c8743a' : '#d9a23f';
        fillEllipse(context, [left, wrap(y + 12 * t * s, HEIGHT)], [3, 1.5], t * s + p);
      }
    }
  },
  sea(context, { t, isNight, particles }) {
    for (const { x, y, s, p } of particles.slice(0, 45)) {
      // Only the upper part of the wave shows, as a streak whose opacity follows the glint, so
      // streaks flash up and vanish.
      const glint = Math.sin(2 * t * s + p);
      if (glint < 0.3) continue;
      context.fillStyle = isNight ? `rgba(230,235,255,${0.7 * glint})` : `rgba(255,250,225,${0.8 * glint})`;
      context.fillRect(wrap(x + 4 * t, WIDTH), 128 + (y % 70), 4 + 5 * s, 1);
    }
    // Goes from -20 to 532 in 92 seconds. The hull reaches 9 to each side, so the boat turns back
    // while out of sight.
    const boat = wrap(6 * t, 552) - 20;
    for (const [color, points] of [
      [
        isNight ? '#1b2033' : '#5b4636',
        [
          [-9, 124],
          [9, 124],
          [6, 128],
          [-6, 128],
        ],
      ],
      [
        isNight ? '#d8d8e8' : '#f6f1e6',
        [
          [0, 108],
          [0, 123],
          [8, 123],
        ],
      ],
    ] as const) {
      context.fillStyle = color;
      fillShape(
        context,
        points.map(([x, y]) => [boat + x, y]),
      );
    }
  },
  garden(context, { t, particles }) {
    particles.slice(0, 22).forEach(({ x, y, s, p }, at) => {
      const left = wrap(x + 10 * t * s, WIDTH);
      context.fillStyle = getFlowerColor(at);
      // The first six particles are butterflies, the other sixteen falling petals.
      if (at >= 6) {
        fillEllipse(context, [left, wrap(y + 10 * t * s, HEIGHT)], [2, 1.2], t + p);
        return;
      }
      const top = 120 + 14 * Math.sin(1.4 * t + p) + (y % 40);
      // The wings narrow to 0.4 but never to nothing, which gives the impression of flapping.
      const wing = 2.5 * Math.abs(Math.sin(9 * t + p)) + 0.4;
      for (const side of [-2, 2]) fillEllipse(context, [left + side, top], [wing, 2.2]);
    });
  },
};

/** Tints the air around a low sun. */
function drawSunGlow(context: Context, view: DenView, now: Date): void {
  // Minutes count as a fraction: 19:00 gives 1 - 0.5 / 1.3, about 0.62, so the air at the horizon
  // gets an opacity of 0.31.
  const { amount, rising } = sunGlowAmount(now.getHours() + now.getMinutes() / 60);
  if (amount === 0) return;
  const tone = rising ? '255,170,140' : '255,140,60';
  const horizon = getHorizon(view) / 2;
  context.fillStyle = withStops(context.createLinearGradient(0, horizon - 100, 0, horizon), [
    [0, `rgba(${tone},0)`],
    [1, `rgba(${tone},${0.5 * amount})`],
  ]);
  context.fillRect(0, horizon - 100, WIDTH, 100);
  const [across, down] = getSunPosition(view);
  const [x, y] = [across * WIDTH, down * HEIGHT];
  context.fillStyle = withStops(context.createRadialGradient(x, y, 0, x, y, 46), [
    [0, `rgba(255,235,190,${0.95 * amount})`],
    [0.35, `rgba(255,190,110,${0.55 * amount})`],
    [1, 'rgba(255,190,110,0)'],
  ]);
  // The square just encloses the gradient's radius of 46. The last stop is transparent, so no edge
  // shows.
  context.fillRect(x - 46, y - 46, 92, 92);
}

const STORM_SECONDS = 9;
const FLASH_SECONDS = 0.35;

/** Returns the brightness of lightning: two flashes, the second one weaker, at the start of every nine seconds. */
export function getFlash(t: number): number {
  const since = t % STORM_SECONDS;
  if (since >= FLASH_SECONDS) return 0;
  // One sine hump spans the 0.35 seconds, and the factor 0.3 cuts a dip into its middle: 0.78 at
  // 0.1 seconds, but 0.29 at 0.15.
  return Math.sin((Math.PI * since) / FLASH_SECONDS) * (since > 0.12 && since < 0.2 ? 0.3 : 1);
}

function drawWeather(context: Context, weather: DenWeather, moment: Moment): void {
  const { t, particles } = moment;
  if (weather === 'clear') return;
  if (weather === 'snow') {
    context.fillStyle = 'rgba(255,255,255,.9)';
    for (const { x, y, s, p } of particles) {
      // `s` sets both size and falling speed, so bigger flakes fall faster.
      const radius = 1 + 1.2 * s;
      const at = [wrap(x + 14 * Math.sin(0.8 * t + p), WIDTH), wrap(y + 24 * t * s, HEIGHT)] as const;
      fillEllipse(context, at, [radius, radius]);
    }
    return;
  }
  // Whatever is neither clear nor snow gets a grey veil and rain. A storm has a darker veil,
  // faster rain and lightning.
  const isStorm = weather === 'storm';
  context.fillStyle = isStorm ? 'rgba(20,28,45,.28)' : 'rgba(70,85,110,.14)';
  context.fillRect(0, 0, WIDTH, HEIGHT);
  context.strokeStyle = 'rgba(205,222,245,.55)';
  drawRain(context, moment, [isStorm ? 230 : 170, 26, 11]);
  const flash = isStorm ? getFlash(t) : 0;
  if (flash === 0) return;
  // Comes last, so that the flash brightens the rain and the veil too.
  context.fillStyle = `rgba(235,240,255,${0.5 * flash})`;
  context.fillRect(0, 0, WIDTH, HEIGHT);
}

type Outside = Moment & {
  readonly view: DenView;
  readonly weather: DenWeather | null;
  /** The local time. */
  readonly now: Date;
};

/** Clears the canvas and paints everything that moves outside. */
export function paintWeather(context: Context, { view, weather, now, ...moment }: Outside): void {
  // The layer is transparent, so without this earlier frames would show through. The sizes are
  // unscaled units; the caller sets the scale of the context beforehand.
  context.clearRect(0, 0, WIDTH, HEIGHT);
  drawClouds(context, moment);
  // A rain view with clear weather shows the garden's butterflies. Views that only newer versions know stay still.
  LIVES[view === 'rain' && weather === 'clear' ? 'garden' : view]?.(context, moment);
  drawSunGlow(context, view, now);
  // Without any weather, the view keeps its own life and the sun glow.
  if (weather) drawWeather(context, weather, moment);
}
