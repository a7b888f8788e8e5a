/*
 * Checks that rows come back at the end of the gap nearer to the view, and that the height shrinks
 * in step with the rows still missing.
 */
import { expect, it } from 'vitest';
import { getRowsAround, withoutView } from './gap.ts';

const messages = Array.from({ length: 1_000 }, (_, index) => ({ id: 2 * index + 1 }));
/** 400 messages, 40 pixels high each. */
const gap = { from: 401, before: 1_201, height: 16_000 };

// A quarter into the gap, 4,000 of 16,000 pixels restore 100 of 400 rows, so index 200 becomes
// 300.
it.each([
  ['comes near the top of the gap', { top: -1_500, bottom: 100 }, [230, 600]],
  ['comes near the end of the gap', { top: 15_900, bottom: 17_000 }, [200, 570]],
  ['is somewhere in the gap', { top: 3_000, bottom: 4_000 }, [300, 600]],
  ['covers the whole gap', { top: -100, bottom: 17_000 }, null],
])('restores rows from the nearer end when the view %s', (_, view, left) => {
  const rest = withoutView(messages, gap, view);
  const around = rest && getRowsAround(messages, rest);
  expect(around && [around.above, around.below]).toEqual(left);
  if (around) expect(rest?.height).toBeCloseTo(40 * (around.below - around.above));
});
