import { useEffect, useState } from 'react';

const FIRST_PAUSE_MS = 5_000;

/** Retries loading a picture with increasing delays, until it works. Returns a function that stops it. */
function retryUntilLoaded(src: string, onLoadable: () => void): () => void {
  let delay = FIRST_PAUSE_MS;
  let timer: ReturnType<typeof setTimeout>;
  const picture = new Image();
  picture.referrerPolicy = 'no-referrer';
  const retryLater = () => {
    timer = setTimeout(() => {
      picture.src = src;
    }, delay);
    delay *= 2;
  };
  picture.onload = onLoadable;
  picture.onerror = retryLater;
  retryLater();
  return () => {
    clearTimeout(timer);
    picture.onload = null;
    picture.onerror = null;
  };
}

/**
 * Returns the URL of a picture that could not be loaded, and a setter for `onError`. The URL is cleared when loading works
 * again, so that a bad connection doesn't hide a picture for the whole evening.
 */
export function useBrokenPicture() {
  const [brokenSrc, setBrokenSrc] = useState<string>();
  useEffect(
    () => (brokenSrc ? retryUntilLoaded(brokenSrc, () => setBrokenSrc(undefined)) : undefined),
    [brokenSrc],
  );
  return [brokenSrc, setBrokenSrc] as const;
}
