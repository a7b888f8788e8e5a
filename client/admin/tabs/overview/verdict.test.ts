/*
 * Checks that the verdict follows the gravest sign counted above zero, and that types missing from
 * the client's table are left out.
 */
import { expect, test } from 'vitest';
import { getBreachSigns, getVerdict } from './verdict.ts';

const count = (type: string, times: number) => ({ type, count: times, last: null });

// In the first row the title says 2, not 3, because the new address sign is not a serious one.
test.each([
  ['bad', '2 break-in signs need a look', [count('admin.unlock_failed', 2), count('alert.owner_new_ip', 1)]],
  ['warn', 'Nothing serious. A few things to confirm', [count('alert.owner_new_ip', 1)]],
  ['ok', 'All clear: no signs of a break-in', [count('admin.denied', 0), count('a.newer_sign', 7)]],
])('the verdict is %s: %s', (tone, title, breach) => expect(getVerdict(breach)).toEqual({ tone, title }));

test('does not list break-in signs that this client does not know', () => {
  expect(getBreachSigns([count('a.newer_sign', 7)])).toEqual([]);
});
