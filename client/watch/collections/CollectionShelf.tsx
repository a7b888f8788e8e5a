/*
 * Renders one collection as a card that opens it. It draws on two sources: the summary supplies
 * the name, privacy and title count, and the entries supply the posters, genres and progress. The
 * summary can be there first, so each part that needs entries is left out or replaced while there
 * are none.
 */
import { ArrowRight, ArrowUpRight, Link, Lock } from 'lucide-react';
import type { WatchCollectionSummary, WatchEntry } from '#contract/library/watch.ts';
import { formatCount } from '#core/text/format.ts';
import { Glass } from '#ui/glass/Glass.tsx';
import { Progress } from '#ui/marks/Progress.tsx';
import { getFirstCharacters } from '#ui/people/initials.ts';
import { CardButton } from '#ui/rows/Card.tsx';
import { GenreTags } from '../kit/WatchEntrySummary.tsx';
import { WatchPoster } from '../kit/WatchPoster.tsx';
import styles from './overview.module.css';
import { countWithStatus } from './shelves.ts';

type CollectionShelfProps = {
  list: WatchCollectionSummary;
  /** Empty until the library has loaded. */
  entries: readonly WatchEntry[];
  onOpen(): void;
};

/**
 * The cover shows the first four entries, in the order in which they are passed.
 */
const MAX_POSTERS = 4;
const MAX_GENRES = 3;

export function CollectionShelf({ list, entries, onOpen }: CollectionShelfProps) {
  // This count comes from the summary, so it can be above 0 while entries is still empty. The
  // cover text relies on that to tell a collection with titles from one without.
  const { name, description, shared, count } = list;
  // Measured against entries.length, not count, so that both numbers come from the same list. The
  // progress is only shown if there are entries, which also rules out a division by zero.
  const finished = countWithStatus(entries, 'finished');
  // Entries may lack genres. The set keeps the first occurrence of each, and the cut comes after
  // that, so repeats use up no place: Drama and Crime, then Drama, Comedy and War, give Drama,
  // Crime and Comedy.
  const genres = [...new Set(entries.flatMap(({ genres }) => genres ?? []))].slice(0, MAX_GENRES);
  const privacy = shared ? 'Shared link enabled' : 'Private';
  return (
    <CardButton className={styles.shelf} onClick={onOpen}>
      <span className={styles.cover}>
        {entries.slice(0, MAX_POSTERS).map(({ id, poster, title }) => (
          <WatchPoster key={id} poster={poster} title={title} />
        ))}
        {entries.length === 0 && (
          <span className={styles.monogram}>
            <b>{getFirstCharacters(name)}</b>
            {count > 0 ? 'Your next great story' : 'Room for new stories'}
          </span>
        )}
        <Glass small className={styles.badge}>
          {shared ? <Link className="icon-tiny" /> : <Lock className="icon-tiny" />}
          {privacy}
        </Glass>
      </span>
      <span className={styles.facts}>
        <b>
          <span className="truncate">{name}</span>
          <ArrowUpRight className="icon-small" />
        </b>
        <small>{`${formatCount(count, 'title')} · ${privacy}`}</small>
        <span className={styles.text}>
          {description || 'A handpicked home for the stories you want to keep.'}
        </span>
        {genres.length > 0 && <GenreTags genres={genres} />}
        {entries.length > 0 && (
          <span className={styles.done}>
            {`${finished} of ${entries.length} watched`}
            <Progress label={`${name} completion`} done={finished / entries.length} />
          </span>
        )}
        <span className={styles.go}>
          Explore collection
          <ArrowRight className="icon-tiny" />
        </span>
      </span>
    </CardButton>
  );
}
