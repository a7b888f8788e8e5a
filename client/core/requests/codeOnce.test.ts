/*
 * Runs sequences of failing tries through one `codeOnce` function, and records what `whenUsed` is
 * told after each refusal. Only a lost response to the same code may explain a refusal, and only
 * once.
 */
import { expect, test, vi } from 'vitest';
import { codeOnce } from './codeOnce.ts';
import { Failure, type FailureKind } from './failure.ts';

type Try = readonly [code: string, failureKind: FailureKind];

test.each<[tries: readonly Try[], explained: readonly boolean[]]>([
  // A lost response explains one refusal, but not every wrong code after it.
  [
    [
      ['A', 'unknown'],
      ['A', 'refused'],
      ['A', 'refused'],
    ],
    [true, false],
  ],
  [
    [
      ['A', 'unknown'],
      ['A', 'unsent'],
      ['A', 'refused'],
    ],
    [true],
  ],
  [
    [
      ['A', 'unsent'],
      ['A', 'refused'],
    ],
    [false],
  ],
  [
    [
      ['A', 'unknown'],
      ['B', 'refused'],
    ],
    [false],
  ],
])('after %j, `whenUsed` is called with %j', async (tries, explained) => {
  // Shared by all tries of a row, because it remembers the last code whose response was lost.
  const takeCode = codeOnce();
  // It is refused as well, so the caller must get the first refusal, and not 'Not in.'.
  const whenUsed = vi.fn((_isUnanswered: boolean) => Promise.reject(new Failure('refused', 'Not in.')));
  for (const [code, failureKind] of tries) {
    const failing = takeCode(
      code,
      () => Promise.reject(new Failure(failureKind, 'That code does not work.')),
      whenUsed,
    );
    await expect(failing).rejects.toThrow('That code');
  }
  // Only refused tries call `whenUsed`, so a row with three tries may expect a single value.
  expect(whenUsed.mock.calls.flat()).toEqual(explained);
});
