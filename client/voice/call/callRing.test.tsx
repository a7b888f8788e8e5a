// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { afterEach, expect, test, vi } from 'vitest';
import { useCall } from '../stores/call.ts';
import CallRing from './CallRing.tsx';

afterEach(() => {
  vi.useRealTimers();
});

test('a call that comes up under a finger is not answered by it', async () => {
  vi.useFakeTimers();
  Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });
  const declineIncoming = vi.fn(async () => undefined);
  useCall.setState({ status: 'incoming', other: { displayName: 'Sam' } as never, declineIncoming });
  const root = createRoot(document.body.appendChild(document.createElement('div')));
  await act(() => root.render(<CallRing />));
  const answers = [...document.querySelectorAll('button')];
  expect(answers.map(({ textContent, disabled }) => [textContent.trim(), disabled])).toEqual([
    ['Accept', true],
    ['Video', true],
    ['Decline', true],
  ]);
  await act(() => vi.advanceTimersByTime(500));
  expect(answers.some(({ disabled }) => disabled)).toBe(false);
  await act(() => answers[2]?.click());
  expect(declineIncoming).toHaveBeenCalledOnce();
  await act(() => root.unmount());
});
