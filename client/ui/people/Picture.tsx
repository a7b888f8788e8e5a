import { useBrokenPicture } from '../useBrokenPicture.ts';
import { initials } from './initials.ts';

type PictureProps = {
  name: string;
  src?: string | null;
};

/** Content of an avatar or square icon: the picture, or the initials if there is none or it can't be loaded. */
export function Picture({ name, src }: PictureProps) {
  const [brokenSrc, setBrokenSrc] = useBrokenPicture();
  if (!src || src === brokenSrc) return <span aria-hidden="true">{initials(name)}</span>;
  return (
    <img src={src} alt="" draggable={false} referrerPolicy="no-referrer" onError={() => setBrokenSrc(src)} />
  );
}
