import { useEffect, useState } from 'react';
import { initials } from './initials.ts';

type PictureProps = {
  name: string;
  src?: string | null;
};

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

/** What fills an avatar or a place: the picture, or the name's first letters without one that can be loaded. */
export function Picture({ name, src }: PictureProps) {
  const [brokenSrc, setBrokenSrc] = useState<string>();
  // A face that a bad line has cost must not stay away for the whole evening.
  useEffect(
    () => (brokenSrc ? whenLoadable(brokenSrc, () => setBrokenSrc(undefined)) : undefined),
    [brokenSrc],
  );
  if (!src || src === brokenSrc) return <span aria-hidden="true">{initials(name)}</span>;
  return (
    <img src={src} alt="" draggable={false} referrerPolicy="no-referrer" onError={() => setBrokenSrc(src)} />
  );
}
