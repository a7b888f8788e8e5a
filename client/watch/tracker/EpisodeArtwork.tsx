import { useState } from 'react';
import { mediaUrl } from '#core/platform/origins.ts';
import styles from './episodes.module.css';

/** An episode's still. Every episode has one of its own: a picture that failed says nothing about the next. */
export function EpisodeArtwork({ src }: { readonly src: string | null }) {
  const [hasFailed, setHasFailed] = useState(false);
  return (
    <span className={styles.still}>
      {src && !hasFailed ? (
        <img src={mediaUrl(src)} alt="" loading="lazy" decoding="async" onError={() => setHasFailed(true)} />
      ) : src ? (
        'Image unavailable'
      ) : (
        'No episode image yet'
      )}
    </span>
  );
}
