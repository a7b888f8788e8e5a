/*
 * Checks the zoom arithmetic with plain numbers, without a page or real events. Views are passed
 * from one call to the next, as repeated clicks, wheel events or finger moves would do. Besides
 * the numbers, the tests fix two rules: zooming out fully resets the offset, and a zoom that can't
 * change returns the same view.
 */
import { expect, test } from 'vitest';
import {
  dragView,
  getGrip,
  getZoomAfterWheel,
  type PhotoView,
  WHOLE,
  ZOOM_STEP,
  zoomAt,
  zoomTo,
} from './zoom.ts';

/**
 * Feeds each result into the next call, so that rounding errors would add up and show in the list.
 */
const steps = (view: PhotoView, step: number, count: number) => {
  const zooms: number[] = [];
  let now = view;
  for (let n = 0; n < count; n += 1) {
    now = zoomTo(now, now.zoom + step);
    zooms.push(now.zoom);
  }
  return zooms;
};

test('steps stop at the smallest and largest zoom', () => {
  expect(steps(WHOLE, ZOOM_STEP, 3)).toEqual([1.4, 1.8, 2.2]);
  expect(steps({ ...WHOLE, zoom: 7.4 }, ZOOM_STEP, 3)).toEqual([7.8, 8, 8]);
  // The fourth step asks for 0.9 and is raised to 1, where the fifth stays.
  expect(steps({ ...WHOLE, zoom: 2.5 }, -ZOOM_STEP, 5)).toEqual([2.1, 1.7, 1.3, 1, 1]);
});

// From 40 pixels on, an event counts as one whole step, so -120 and -53 both add 0.4. Smaller ones
// count in proportion: -15 adds 0.06, and eight of them reach 1.48.
test.each([
  ['one notch of a mouse', 1, -120, 1.4],
  ['one notch on a zoomed page', 1, -53, 1.4],
  ['a notch that arrives in eight parts', 8, -15, 1.48],
  ['a slow swipe on a touchpad', 60, -1, 1.24],
  ['a swipe back', 10, 4, 1],
])('%s changes the zoom to $3', (_, events, deltaY, zoom) => {
  let view = WHOLE;
  for (let n = 0; n < events; n += 1) {
    view = zoomAt(view, getZoomAfterWheel(view.zoom, { deltaY, ctrlKey: false }), { x: 0, y: 0 });
  }
  expect(view.zoom).toBeCloseTo(zoom);
});

test('centres a photo that is fully zoomed out', () => {
  expect(zoomTo({ zoom: 1.4, x: 90, y: -20 }, 1)).toEqual(WHOLE);
  expect(zoomAt({ zoom: 1.4, x: 90, y: -20 }, 0.2, { x: 5, y: 5 })).toEqual(WHOLE);
});

test('zooming keeps the point under the pointer in place', () => {
  const corner = { x: 300, y: -200 };
  const placeOf = ({ zoom, x, y }: PhotoView) => [(corner.x - x) / zoom, (corner.y - y) / zoom];
  const before: PhotoView = { zoom: 2, x: 40, y: 10 };
  // The zoom grows by 1.2, so x becomes 300 - 260 * 1.2 = -12. The corner is at 130 on the photo's
  // own scale before and after.
  const after = zoomAt(before, 2.4, corner);
  expect(after.zoom).toBe(2.4);
  placeOf(after).forEach((place, axis) => {
    expect(place).toBeCloseTo(placeOf(before)[axis] ?? 0);
  });
  // 8.4 is clamped to 8, which is the current zoom. `toBe` requires the very same object.
  const largest: PhotoView = { zoom: 8, x: 40, y: 10 };
  expect(zoomAt(largest, 8.4, corner)).toBe(largest);
});

test('one finger moves a photo only if it is enlarged, and two fingers zoom', () => {
  const from = getGrip([{ x: 0, y: 0 }]);
  const to = getGrip([{ x: 30, y: -10 }]);
  expect(dragView(WHOLE, from, to)).toEqual(WHOLE);
  expect(dragView({ zoom: 2, x: 5, y: 5 }, from, to)).toEqual({ zoom: 2, x: 35, y: -5 });

  const together = getGrip([
    { x: -50, y: 0 },
    { x: 50, y: 0 },
  ]);
  // The distance doubles from 100 to 200, and the middle moves from 0, 0 to 10, 20.
  const apart = getGrip([
    { x: -90, y: 20 },
    { x: 110, y: 20 },
  ]);
  expect(dragView(WHOLE, together, apart)).toEqual({ zoom: 2, x: 10, y: 20 });
});
