// @vitest-environment happy-dom
import { act } from 'react';
import { expect, test, vi } from 'vitest';
import { renderHook } from '#core/testing/renderHook.ts';
import { openMicTest } from '#voice/microphone/micTest.ts';
import { useMicTest } from './useMicTest.ts';

// Replaces the module's functions with mocks, so no real microphone is opened.
vi.mock('#voice/microphone/micTest.ts');

test('after the microphone was refused, choosing another device does not restart the test', async () => {
  const open = vi.mocked(openMicTest).mockRejectedValue(new DOMException('Refused', 'NotAllowedError'));
  const view = renderHook(() => useMicTest(() => undefined));
  await act(() => view.current().start());
  // The refusal made `start` call `stop`, which cleared the request. `restart` therefore doesn't
  // open the microphone again, and the count stays at one.
  await act(async () => void view.current().restart());
  expect(open).toHaveBeenCalledOnce();
  view.unmount();
});
