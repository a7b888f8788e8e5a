/*
 * Shows a pinned photo as a small square, or an exclamation mark if it couldn't be loaded. The
 * default crop is used for a pin that has none.
 */
import { useState } from 'react';
import type { PhotoPin } from '#contract/places/denLayout.ts';
import { DEFAULT_PHOTO_CROP } from '#rules/den/pictures.ts';
import { CroppedPicture } from './CroppedPicture.tsx';
import styles from './pinThumbnail.module.css';

export function PinThumbnail({ pin, size }: { pin: PhotoPin; size: number }) {
  // Holds the URL that failed instead of a flag, so a pin that gets another photo is tried again
  // without a reset.
  const [failed, setFailed] = useState('');
  // Draws at the screen's pixel ratio.
  const pixels = Math.round(size * Math.max(1, window.devicePixelRatio));
  return (
    <span className={styles.thumbnail} style={{ width: size }}>
      {failed === pin.imageUrl ? (
        <b role="img" aria-label="Photo could not load">
          !
        </b>
      ) : (
        <CroppedPicture
          label={pin.caption || 'Pinned photo'}
          url={pin.imageUrl}
          crop={pin.imageCrop ?? DEFAULT_PHOTO_CROP}
          width={pixels}
          height={pixels}
          onError={() => setFailed(pin.imageUrl)}
        />
      )}
    </span>
  );
}
