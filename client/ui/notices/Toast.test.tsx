// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, test } from 'vitest';
import { Toast, ToastStack } from './Toast.tsx';

// React expects this flag wherever `act` is used, and warns without it.
Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });

/**
 * All calls of `show` render into this one root, so the places remembered by `ToastStack` carry
 * over from step to step.
 */
const root = createRoot(document.body.appendChild(document.createElement('div')));
async function show(titles: readonly string[]) {
  const toasts = titles.map(title => <Toast key={title} picture="" title={title} />);
  await act(async () => root.render(<ToastStack label="News">{toasts}</ToastStack>));
  return [...document.querySelectorAll('section > div')].map(place => place.textContent);
}

test('toasts keep their positions, but move together before they would leave the window', async () => {
  expect(await show(['1', '2'])).toEqual(['1', '2']);
  expect(await show(['3', '2'])).toEqual(['', '2', '3']);
  expect(await show(['3', '4'])).toEqual(['', '', '3', '4']);
  // Toast 5 would need a fifth place, so the gaps of 1 to 3 are dropped.
  expect(await show(['5', '4'])).toEqual(['4', '5']);
});
