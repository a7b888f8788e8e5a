// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, test, vi } from 'vitest';
import { hasJustShifted } from '#ui/layoutShifts.ts';
import AtYourDoor from './AtYourDoor.tsx';

Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });

test('a press meant for a visitor who has just left does not let in the next one', async () => {
  // Only `performance` is faked, because the layout check compares `performance.now()` times.
  // Promises and React's own scheduling keep running normally.
  vi.useFakeTimers({ toFake: ['performance'] });
  document.body.innerHTML = '<div></div>';
  const root = createRoot(document.body.firstElementChild as Element);
  const show = (visitorName: string) => {
    const request = {
      id: visitorName,
      ownerId: 'sam',
      visitorName,
      status: 'pending',
      expiresAt: '',
    } as const;
    const done = async () => undefined;
    return act(() =>
      root.render(<AtYourDoor waiting={[request]} error="" busy={false} onAnswer={done} onRetry={done} />),
    );
  };
  const isUnseen = () => {
    const target = document.querySelector('li button:last-child');
    return hasJustShifted({ target, clientX: 0, clientY: 0, timeStamp: performance.now() });
  };
  await show('Maya');
  // Time stands still unless the test moves it, so Maya's button is exactly 300 ms old at the
  // first check.
  vi.advanceTimersByTime(300);
  expect(isUnseen()).toBe(false);
  // No time passes between this render and the check below. Theo's button now sits where Maya's
  // was, so a press must still count as unseen.
  await show('Theo');
  expect(isUnseen()).toBe(true);
  await act(() => root.unmount());
  vi.useRealTimers();
});
