/*
 * Shows one episode as a button that toggles its watched state, next to details that can be
 * expanded. The card keeps no state: `isWatched` comes from the parent, and a press only reports
 * what is wanted. Because it is memoized, a parent with many cards should pass the same `episode`
 * and `onToggle` between renders; otherwise each card renders again with every press.
 */
import { Check, ChevronDown, Plus } from 'lucide-react';
import { memo } from 'react';
import type { TvEpisode } from '#contract/library/watch.ts';
import { formatDateString, shortDate } from '#core/text/format.ts';
import { WatchPicture } from '../kit/WatchPicture.tsx';
import styles from './episodes.module.css';
import { getAiring } from './episodes.ts';

type EpisodeCardProps = {
  season: number;
  episode: TvEpisode;
  isWatched: boolean;
  /**
   * Receives the wanted state, which is the opposite of the one shown.
   */
  onToggle(episode: number, isWatched: boolean): void;
};

export const EpisodeCard = memo(({ season, episode, isWatched, onToggle }: EpisodeCardProps) => {
  // `runtime` is left out of the details line when it is null or 0, together with its separator.
  const { number, name, airDate, runtime, still, overview } = episode;
  const aired = airDate ? formatDateString(airDate, shortDate) : 'Air date unknown';
  const title = `S${season} E${number}: ${name}`;
  // A watched episode never counts as upcoming, whatever its air date, so its mark can still be
  // taken back.
  const isUpcoming = !isWatched && getAiring(episode) === 'upcoming';
  return (
    <div className={styles.episode}>
      <button
        type="button"
        className={styles.toggle}
        aria-pressed={isWatched}
        aria-label={title}
        // Not `disabled`, because a disabled button would lose the focus with every press.
        aria-disabled={isUpcoming}
        data-upcoming={isUpcoming || undefined}
        onClick={() => !isUpcoming && onToggle(number, !isWatched)}
      >
        {isWatched ? <Check /> : <Plus />}
        {isWatched ? 'Watched' : isUpcoming ? 'Upcoming' : 'Mark watched'}
      </button>
      <details>
        <summary aria-label={`Details for ${title}`}>
          {/* With a new key, the next picture loads even if this one failed. */}
          <span key={still} className={styles.still}>
            <WatchPicture path={still}>{still ? 'Image unavailable' : 'No episode image yet'}</WatchPicture>
          </span>
          <b className="truncate" title={name}>{`E${number} · ${name}`}</b>
          <small>
            {[aired, runtime && `${runtime} min`].filter(Boolean).join(' · ')}
            <span>
              Episode details
              <ChevronDown className="icon-tiny" />
            </span>
          </small>
        </summary>
        <p>
          <b>Synopsis</b>
          {overview || 'No description available for this episode yet.'}
        </p>
      </details>
    </div>
  );
});
