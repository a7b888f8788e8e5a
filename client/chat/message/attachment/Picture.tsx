import { ImageOff } from 'lucide-react';
import { useEffect, useState } from 'react';
import { subscribeMissed } from '#core/hub/missed.ts';
import { useBrokenPicture } from '#ui/useBrokenPicture.ts';
import { GifStill } from '../../gifs/GifStill.tsx';
import styles from './attachment.module.css';
import { getKnownSize, getSizeInMessage, saveSize } from './pictureSizes.ts';

type PictureProps = {
  readonly url: string;
  readonly alt: string;
  /** Media type, such as `image/png`. */
  readonly type: string;
  /** Called if the server has the picture, but the browser doesn't support its format. */
  onUnknownFormat?(): void;
};

/**
 * Resolves to true if the server has the file. If it does, but the file couldn't be shown, the browser
 * may not support its format.
 */
export const existsOnServer = (url: string): Promise<boolean> =>
  fetch(url, { method: 'HEAD' }).then(
    ({ ok }) => ok,
    () => false,
  );

/** A picture that reserves its space before it has loaded. */
export function Picture({ url, alt, type, onUnknownFormat }: PictureProps) {
  const [size, setSize] = useState(() => getKnownSize(url));
  const [brokenUrl, setBrokenUrl] = useBrokenPicture();
  const isMissing = brokenUrl === url;
  // Loads the picture again on reconnect.
  useEffect(
    () => (isMissing ? subscribeMissed(() => setBrokenUrl(undefined)) : undefined),
    [isMissing, setBrokenUrl],
  );
  const { width, height } = getSizeInMessage(size);
  if (isMissing) {
    return (
      <span className={styles.missing}>
        <ImageOff className="icon-small" aria-hidden="true" /> {alt || 'Picture'}
      </span>
    );
  }
  return (
    <GifStill
      src={url}
      alt={alt}
      type={type}
      loading="lazy"
      decoding="async"
      referrerPolicy="no-referrer"
      style={{ width, aspectRatio: `${width} / ${height}` }}
      onError={async () => {
        setBrokenUrl(url);
        if (onUnknownFormat && (await existsOnServer(url))) onUnknownFormat();
      }}
      onLoad={event => {
        saveSize(url, event.currentTarget);
        setSize(getKnownSize(url));
      }}
    />
  );
}
