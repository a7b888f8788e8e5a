import { expect, test, vi } from 'vitest';
import { codeOnce } from './codeOnce.ts';
import { Failure } from './failure.ts';

test('a lost answer explains one refused code, and not every wrong one after it', async () => {
  const takeCode = codeOnce();
  const whenUsed = vi.fn((_isUnanswered: boolean) => Promise.reject(new Failure('refused', 'Not in.', 400)));
  await expect(takeCode(() => Promise.reject(new TypeError('Failed to fetch')), whenUsed)).rejects.toThrow();
  const refuse = () => Promise.reject(new Failure('refused', 'That invite code does not work.', 400));
  for (const _ of [1, 2]) await expect(takeCode(refuse, whenUsed)).rejects.toThrow('That invite code');
  expect(whenUsed.mock.calls).toEqual([[true], [false]]);
});
