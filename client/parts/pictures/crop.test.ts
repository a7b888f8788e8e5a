/*
 * Checks the geometry of the crop frame and the naming of the cropped file. The placement test
 * uses one very wide picture and varies the drag and zoom, while the naming test runs once per row
 * of its table.
 */
import { expect, test } from 'vitest';
import { placeInFrame, toPngName } from './crop.ts';

const PANORAMA = { width: 4000, height: 1000 };
/**
 * The frame is 340 wide and 191 high (340 / 1.78, rounded). The height needs the larger scale, 191
 * / 1000, so the picture becomes 764 by 191.
 */
const middle = { aspect: 1600 / 900, zoom: 1, x: 0, y: 0 };

test('a picture covers its frame wherever it is dragged', () => {
  const whole = placeInFrame(PANORAMA, middle);
  expect(whole).toMatchObject({ width: 764, height: 191, x: 0, y: 0 });
  expect(placeInFrame(PANORAMA, { ...middle, x: 50, y: -30 })).toMatchObject({ x: 0, y: 0 });
  expect(placeInFrame(PANORAMA, { ...middle, x: -9000 })).toMatchObject({ x: 340 - 764 });
  const dragged = { ...middle, x: -1000, y: -120 };
  // At zoom 2 the picture is 1528 by 382, so x may go down to -1188 and y to -191, and this drag
  // is kept unchanged.
  expect(placeInFrame(PANORAMA, { ...dragged, zoom: 2 })).toMatchObject({ x: -1000, y: -120 });
  // When the picture is zoomed out again, it moves back to cover the frame.
  expect(placeInFrame(PANORAMA, dragged)).toMatchObject({ x: 340 - 764, y: 0 });
});

test.each([
  ['photo.jpeg', 'photo.png'],
  ['scan', 'scan.png'],
  ['party.hat.webp', 'party.hat.png'],
])('the cropped version of %s is called %s', (before, after) => {
  expect(toPngName(before)).toBe(after);
});
