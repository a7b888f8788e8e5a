import { WatchPicture } from '../kit/WatchPicture.tsx';
import styles from './episodes.module.css';

/** An episode's still. Every episode has one of its own: a picture that failed says nothing about the next. */
export const EpisodeArtwork = ({ src }: { readonly src: string | null }) => (
  <span className={styles.still}>
    <WatchPicture path={src}>{src ? 'Image unavailable' : 'No episode image yet'}</WatchPicture>
  </span>
);
