/*
 * Checks the width calculations for keys and dragging with one panel on each side, because the
 * same movement widens one and narrows the other.
 */
import { expect, test } from 'vitest';
import { getWidthAfterDrag, getWidthForKey, type PanelWidth } from './panelWidth.ts';

const onTheRight: PanelWidth = { side: 'right', width: 360, min: 240, max: 600, defaultWidth: 360 };
/**
 * Differs from the default width of 360, so the Home rows show a real change.
 */
const onTheLeft: PanelWidth = { ...onTheRight, side: 'left', width: 300 };

// Arrow keys stop at the limits, but Home returns the default unclamped: 360 even with a maximum
// of 320.
test.each([
  [onTheRight, 'ArrowLeft', false, 370],
  [onTheRight, 'ArrowRight', true, 320],
  [onTheLeft, 'ArrowLeft', false, 290],
  [onTheLeft, 'ArrowRight', true, 340],
  [{ ...onTheRight, width: 590 }, 'ArrowLeft', true, 600],
  [onTheLeft, 'Home', false, 360],
  [{ ...onTheLeft, max: 320 }, 'Home', false, 360],
  [onTheLeft, 'Enter', false, undefined],
])('the width of %o after pressing %s (shift: %s) is %s', (panel, key, shiftKey, width) => {
  expect(getWidthForKey(panel, { key, shiftKey })).toBe(width);
});

test('dragging the inner edge resizes a panel within its limits', () => {
  // 360 + 100.4 is rounded to 460.
  expect(getWidthAfterDrag(onTheRight, -100.4)).toBe(460);
  expect(getWidthAfterDrag(onTheLeft, 40)).toBe(340);
  expect(getWidthAfterDrag(onTheLeft, -900)).toBe(240);
});
