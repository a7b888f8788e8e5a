/*
 * Shows the user's watch history with totals, a strip of posters, filters and a grid, and lets
 * them remove titles or load missing genres. The titles are derived from the collections in
 * `library`. Changes go to the server first and then reload that library, so no list is edited
 * here. The totals and posters cover the whole history, while the filters affect the grid and the
 * message for an empty result. `entryToRemove` opens the confirmation and also decides where the
 * result of an action is shown.
 */
import { useMemo, useState } from 'react';
import type { WatchEntry } from '#contract/library/watch.ts';
import { useAction } from '#core/actions/useAction.ts';
import { useWatchTarget } from '#core/navigation/watchTarget.ts';
import { Button } from '#ui/controls/Button.tsx';
import { ConfirmDialog } from '#ui/layers/ConfirmDialog.tsx';
import { Failures } from '#ui/notices/Failures.tsx';
import { OutcomeLine } from '#ui/notices/OutcomeLine.tsx';
import { NoTitles } from '../kit/NoTitles.tsx';
import { WatchHero } from '../kit/WatchHero.tsx';
import { WatchPoster } from '../kit/WatchPoster.tsx';
import { EntryCard } from '../library/EntryCard.tsx';
import { filterWatchLibrary } from '../library/filterWatchLibrary.ts';
import { MissingGenres } from '../library/MissingGenres.tsx';
import { getWatchedTitles, type WatchLibrary } from '../library/useWatchLibrary.ts';
import { WatchLibraryFilters } from '../library/WatchLibraryFilters.tsx';
import { WatchLibraryGrid } from '../library/WatchLibraryGrid.tsx';
import { useStableCallback } from '../useStableCallback.ts';
import { WATCH_FAILED, watchApi } from '../watchApi.ts';
import { defaultWatchFilter } from '../watchOptions.ts';
import styles from './seen.module.css';

/**
 * Applied after titles without a poster have been dropped, so that they don't use up places.
 */
const MAX_POSTERS = 5;

export function WatchedTab({ library }: { readonly library: WatchLibrary }) {
  const { collections, loading, error, reload } = library;
  const [filters, setFilters] = useState(defaultWatchFilter);
  // The title whose removal is to be confirmed, or undefined while no dialog is open.
  const [entryToRemove, setEntryToRemove] = useState<WatchEntry>();
  const { isBusyWith, outcome, setOutcome, getErrorFor, run } = useAction();
  // Keeps the same array until the collections change, so that the posters below aren't chosen
  // anew with each keystroke in the filters.
  const entries = useMemo(() => getWatchedTitles(collections), [collections]);
  // Uses the default filters instead of the current ones, so the posters stay put while the user
  // searches or sorts.
  const reel = useMemo(
    () =>
      filterWatchLibrary(entries, defaultWatchFilter())
        .filter(({ poster }) => poster)
        .slice(0, MAX_POSTERS),
    [entries],
  );
  // Also true when the history itself is empty. The message further down checks `entries.length`
  // to tell an empty history from a search without matches.
  const isNothingShown = filterWatchLibrary(entries, filters).length === 0;
  // Reloads only after the action has succeeded, because a rejected promise skips `then`. The
  // reload is part of the run, so the action lasts until it has finished too.
  const change = (action: () => Promise<void>, changed?: string) =>
    run({ errorText: WATCH_FAILED, changed }, () => action().then(reload));
  // Closes the dialog only on success; after a failure it stays open and shows the error. The
  // comparison protects a dialog opened in the meantime: if removing A finishes while B is being
  // confirmed, B stays. The ID is passed as text, exactly as the dialog uses it to ask for its
  // busy state and error.
  const remove = async (entry: WatchEntry) => {
    if (await change(() => watchApi.removeWatched(entry.id), `${entry.id}`))
      setEntryToRemove(now => (now === entry ? undefined : now));
  };

  // Titles with a `tmdbId` of null have no catalogue page to open, so they get no details button.
  const render = useStableCallback((entry: WatchEntry) => {
    const { kind, tmdbId } = entry;
    return (
      <EntryCard entry={entry} wide>
        {tmdbId !== null && (
          <Button
            kind="quiet"
            size="small"
            onClick={() => useWatchTarget.getState().open({ type: 'title', kind, id: tmdbId })}
          >
            Details / share title
          </Button>
        )}
        <Button
          kind="quiet"
          size="small"
          className={styles.remove}
          onClick={() => {
            // Clears the previous result, so that an old message doesn't turn up in this dialog or
            // reappear once it closes.
            setOutcome(null);
            setEntryToRemove(entry);
          }}
        >
          Remove from history
        </Button>
      </EntryCard>
    );
  });
  // Unknown numbers are shown as a dash, not as 0.
  const isKnown = collections.length > 0 || (!loading && !error);
  // Without a kind, counts all titles. While the numbers are unknown it returns the dash, which is
  // not 1, so the labels take their plural form. After a failed refresh, collections that were
  // loaded before still give real numbers.
  const count = (kind?: WatchEntry['kind']) =>
    isKnown ? entries.filter(entry => !kind || entry.kind === kind).length : '—';
  // The line with the outcome is left out while the dialog is open, since the dialog shows the
  // error for its own title.
  return (
    <>
      <WatchHero
        low
        overline="YOUR WATCH HISTORY"
        title="Watched & loved"
        text="Your movie and TV history. No collection needed. Collections are optional lists you curate and share; deleting one will not erase your history. People you share your activity with see the titles, but never your ratings or notes."
        stats={[
          [count(), 'watched'],
          [count('movie'), count('movie') === 1 ? 'movie' : 'movies'],
          [count('tv'), count('tv') === 1 ? 'TV show' : 'TV shows'],
        ]}
        picture={
          <div className={styles.reel}>
            {reel.map(({ id, poster, title }) => (
              <WatchPoster key={id} poster={poster} title={title} />
            ))}
          </div>
        }
      />
      <WatchLibraryFilters entries={entries} value={filters} onChange={setFilters} label="Watched" />
      <MissingGenres
        entries={entries}
        text="Load genres for older saved titles to categorize your history."
        busy={isBusyWith('')}
        onLoad={() => void change(watchApi.refreshHistoryGenres)}
      />
      {!entryToRemove && outcome && <OutcomeLine {...outcome} />}
      <Failures of={[library]} />
      {loading && <p role="status">Loading your watch history...</p>}
      {!loading &&
        !error &&
        isNothingShown &&
        (entries.length > 0 ? (
          <NoTitles emoji="🔎" title="No matching titles" text="Try another search or reset the filters." />
        ) : (
          <NoTitles
            emoji="🎞️"
            title="Your story so far"
            text="Use Already watched on a movie or show, or mark a collection title as watched. Your history will appear here."
          />
        ))}
      <WatchLibraryGrid entries={entries} filters={filters} render={render} />
      {entryToRemove && (
        <ConfirmDialog
          title="Remove from watched history?"
          confirm="Remove from history"
          danger
          busy={isBusyWith(`${entryToRemove.id}`) && 'Removing...'}
          error={getErrorFor(`${entryToRemove.id}`)}
          onConfirm={() => void remove(entryToRemove)}
          onClose={() => setEntryToRemove(undefined)}
        >
          {`Remove “${entryToRemove.title}” from your watched history? It will also be removed from your shared activity. Your collections and their progress will not change.`}
        </ConfirmDialog>
      )}
    </>
  );
}
