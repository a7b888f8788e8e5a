import { useBrokenPicture } from '../useBrokenPicture.ts';
import { initials } from './initials.ts';

type PictureProps = {
  name: string;
  src?: string | null;
};

/** What fills an avatar or a place: the picture, or the name's first letters without one that can be loaded. */
export function Picture({ name, src }: PictureProps) {
  const [brokenSrc, setBrokenSrc] = useBrokenPicture();
  if (!src || src === brokenSrc) return <span aria-hidden="true">{initials(name)}</span>;
  return (
    <img src={src} alt="" draggable={false} referrerPolicy="no-referrer" onError={() => setBrokenSrc(src)} />
  );
}
