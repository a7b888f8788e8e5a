// @vitest-environment happy-dom
import { useEffect, useState } from 'react';
import { afterEach, expect, test, vi } from 'vitest';
import { getScreenText, render, unmount, waitForText } from '#core/testing/screen.ts';
import PhotoCountdown from './PhotoCountdown.tsx';

afterEach(unmount);

test('takes one photo after the countdown, even if the room keeps re-rendering', async () => {
  const takePhoto = vi.fn(async () => null);
  render(() => {
    const [, drawAgain] = useState(0);
    useEffect(() => {
      // Re-renders every 300 ms, less than the 900 ms for which a number is shown. A timer
      // restarted by each render would never fire.
      const timer = setInterval(() => drawAgain(times => times + 1), 300);
      return () => clearInterval(timer);
    }, []);
    return (
      <PhotoCountdown
        autoSnap
        roomId="maya"
        userId="maya"
        reloadKey={0}
        takePhoto={takePhoto}
        onClose={() => undefined}
      />
    );
  });
  await waitForText('Smile!');
  // The panel isn't mounted while counting, so nothing can have asked for a photo yet.
  expect(takePhoto).not.toHaveBeenCalled();
  // The panel appears after 3 × 900 + 350 = 3,050 ms.
  await waitForText('Photos on your boards');
  await vi.waitFor(() => expect(takePhoto).toHaveBeenCalledTimes(1));
  expect(getScreenText()).not.toContain('Smile!');
});
