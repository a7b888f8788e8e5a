// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, test } from 'vitest';
import { hasJustShifted } from '#ui/layoutShifts.ts';
import { AppBanner } from './AppBanner.tsx';

// React expects this flag wherever act is used, and logs warnings without it.
Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });

test('a click meant for what was there before does not close a banner that has just appeared', async () => {
  // The banner is rendered into #root but looked up in #banners, so both elements must exist
  // before the first render.
  document.body.innerHTML = '<div id="banners"></div><div id="root"></div>';
  const root = createRoot(document.querySelector('#root') as Element);
  const close = <button type="button">Close</button>;
  await act(() => root.render(<AppBanner icon={null} end={close} />));
  const target = document.querySelector('#banners button');
  // Builds a click at the given number of milliseconds from now, on the same clock as event time
  // stamps.
  const isUnseen = (after: number) =>
    hasJustShifted({ target, clientX: 0, clientY: 0, timeStamp: performance.now() + after });
  expect([isUnseen(0), isUnseen(300)]).toEqual([true, false]);
  await act(() => root.unmount());
});
