import { expect, test, vi } from 'vitest';
import { ApiError } from './apiError.ts';
import { codeOnce } from './codeOnce.ts';

test('a lost answer explains one refused code, and not every wrong one after it', async () => {
  const takeCode = codeOnce();
  const whenUsed = vi.fn((_isUnanswered: boolean) => Promise.reject(new ApiError(400, 'Not in.')));
  await expect(takeCode(() => Promise.reject(new TypeError('Failed to fetch')), whenUsed)).rejects.toThrow();
  const refuse = () => Promise.reject(new ApiError(400, 'That invite code does not work.'));
  for (const _ of [1, 2]) await expect(takeCode(refuse, whenUsed)).rejects.toThrow('That invite code');
  expect(whenUsed.mock.calls).toEqual([[true], [false]]);
});
