/*
 * Renders a linked title or collection as one large button that opens the target in the watch
 * dialog. The card picks the content by the type of the target, and each content loads its own
 * details. Until data arrives, and also after a failure, a placeholder with the same layout takes
 * its place. The button wraps the content and needs only the target, so it doesn't depend on the
 * load.
 */
import { ArrowRight } from 'lucide-react';
import { useLoaded } from '#core/loading/useLoaded.ts';
import { useWatchTarget, type WatchTarget } from '#core/navigation/watchTarget.ts';
import { formatCount } from '#core/text/format.ts';
import { CardButton } from '#ui/rows/Card.tsx';
import { GenreTags } from '../kit/WatchEntrySummary.tsx';
import { WatchPoster } from '../kit/WatchPoster.tsx';
import { watchErrorText as getErrorText, watchApi } from '../watchApi.ts';
import { formatScore, getLongKindText } from '../watchTexts.ts';
import styles from './card.module.css';

/**
 * Limits the tags to the first three genres, which keeps the card small.
 */
const MAX_GENRES = 3;
const MAX_POSTERS = 3;

/** The card for a title or collection that is linked in a message. Can be opened even while its details are loading. */
export default function WatchLinkCard({ target }: { readonly target: WatchTarget }) {
  // The store is read at the moment of the click, so the card does not render again when some
  // other target is opened.
  return (
    <CardButton className={styles.card} onClick={() => useWatchTarget.getState().open(target)}>
      {target.type === 'title' ? <TitleLink {...target} /> : <CollectionLink {...target} />}
    </CardButton>
  );
}

function TitleLink({ kind, id }: Extract<WatchTarget, { type: 'title' }>) {
  // The key holds the kind as well as the id, so a movie and a series with the same id are not
  // mixed up.
  const { data, error } = useLoaded(`${kind} ${id}`, { load: () => watchApi.title(kind, id), getErrorText });
  // Data is missing both while loading and after a failure. The placeholder tells them apart by
  // the error text.
  if (!data) return <Unknown name="Watch recommendation" error={error} />;
  // The small line joins only the parts that exist: a score of 0 yields false, and the filter
  // drops it together with a missing year, so no stray separator is left.
  const { title, year, score, poster, overview, genres } = data;
  return (
    <>
      <WatchPoster poster={poster} title={title} className={styles.poster} />
      <span className={styles.text}>
        <small>
          {[getLongKindText(kind), year, score > 0 && `★ ${formatScore(score)}`].filter(Boolean).join(' · ')}
        </small>
        <b>{title}</b>
        {overview && <span className={styles.overview}>{overview}</span>}
        {genres.length > 0 && <GenreTags genres={genres.slice(0, MAX_GENRES)} />}
        <Go>View details</Go>
      </span>
    </>
  );
}

/**
 * The token is all that is needed to load the collection, and it also serves as the key of the
 * load.
 */
function CollectionLink({ token }: Extract<WatchTarget, { type: 'list' }>) {
  const { data, error } = useLoaded(token, { load: () => watchApi.shared(token), getErrorText });
  if (!data) return <Unknown name="Shared collection" error={error} />;
  // The entries are used in full for the count but cut for the posters: a collection of 12 shows 3
  // posters and says 12 titles. An empty one gets a single blank poster, so the stack keeps its
  // place.
  const { name, ownerName, entries } = data;
  return (
    <>
      <span className={styles.stack}>
        {entries.slice(0, MAX_POSTERS).map(({ id, poster }) => (
          <WatchPoster key={id} poster={poster} title="" />
        ))}
        {entries.length === 0 && <WatchPoster poster={null} title="" />}
      </span>
      <span className={styles.text}>
        <small>Shared collection</small>
        <b>{name}</b>
        <span className={styles.overview}>
          <bdi>{ownerName}</bdi>
          {`'s picks · ${formatCount(entries.length, 'title')}`}
        </span>
        <Go>Browse collection</Go>
      </span>
    </>
  );
}

/** Shown while loading, or if loading failed. */
const Unknown = ({ name, error }: { readonly name: string; readonly error: string }) => (
  <>
    <WatchPoster poster={null} title="" className={styles.poster} />
    <span className={styles.text}>
      <small>Quorvel Watch</small>
      <b>{name}</b>
      <span className={styles.overview}>{error || 'Loading…'}</span>
    </span>
  </>
);

const Go = ({ children }: { readonly children: string }) => (
  <span className={styles.go}>
    {children}
    <ArrowRight className="icon-tiny" />
  </span>
);
