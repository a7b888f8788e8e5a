import { useState } from 'react';
import { mediaUrl } from '#core/platform/origins.ts';
import { classes } from '#ui/classes.ts';
import { firstCharacters } from '#ui/people/initials.ts';
import styles from './kit.module.css';

type WatchPosterProps = {
  /** Null shows the title's first character. */
  poster: string | null;
  title: string;
  className?: string;
};

export function WatchPoster({ poster, title, className }: WatchPosterProps) {
  const [broken, setBroken] = useState<string>();
  return (
    <span className={classes(styles.poster, className)} aria-hidden="true">
      {poster && poster !== broken ? (
        <img
          src={mediaUrl(poster)}
          alt=""
          loading="lazy"
          decoding="async"
          draggable={false}
          onError={() => setBroken(poster)}
        />
      ) : (
        firstCharacters(title)
      )}
    </span>
  );
}
