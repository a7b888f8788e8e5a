/*
 * Frames a catalogue picture, with text made from the title as the fallback. All of it is hidden
 * from screen readers, so the title must also appear as text nearby.
 */
import { joinClasses } from '#ui/joinClasses.ts';
import { getFirstCharacters } from '#ui/people/initials.ts';
import styles from './kit.module.css';
import { WatchPicture } from './WatchPicture.tsx';

type WatchPosterProps = {
  /** If null, the title's first character is shown. */
  poster: string | null;
  title: string;
  className?: string;
};

export const WatchPoster = ({ poster, title, className }: WatchPosterProps) => (
  <span className={joinClasses(styles.poster, className)} aria-hidden="true">
    <WatchPicture path={poster}>{getFirstCharacters(title)}</WatchPicture>
  </span>
);
