/*
 * Tests the sky calculations with fixed dates and the drawing with a fake canvas. `moonAt` turns a
 * phase fraction into a date, which both the phase test and the drawing test use. The recorder
 * keeps the drawing calls as short strings, so the tests can check texts and colours without
 * pixels.
 */
import { expect, test } from 'vitest';
import { drawMoonPhase, drawSkyChart } from './drawSky.ts';
import { moonPhase, projectStar, siderealTime } from './sky.ts';
import { makeStarField, POLARIS } from './stars.ts';

const NEW_MOON = Date.parse('2000-01-06T14:24:00Z');
const MONTH_MS = 29.530588853 * 86_400_000;
const moonAt = (fraction: number) => new Date(NEW_MOON + fraction * MONTH_MS);

// The fraction -0.05 wraps to 0.95, which rounds to the eighth step and so back to the first name,
// with 2% lit.
test('returns the right moon phase, even for dates before the first known new moon', () => {
  const phases = [0, 0.15, 0.25, 0.5, 0.75, -0.05].map(fraction => {
    const { name, illumination } = moonPhase(moonAt(fraction));
    return [name, Math.round(illumination * 100)];
  });
  expect(phases).toEqual([
    ['New moon', 0],
    ['Waxing crescent', 21],
    ['First quarter', 50],
    ['Full moon', 100],
    ['Last quarter', 50],
    ['New moon', 2],
  ]);
});

test('the stars are the same for everyone', () => {
  const [first] = makeStarField();
  expect(makeStarField()).toHaveLength(520);
  // Pins the first star, so a changed seed or order of draws is noticed.
  expect([first?.ra, first?.dec, first?.mag].map(value => value?.toFixed(3))).toEqual([
    '4.732',
    '19.296',
    '3.735',
  ]);
});

test('the sky turns around the pole', () => {
  // At Greenwich, sidereal time was 6 h 40 min at the start of the year 2000.
  expect(siderealTime(new Date('2000-01-01T00:00:00Z'), 0)).toBeCloseTo(6.664, 2);
  // 105 degrees west is 7 hours less: 6.664 - 7 wraps to 23.664.
  expect(siderealTime(new Date('2000-01-01T00:00:00Z'), -105)).toBeCloseTo(23.664, 2);
  // This star is 80 degrees from the pole: exactly on the edge with a reach of 80, and outside
  // with 79.
  const low = { ra: 6, dec: 10, mag: 1 };
  expect(projectStar(low, 6, 80)).toEqual({ x: 0, y: 1 });
  expect(projectStar(low, 12, 80)?.x).toBeCloseTo(1);
  expect(projectStar(low, 6, 79)).toBeUndefined();
  // The defaults make the check fail if the star is unexpectedly outside the chart.
  const { x = 1, y = 1 } = projectStar(POLARIS, 3, 100) ?? {};
  expect(Math.hypot(x, y)).toBeLessThan(0.01);
});

/** A canvas that records each call with its text or colour. */
function createRecorder() {
  const drawn: string[] = [];
  const note =
    (name: string) =>
    (...args: readonly unknown[]) =>
      void drawn.push(`${name} ${typeof args[0] === 'string' ? args[0] : state.fillStyle}`);
  // Assigned values are stored on the target and read back. Any unknown name gives a function that
  // records its call, with `fillStyle` as it is at that moment.
  const state = new Proxy<Record<string, unknown>>(
    { fillStyle: '', createRadialGradient: () => ({ addColorStop: () => undefined }) },
    { get: (known, name: string) => known[name] ?? note(name) },
  );
  return { drawn, context: state as unknown as CanvasRenderingContext2D };
}

test('the chart names the constellations, and a new moon is dark', () => {
  const chart = createRecorder();
  drawSkyChart(chart.context, moonAt(0.5), 0);
  // Cuts off `fillText ` with its space, which is nine characters.
  const names = chart.drawn.filter(call => call.startsWith('fillText')).map(call => call.slice(9));
  expect(names).toEqual(['Big Dipper', 'Cassiopeia', 'Orion', 'Cygnus', 'Polaris', 'N']);

  const fills = (fraction: number) => {
    const { drawn, context } = createRecorder();
    drawMoonPhase(context, [0, 0], 10, moonAt(fraction));
    // The space after `fill` keeps out `fillText` and `fillRect`.
    return drawn.filter(call => call.startsWith('fill '));
  };
  expect(fills(0)).toEqual(['fill #262b3a']);
  expect(fills(0.3)).toEqual(['fill #262b3a', 'fill #f2ecd8']);
});
