/*
 * Shows one catalogue title and lets the user save it, track its episodes, mark it as watched or
 * share it. The title is loaded by kind and ID, while the watch status is derived from the user's
 * library, so the two can fail and be retried separately. `SaveCard` gets the `useSaving` state of
 * the dialog: a save that asks for tracking produces `tracker`, which the dialog then returns in
 * place of its own content. Marking the title as watched reloads the library, and the status text,
 * icon and button follow from it.
 */
import { ArrowUpRight, Bookmark, Check, ListChecks, Plus, Share2 } from 'lucide-react';
import { useState } from 'react';
import type { WatchKind, WatchTitle } from '#contract/library/watch.ts';
import { useLoaded } from '#core/loading/useLoaded.ts';
import { watchTitleLink } from '#core/navigation/watchLinks.ts';
import { Button } from '#ui/controls/Button.tsx';
import { Failures } from '#ui/notices/Failures.tsx';
import { OutcomeLine } from '#ui/notices/OutcomeLine.tsx';
import { Card } from '#ui/rows/Card.tsx';
import { WatchCatalogCredits } from '../kit/WatchCatalogCredits.tsx';
import { GenreTags } from '../kit/WatchEntrySummary.tsx';
import { WatchModal } from '../kit/WatchModal.tsx';
import { WatchPoster } from '../kit/WatchPoster.tsx';
import { WatchShareDialog } from '../kit/WatchShareDialog.tsx';
import { useWatchLibrary, type WatchLibrary } from '../library/useWatchLibrary.ts';
import { watchErrorText as getErrorText, watchApi } from '../watchApi.ts';
import { formatScore, getLongKindText } from '../watchTexts.ts';
import styles from './dialog.module.css';
import { SaveTargetFields } from './SaveTargetFields.tsx';
import { Trailer } from './Trailer.tsx';
import { useSaving } from './useSaving.tsx';
import { WhereToWatch } from './WhereToWatch.tsx';

type TitleDialogProps = {
  kind: WatchKind;
  /**
   * The catalogue ID. It identifies a title only together with `kind`, so a movie and a series can
   * have the same number.
   */
  id: number;
  onClose(): void;
};

export default function TitleDialog({ kind, id, onClose }: TitleDialogProps) {
  const library = useWatchLibrary();
  // The key holds both kind and ID, for example "tv 7", so a change of either one loads another
  // title.
  const {
    data: title,
    error,
    reload,
  } = useLoaded(`${kind} ${id}`, { load: () => watchApi.title(kind, id), getErrorText });
  const saving = useSaving(library);
  // The hooks of this component all stand above the early return for the tracker, because React
  // needs the same hooks in the same order in each render. A new hook must go above it too.
  const [isSharing, setIsSharing] = useState(false);
  const { act, tracker } = saving;
  // After the title is saved, the progress tracker replaces this dialog, but not while the user may be writing a
  // comment for the shared link.
  if (tracker && !isSharing) return tracker;

  // The user's collections that contain this title. Both kind and ID are compared, or movie 7
  // would count as series 7. Entries that were added manually have no catalogue ID and so never
  // match.
  const holders = library.collections.filter(({ entries }) =>
    entries.some(entry => entry.kind === kind && entry.tmdbId === id),
  );
  // A title counts as watched if a collection marked `history` contains it. If it is in such a
  // collection and also in "Rainy days", this is true and only "Rainy days" is listed under the
  // user's collections.
  const isWatched = holders.some(({ history }) => history);
  // The name is used only in the success text; the request identifies the title by kind and ID.
  const markWatched = (name: string) =>
    act(async () => {
      await watchApi.watched(kind, id);
      // Awaited so that `isWatched` is derived from the new collections when the success text
      // appears. Without the reload, the button would still offer to mark the title.
      await library.reload();
      return `Marked “${name}” as watched. Find it in the Watched section.`;
    });
  return (
    <WatchModal wide startsAtTop label={title?.title ?? 'Watch'} onClose={onClose}>
      <Failures
        of={[
          { error, reload },
          { ...library, lead: 'Watch status unavailable: ', action: 'Retry watch status' },
        ]}
      />
      {!title && !error && (
        <p className={styles.loading} role="status">
          Loading Watch...
        </p>
      )}
      {title && (
        <div className={styles.title}>
          <div>
            <About
              title={title}
              status={statusText(library, isWatched)}
              isWatched={isWatched}
              collections={holders.filter(({ history }) => !history).map(({ name }) => name)}
            />
            <div className={styles.seen}>
              <Trailer id={title.trailer} title={title.title} />
              <WhereToWatch kind={kind} id={id} />
            </div>
          </div>
          <div className={styles.aside}>
            <SaveCard
              title={title}
              id={id}
              saving={saving}
              isWatched={isWatched}
              isUncertain={library.loading || library.error !== ''}
              onWatched={() => markWatched(title.title)}
            />
            <div className={styles.more}>
              <Button kind="quiet" size="small" onClick={() => setIsSharing(true)}>
                <Share2 className="icon-small" />
                Share title
              </Button>
              <a
                className="button quiet small"
                href={`https://www.themoviedb.org/${kind}/${id}`}
                target="_blank"
                rel="noopener noreferrer"
              >
                View on TMDB
                <ArrowUpRight className="icon-small" />
              </a>
            </div>
            <WatchCatalogCredits />
          </div>
        </div>
      )}
      {title && isSharing && (
        <WatchShareDialog
          content={`${title.title}${title.year ? ` (${title.year})` : ''}\n${watchTitleLink(kind, id)}`}
          onClose={() => setIsSharing(false)}
        />
      )}
    </WatchModal>
  );
}

/**
 * Loading and errors are checked before `isWatched`, which is also false when the library has no
 * data yet. In the other order, a title that the user has watched could be reported as not watched
 * during loading.
 */
function statusText({ loading, error }: WatchLibrary, isWatched: boolean): string {
  if (loading) return 'Checking your watch history...';
  if (error) return 'Watch status could not be checked.';
  return isWatched ? 'You have watched this' : 'Not in your watched history yet.';
}

type SaveCardProps = {
  title: WatchTitle;
  id: number;
  /**
   * The state of the dialog, passed down rather than created here. With a `useSaving` of its own,
   * this card would set a tracker that the dialog never sees.
   */
  saving: ReturnType<typeof useSaving>;
  isWatched: boolean;
  /** True while it isn't known whether the user has watched the title. */
  isUncertain: boolean;
  onWatched(): void;
};

/**
 * The save buttons wait for `target.isReady`, because they need a collection. The button for
 * watched titles doesn't, as it needs none; it waits for a certain watch status instead. Both
 * saves add `tmdbId` to the title, so a title that is already in the collection is found there
 * rather than added again. Track episodes passes true as well, which opens the tracker for a new
 * or an existing entry.
 */
function SaveCard({ title, id, saving, isWatched, isUncertain, onWatched }: SaveCardProps) {
  const { target, busy, outcome, save } = saving;
  // Only series have episodes to track, so movies get neither the second save button nor the hint
  // about it.
  const isSeries = title.kind === 'tv';
  return (
    <Card className={styles.save}>
      <SaveTargetFields
        label="Collection for watchlist / episode tracking (optional)"
        target={target}
        busy={busy}
      />
      <Button
        kind="primary"
        block
        busy={busy && 'Saving...'}
        disabled={!target.isReady}
        onClick={() => void save({ ...title, tmdbId: id })}
      >
        <Plus />
        Want to watch
      </Button>
      {isSeries && (
        <Button
          block
          disabled={busy || !target.isReady}
          onClick={() => void save({ ...title, tmdbId: id }, true)}
        >
          <ListChecks />
          Track episodes
        </Button>
      )}
      <Button
        block
        data-tip="Adds it to your watched history; no collection needed. People you share your activity with see the title, but never your rating or notes."
        disabled={busy || isWatched || isUncertain}
        onClick={onWatched}
      >
        <Check />
        {isWatched ? 'Watched' : 'Already watched'}
      </Button>
      {outcome && <OutcomeLine {...outcome} />}
      {isSeries && (
        <p className="hint">
          Track episodes opens real seasons and episodes in the selected collection. A new collection is
          created only if you choose one above.
        </p>
      )}
    </Card>
  );
}

type AboutProps = {
  title: WatchTitle;
  /**
   * The finished text from `statusText`, which also covers loading and errors.
   */
  status: string;
  /**
   * Only selects the icon beside the status: a check mark, or a bookmark while the title is
   * unwatched or the status is unknown.
   */
  isWatched: boolean;
  /** Names of the user's collections that contain the title. */
  collections: readonly string[];
};

/**
 * Replaces missing details with text, so that the layout stays the same. A series with 2 seasons
 * and an unknown number of episodes reads "2 seasons · ? episodes", while a known 0 is shown as 0.
 */
function About({ title, status, isWatched, collections }: AboutProps) {
  const { kind, year, score, poster, overview, genres, seasons, episodes } = title;
  return (
    <div className={styles.about}>
      <WatchPoster poster={poster} title={title.title} />
      <div>
        <div className={styles.badges}>
          <span className="chip">{getLongKindText(kind)}</span>
          <span className="chip">{year || 'Date TBA'}</span>
          <span className="chip">{`TMDB ${formatScore(score)}/10`}</span>
        </div>
        <p className={styles.status} role="status">
          {isWatched ? <Check className="icon-small" /> : <Bookmark className="icon-small" />}
          <span>
            {status}
            {collections.length > 0 && <span>{`In your collections: ${collections.join(', ')}`}</span>}
          </span>
        </p>
        <p>{overview || 'No synopsis available.'}</p>
        {genres.length > 0 && <GenreTags genres={genres} />}
        {kind === 'tv' && <small>{`${seasons ?? '?'} seasons · ${episodes ?? '?'} episodes`}</small>}
      </div>
    </div>
  );
}
