/*
 * Embeds the trailer of a title as a player that loads lazily, with a link to YouTube below it for
 * when the video can't be played here.
 */
import { ArrowUpRight } from 'lucide-react';
import styles from './dialog.module.css';

type TrailerProps = {
  /** ID of a YouTube video, from the catalogue. */
  id: string | null;
  title: string;
};

/**
 * Renders nothing for a missing or malformed ID. For example, "abc" is too short, and "abc/defg"
 * contains a slash, which could change the path of the URL.
 */
export function Trailer({ id, title }: TrailerProps) {
  // Validated because the ID becomes part of a URL.
  if (!id || !/^[\w-]{6,20}$/.test(id)) return null;
  return (
    <>
      <iframe
        className={styles.trailer}
        src={`https://www.youtube-nocookie.com/embed/${id}?rel=0`}
        title={`${title} trailer`}
        loading="lazy"
        allow="autoplay; encrypted-media; picture-in-picture; fullscreen"
        referrerPolicy="strict-origin-when-cross-origin"
      />
      <a
        className={styles.under}
        href={`https://www.youtube.com/watch?v=${id}`}
        target="_blank"
        rel="noopener noreferrer"
      >
        Not playing? Open on YouTube
        <ArrowUpRight className="icon-tiny" />
      </a>
    </>
  );
}
