// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { ignoreStrayPresses, pressOnce } from './presses.ts';

test('a press is taken back only by one that comes half a second after the answer', async () => {
  vi.useFakeTimers();
  // Holds the `resolve` of each change that was started. Its length therefore counts the presses
  // that got through, and calling an entry plays the answer.
  const answers: (() => void)[] = [];
  const press = () => void pressOnce('vote', () => new Promise<void>(resolve => answers.push(resolve)));
  press();
  // Ignored because 'vote' is still resting: the first change has no answer yet.
  press();
  expect(answers).toHaveLength(1);
  answers[0]?.();
  // The rest of 500 ms starts with the answer, not with the press. The async variant lets
  // `pressOnce` reach its `finally` and set that timer first. At 499 ms a press is still ignored,
  // at 500 ms it counts.
  await vi.advanceTimersByTimeAsync(499);
  press();
  expect(answers).toHaveLength(1);
  await vi.advanceTimersByTimeAsync(1);
  press();
  expect(answers).toHaveLength(2);
  vi.useRealTimers();
});

test('the second press of a double click does nothing on the row that has moved under the mouse', () => {
  const stop = ignoreStrayPresses();
  const accepted: string[] = [];
  const rows = ['sam', 'noor'].map(name => {
    const row = document.body.appendChild(document.createElement('li'));
    const accept = row.appendChild(document.createElement('button'));
    accept.onclick = () => accepted.push(name);
    return accept;
  });
  const press = (row: HTMLElement | undefined, clientX: number) => {
    row?.dispatchEvent(new PointerEvent('pointerdown', { bubbles: true, clientX }));
    row?.dispatchEvent(new MouseEvent('click', { bubbles: true, detail: 1 }));
  };
  press(rows[0], 10);
  press(rows[0], 10);
  press(rows[1], 11);
  expect(accepted).toEqual(['sam', 'sam']);
  press(rows[0], 90);
  expect(accepted).toEqual(['sam', 'sam', 'sam']);
  stop();
});
