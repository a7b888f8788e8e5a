import type { ReactNode } from 'react';
import { getMediaUrl } from '#core/platform/origins.ts';
import { useBrokenPicture } from '#ui/useBrokenPicture.ts';

type WatchPictureProps = {
  path: string | null;
  /** Shown if there is no picture, or if it can't be loaded. */
  children: ReactNode;
};

/** A poster or still from the catalogue. The element around it sets the size. */
export function WatchPicture({ path, children }: WatchPictureProps) {
  const [broken, setBroken] = useBrokenPicture();
  const src = path && getMediaUrl(path);
  if (!src || src === broken) return children;
  return (
    <img
      src={src}
      alt=""
      loading="lazy"
      decoding="async"
      draggable={false}
      referrerPolicy="no-referrer"
      onError={() => setBroken(src)}
    />
  );
}
