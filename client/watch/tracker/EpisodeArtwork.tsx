import { WatchPicture } from '../kit/WatchPicture.tsx';
import styles from './episodes.module.css';

/** An episode's picture. Use a `key`, because a picture that failed to load says nothing about the next one. */
export const EpisodeArtwork = ({ src }: { readonly src: string | null }) => (
  <span className={styles.still}>
    <WatchPicture path={src}>{src ? 'Image unavailable' : 'No episode image yet'}</WatchPicture>
  </span>
);
