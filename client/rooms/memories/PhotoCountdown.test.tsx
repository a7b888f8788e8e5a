// @vitest-environment happy-dom
import { useEffect, useState } from 'react';
import { afterEach, expect, test, vi } from 'vitest';
import { leave, see, show } from '#core/testing/screen.ts';
import PhotoCountdown from './PhotoCountdown.tsx';

afterEach(leave);

test('the photo is taken after the countdown, however busy the room is', async () => {
  const takePhoto = vi.fn(async () => null);
  show(() => {
    const [, drawAgain] = useState(0);
    useEffect(() => {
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
  await see('Smile!');
  expect(takePhoto).not.toHaveBeenCalled();
  await see('Photos on your boards');
  await vi.waitFor(() => expect(takePhoto).toHaveBeenCalledTimes(1));
});
