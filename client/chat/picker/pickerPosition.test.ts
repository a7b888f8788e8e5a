/*
 * Checks the picker's whole box in a wide window, in a narrow one and near the top edge.
 */
import { expect, test } from 'vitest';
import { getPickerPosition } from './pickerPosition.ts';

const desktop = { width: 1440, height: 900 };

// For the last case, 60 - 16 leaves 44 pixels, so the minimum height of 240 applies and `top`
// stops at 8.
test.each([
  ['above the button', desktop, { top: 829, right: 1298 }, { top: 401, left: 918, width: 380, height: 420 }],
  [
    'on a phone',
    { width: 390, height: 844 },
    { top: 770, right: 274 },
    { top: 342, left: 8, width: 374, height: 420 },
  ],
  ['near the top', desktop, { top: 60, right: 1298 }, { top: 8, left: 918, width: 380, height: 240 }],
])('the picker opens %s', (_, view, anchor, box) => {
  expect(getPickerPosition(view, anchor)).toEqual(box);
});
