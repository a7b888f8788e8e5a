import { type Context, fillDisc, type Point, strokeCircle, strokeLine, withStops } from '#scene/painting.ts';
import { moonPhase, projectStar, siderealTime } from './sky.ts';
import { CONSTELLATIONS, type Constellation, POLARIS, STAR_FIELD, type Star } from './stars.ts';

/** Width and height of the chart in pixels. */
export const SKY_CHART_SIZE = 560;

const CENTRE = SKY_CHART_SIZE / 2;
const MIDDLE: Point = [CENTRE, CENTRE];
const RADIUS = CENTRE - 18;
/** Degrees from the pole to the edge of the chart: enough to show all of Orion. */
const REACH = 100;
const TURN = 2 * Math.PI;

/** Draws the moon as it is lit on that date, seen from the northern hemisphere. */
export function drawMoonPhase(context: Context, at: Point, radius: number, date: Date): void {
  const { illumination, fraction } = moonPhase(date);
  const isWaxing = fraction < 0.5;
  const bulge = Math.cos(TURN * fraction);
  const [x, y] = at;
  const [top, bottom] = [-Math.PI / 2, Math.PI / 2];
  context.fillStyle = '#262b3a';
  fillDisc(context, at, radius);
  if (illumination > 0.01) {
    context.fillStyle = '#f2ecd8';
    context.beginPath();
    const [from, to] = isWaxing ? [top, bottom] : [bottom, top + TURN];
    context.arc(x, y, radius, from, to);
    // Draws back along the terminator, the line between light and dark. The moon's age decides to which side it curves.
    context.ellipse(x, y, radius * Math.abs(bulge), radius, 0, to, from, bulge > 0);
    context.fill();
  }
  context.lineWidth = 1;
  context.strokeStyle = 'rgba(255,255,255,.25)';
  strokeCircle(context, at, radius);
}

function drawGround(context: Context): void {
  context.globalAlpha = 1;
  context.fillStyle = '#03050b';
  context.fillRect(0, 0, SKY_CHART_SIZE, SKY_CHART_SIZE);
  context.fillStyle = withStops(
    context.createRadialGradient(CENTRE, CENTRE, 10, CENTRE, CENTRE, RADIUS + 20),
    [
      [0, '#101a38'],
      [1, '#05070f'],
    ],
  );
  fillDisc(context, MIDDLE, RADIUS);
  context.lineWidth = 1.5;
  context.strokeStyle = 'rgba(150,170,220,.35)';
  strokeCircle(context, MIDDLE, RADIUS);
  context.strokeStyle = 'rgba(150,170,220,.1)';
  for (const part of [0.33, 0.66]) strokeCircle(context, MIDDLE, RADIUS * part);
}

/** Returns a star's position on the chart. Undefined if it is outside the chart. */
type PlaceStar = (star: Star) => Point | undefined;

/** Draws the stars without names, which twinkle. */
function drawStarField(context: Context, place: PlaceStar, seconds: number): void {
  STAR_FIELD.forEach((star, index) => {
    const at = place(star);
    if (!at) return;
    context.globalAlpha = 0.35 + (6 - star.mag) * 0.12 + Math.sin(2 * seconds + index) * 0.08;
    context.fillStyle = index % 7 === 0 ? '#ffe9c4' : '#dfe8ff';
    fillDisc(context, at, Math.max(0.5, (6.2 - star.mag) * 0.45));
  });
  context.globalAlpha = 1;
}

function drawConstellation(context: Context, place: PlaceStar, { name, stars, lines }: Constellation): void {
  const places = stars.map(place);
  context.strokeStyle = 'rgba(140,170,255,.5)';
  context.lineWidth = 1.2;
  for (const [one, other] of lines) {
    const [from, to] = [places[one], places[other]];
    if (from && to) strokeLine(context, [from, to]);
  }
  context.fillStyle = '#fff';
  const seen = stars.flatMap(({ mag }, index) => {
    const at = places[index];
    if (!at) return [];
    fillDisc(context, at, Math.max(1.8, (3.6 - mag) * 1.5));
    return [at];
  });
  if (seen.length === 0) return;
  const mean = (axis: 0 | 1) => seen.reduce((sum, at) => sum + at[axis], 0) / seen.length;
  context.fillStyle = 'rgba(190,205,255,.85)';
  context.fillText(name, mean(0), mean(1) - 14);
}

function drawPole(context: Context, place: PlaceStar): void {
  const pole = place(POLARIS);
  if (!pole) return;
  context.lineWidth = 1.5;
  context.fillStyle = context.strokeStyle = '#ffd98a';
  strokeCircle(context, pole, 7);
  context.fillText(POLARIS.name, pole[0] + 30, pole[1] + 4);
}

/** Draws the northern sky for the user's time zone. `seconds` is a running time that makes the stars twinkle. */
export function drawSkyChart(context: Context, date: Date, seconds: number): void {
  const sidereal = siderealTime(date, -date.getTimezoneOffset() / 4);
  const place: PlaceStar = star => {
    const at = projectStar(star, sidereal, REACH);
    return at && [CENTRE + at.x * RADIUS, CENTRE - at.y * RADIUS];
  };
  drawGround(context);
  drawStarField(context, place, seconds);
  context.font = '600 12px system-ui, sans-serif';
  context.textAlign = 'center';
  for (const constellation of CONSTELLATIONS) drawConstellation(context, place, constellation);
  drawPole(context, place);
  context.fillStyle = 'rgba(190,205,255,.6)';
  context.fillText('N', CENTRE, 14);
  drawMoonPhase(context, [508, 52], 28, date);
}
