/*
 * Turns one library entry into short lines: title, kind with year and status, progress for shows,
 * genres and personal rating. Lines without a value are left out, but missing genres are replaced
 * by a placeholder tag.
 */
import type { WatchEntry } from '#contract/library/watch.ts';
import { formatCount } from '#core/text/format.ts';
import { Tag } from '#ui/marks/Tag.tsx';
import { UNCATEGORIZED } from '../library/filterWatchLibrary.ts';
import { getEpisodeText, getKindText, getStatusText } from '../watchTexts.ts';
import styles from './summary.module.css';

export function WatchEntrySummary({ entry }: { readonly entry: WatchEntry }) {
  const { kind, title, year, status, watchedEpisodes, genres, rating } = entry;
  // False for movies, which skips the episode line. For shows, the label depends on whether a list
  // of watched episodes exists, and an empty list counts as one.
  const last = kind === 'tv' && getEpisodeText(entry);
  return (
    <div className={styles.summary}>
      <b className="truncate" title={title}>
        {title}
      </b>
      <small className={styles.how}>
        <i className={styles[status]} />
        <span className="truncate">
          {[getKindText(kind), year, getStatusText(status)].filter(Boolean).join(' · ')}
        </span>
      </small>
      {last && <small>{`${watchedEpisodes ? 'Highest tracked' : 'Last watched'}: ${last}`}</small>}
      {kind === 'tv' && watchedEpisodes && (
        <small>{`${formatCount(watchedEpisodes.length, 'episode')} tracked`}</small>
      )}
      <GenreTags genres={genres?.length ? genres : [UNCATEGORIZED]} />
      {rating !== null && <small className={styles.rating}>{`Personal rating: ${rating}/10`}</small>}
    </div>
  );
}

/**
 * The set drops repeated names, which would otherwise produce duplicate React keys. It compares
 * exactly, so 'drama' and 'Drama' stay two tags.
 */
export const GenreTags = ({ genres }: { readonly genres: readonly string[] }) => (
  <span className={styles.genres}>
    {[...new Set(genres)].map(genre => (
      <Tag key={genre}>{genre}</Tag>
    ))}
  </span>
);
