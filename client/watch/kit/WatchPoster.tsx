import { mediaUrl } from '#core/platform/origins.ts';
import { classes } from '#ui/classes.ts';
import { firstCharacters } from '#ui/people/initials.ts';
import { useBrokenPicture } from '#ui/useBrokenPicture.ts';
import styles from './kit.module.css';

type WatchPosterProps = {
  /** Null shows the title's first character. */
  poster: string | null;
  title: string;
  className?: string;
};

export function WatchPoster({ poster, title, className }: WatchPosterProps) {
  const [broken, setBroken] = useBrokenPicture();
  const src = poster && mediaUrl(poster);
  return (
    <span className={classes(styles.poster, className)} aria-hidden="true">
      {src && src !== broken ? (
        <img
          src={src}
          alt=""
          loading="lazy"
          decoding="async"
          draggable={false}
          referrerPolicy="no-referrer"
          onError={() => setBroken(src)}
        />
      ) : (
        firstCharacters(title)
      )}
    </span>
  );
}
