/*
 * Checks base 32 keys, code calculation and the tolerance for clocks that are one step apart.
 */
import { expect, test } from 'vitest';
import { base32, findTimeStep, totpCode } from './totp.ts';

const key = new TextEncoder().encode('12345678901234567890');

test('codes and keys match those of authenticator apps', () => {
  expect(base32(key)).toBe('GEZDGNBVGY3TQOJQGEZDGNBVGY3TQOJQ');
  expect([59, 1_111_111_109, 2_000_000_000].map(seconds => totpCode(key, seconds * 1000))).toEqual([
    '287082',
    '081804',
    '279037',
  ]);
  // The code belongs to step 1 (59 s). At 89 s, step 2, it is still accepted as step 1; at 120 s,
  // step 4, it is too old.
  expect([59, 89, 120].map(seconds => findTimeStep(key, '287082', seconds * 1000))).toEqual([
    1,
    1,
    undefined,
  ]);
});
