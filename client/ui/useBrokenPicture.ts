import { useEffect, useState } from 'react';

const FIRST_PAUSE_MS = 5_000;

/** Asks for a picture again, ever more rarely, until it is there. Gives the function that ends it. */
function whenLoadable(src: string, onLoadable: () => void): () => void {
  let pause = FIRST_PAUSE_MS;
  let timer: ReturnType<typeof setTimeout>;
  const picture = new Image();
  picture.referrerPolicy = 'no-referrer';
  const askLater = () => {
    timer = setTimeout(() => {
      picture.src = src;
    }, pause);
    pause *= 2;
  };
  picture.onload = onLoadable;
  picture.onerror = askLater;
  askLater();
  return () => {
    clearTimeout(timer);
    picture.onload = null;
    picture.onerror = null;
  };
}

/**
 * The address of a picture that could not be loaded, and the function for its `onError`. What a bad line has cost must not
 * stay away for the whole evening: once it can be loaded, it is no longer broken.
 */
export function useBrokenPicture() {
  const [brokenSrc, setBrokenSrc] = useState<string>();
  useEffect(
    () => (brokenSrc ? whenLoadable(brokenSrc, () => setBrokenSrc(undefined)) : undefined),
    [brokenSrc],
  );
  return [brokenSrc, setBrokenSrc] as const;
}
