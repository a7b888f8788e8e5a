import { mediaUrl } from '#core/platform/origins.ts';
import { useBrokenPicture } from '#ui/useBrokenPicture.ts';
import styles from './episodes.module.css';

/** An episode's still. Every episode has one of its own: a picture that failed says nothing about the next. */
export function EpisodeArtwork({ src }: { readonly src: string | null }) {
  const [broken, setBroken] = useBrokenPicture();
  const url = src && mediaUrl(src);
  return (
    <span className={styles.still}>
      {url && url !== broken ? (
        <img
          src={url}
          alt=""
          loading="lazy"
          decoding="async"
          referrerPolicy="no-referrer"
          onError={() => setBroken(url)}
        />
      ) : url ? (
        'Image unavailable'
      ) : (
        'No episode image yet'
      )}
    </span>
  );
}
