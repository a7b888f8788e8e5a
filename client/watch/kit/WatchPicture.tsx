import type { ReactNode } from 'react';
import { mediaUrl } from '#core/platform/origins.ts';
import { useBrokenPicture } from '#ui/useBrokenPicture.ts';

type WatchPictureProps = {
  path: string | null;
  /** Stands there without a picture that can be loaded. */
  children: ReactNode;
};

/** A poster or a still of the catalogue, inside what gives it its size. */
export function WatchPicture({ path, children }: WatchPictureProps) {
  const [broken, setBroken] = useBrokenPicture();
  const src = path && mediaUrl(path);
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
