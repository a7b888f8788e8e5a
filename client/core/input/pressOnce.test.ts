/*
 * Answers for the server by hand, to check that `pressOnce` drops a second change while the first
 * is pending and accepts another one afterwards.
 */
import { expect, test } from 'vitest';
import { pressOnce } from './pressOnce.ts';

test('ignores further presses until the server has answered the first', async () => {
  const answers: (() => void)[] = [];
  const press = () => pressOnce('vote', () => new Promise<void>(resolve => answers.push(resolve)));
  const first = press();
  await press();
  expect(answers).toHaveLength(1);
  answers[0]?.();
  await first;
  void press();
  expect(answers).toHaveLength(2);
});
