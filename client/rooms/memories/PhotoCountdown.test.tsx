// @vitest-environment happy-dom
import { useEffect, useState } from 'react';
import { afterEach, expect, test, vi } from 'vitest';
import { getScreenText, render, unmount, waitForText } from '#core/testing/screen.ts';
import PhotoCountdown from './PhotoCountdown.tsx';

afterEach(unmount);

test('takes each photo after its countdown, even if the room keeps re-rendering', async () => {
  const takePhoto = vi.fn(async () => null);
  let askForPhoto: () => void = () => undefined;
  render(() => {
    const [photosAsked, setPhotosAsked] = useState(1);
    askForPhoto = () => setPhotosAsked(asked => asked + 1);
    const [, drawAgain] = useState(0);
    useEffect(() => {
      const timer = setInterval(() => drawAgain(times => times + 1), 300);
      return () => clearInterval(timer);
    }, []);
    return (
      <PhotoCountdown
        photosAsked={photosAsked}
        roomId="maya"
        userId="maya"
        reloadKey={0}
        takePhoto={takePhoto}
        onClose={() => undefined}
      />
    );
  });
  await waitForText('Smile!');
  expect(takePhoto).not.toHaveBeenCalled();
  await waitForText('Photos on your boards');
  await vi.waitFor(() => expect(takePhoto).toHaveBeenCalledTimes(1));

  askForPhoto();
  await waitForText('Smile!');
  expect(getScreenText()).toContain('Photos on your boards');
  await vi.waitFor(() => expect(takePhoto).toHaveBeenCalledTimes(2));
});
