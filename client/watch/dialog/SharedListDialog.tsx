/*
 * Loads a shared collection by its token and shows it read-only, with filters, a grid of entries
 * and the outcome of the last action. Bookmarking and saving both go through `useSaving`, so they
 * share one busy state and one outcome: bookmarking passes its own action to `act`, while a click
 * on a card passes the entry to `save`, which stores it in the collection chosen in
 * `SaveTargetFields`. Bookmarks load separately, so the collection stays readable when they fail.
 * The share dialog and the title dialog open from state kept here.
 */
import { Bookmark, ChevronRight, Share2 } from 'lucide-react';
import { useState } from 'react';
import type { WatchEntry } from '#contract/library/watch.ts';
import { pressOnce } from '#core/input/pressOnce.ts';
import { useLoaded } from '#core/loading/useLoaded.ts';
import { formatCount } from '#core/text/format.ts';
import { Button } from '#ui/controls/Button.tsx';
import { Failure } from '#ui/notices/Failure.tsx';
import { Outcome } from '#ui/notices/Outcome.tsx';
import { Avatar } from '#ui/people/Avatar.tsx';
import { WatchModal } from '../kit/WatchModal.tsx';
import { WatchShareDialog } from '../kit/WatchShareDialog.tsx';
import { EntryCard } from '../library/EntryCard.tsx';
import { useWatchBookmarks, useWatchLibrary } from '../library/useWatchLibrary.ts';
import { WatchLibraryFilters } from '../library/WatchLibraryFilters.tsx';
import { WatchLibraryGrid } from '../library/WatchLibraryGrid.tsx';
import { useStableCallback } from '../useStableCallback.ts';
import { watchErrorText as getErrorText, watchApi } from '../watchApi.ts';
import { defaultWatchFilter } from '../watchOptions.ts';
import { getListMessage } from '../watchTexts.ts';
import styles from './dialog.module.css';
import { SaveTargetFields } from './SaveTargetFields.tsx';
import TitleDialog from './TitleDialog.tsx';
import { useSaving } from './useSaving.tsx';

type SharedListDialogProps = {
  /**
   * Identifies the shared collection in each request, in the list of bookmarks and in the message
   * of the share dialog.
   */
  token: string;
  onClose(): void;
};

/** A collection that someone has shared. The user can bookmark it, or save single titles from it. */
export default function SharedListDialog({ token, onClose }: SharedListDialogProps) {
  const library = useWatchLibrary();
  const saved = useWatchBookmarks();
  const {
    data: list,
    error,
    reload,
  } = useLoaded(token, { load: () => watchApi.shared(token), getErrorText });
  // The tracker that `useSaving` also returns isn't needed, because `save` is called here without
  // its second argument and so never starts tracking.
  const { target, busy, outcome, act, save } = useSaving(library);
  // Kept here because the filter controls change it and the grid reads it.
  const [filters, setFilters] = useState(defaultWatchFilter);
  const [isSharing, setIsSharing] = useState(false);
  // Undefined while no title dialog is open. The ID is a catalogue ID and can't be null, so titles
  // that were added manually get no Details button.
  const [details, setDetails] = useState<{ readonly kind: WatchEntry['kind']; readonly id: number }>();
  // False also while the bookmarks are loading or after they failed, when the answer isn't known.
  // The bookmark button is disabled in both cases, or a click could add a bookmark that already
  // exists.
  const isSaved = saved.bookmarks.some(bookmark => bookmark.token === token);

  const toggleSaved = () =>
    act(async () => {
      // `isSaved` keeps the value from the render in which this function was made. The request and
      // the text returned below therefore agree, even though the reload in between changes the
      // bookmarks.
      await (isSaved ? watchApi.removeBookmark(token) : watchApi.bookmark(token));
      // Awaited before the success text is returned, so that the button label comes from the new
      // bookmarks when the outcome appears.
      await saved.reload();
      return isSaved
        ? 'Bookmark removed. The original collection is unchanged.'
        : 'Saved to Watch → Saved. Reopen it there to see the owner’s latest updates.';
    });
  // Cards aren't rendered again when the user selects another collection, so this reads the selection on click.
  const saveToMine = useStableCallback((entry: WatchEntry) => void save(entry));
  // Kept stable so that the grid needn't render its cards again whenever this dialog does. A card
  // must therefore take from this function only what depends on its entry; anything that changes
  // has to be read on click, as `saveToMine` does.
  const render = useStableCallback((entry: WatchEntry) => {
    // Taken out as a constant so that the null check below still holds for `tmdbId` inside the
    // click handler.
    const { kind, tmdbId } = entry;
    return (
      <EntryCard entry={entry} wide>
        <Button size="small" onClick={() => saveToMine(entry)}>
          Save to mine
        </Button>
        {tmdbId !== null && (
          <Button kind="quiet" size="small" onClick={() => setDetails({ kind, id: tmdbId })}>
            Details
          </Button>
        )}
      </EntryCard>
    );
  });
  return (
    <WatchModal wide startsAtTop label={list?.name ?? 'Watch'} onClose={onClose}>
      {error && <Failure text={error} onRetry={reload} />}
      {!list && !error && (
        <p className={styles.loading} role="status">
          Loading Watch...
        </p>
      )}
      {list && (
        <div>
          <div className={styles.owner}>
            <Avatar name={list.ownerName} size={40} />
            <div>
              <b>
                <bdi>{list.ownerName}</bdi>
                {`'s collection · ${formatCount(list.entries.length, 'title')} · Read-only`}
              </b>
              {list.description && <p>{list.description}</p>}
            </div>
            {!list.mine && (
              <Button
                kind={isSaved ? undefined : 'primary'}
                aria-pressed={isSaved}
                disabled={busy || saved.loading || saved.error !== ''}
                onClick={() => pressOnce(`bookmark ${token}`, toggleSaved)}
              >
                <Bookmark />
                {isSaved ? 'Remove saved collection' : 'Save collection'}
              </Button>
            )}
            <Button onClick={() => setIsSharing(true)}>
              <Share2 />
              Share link
            </Button>
          </div>
          {saved.error && (
            <Failure
              text={`Saved collections unavailable: ${saved.error}`}
              action="Retry bookmarks"
              onRetry={saved.reload}
            />
          )}
          <details className={styles.pick}>
            <summary>
              <ChevronRight className="icon-small" />
              Save individual titles to my collection
            </summary>
            <div>
              <SaveTargetFields label="Save individual titles to" target={target} busy={busy} />
              <p className="hint">Individual saves keep your own progress. Private notes are never shared.</p>
            </div>
          </details>
          <WatchLibraryFilters
            entries={list.entries}
            value={filters}
            onChange={setFilters}
            label="Shared collection"
            status
            collapseOnPhone
          />
          {list.entries.length === 0 && <p className={styles.loading}>This collection is empty.</p>}
          <WatchLibraryGrid entries={list.entries} filters={filters} render={render} />
        </div>
      )}
      {outcome && <Outcome {...outcome} />}
      {details && <TitleDialog {...details} onClose={() => setDetails(undefined)} />}
      {list && isSharing && (
        <WatchShareDialog content={getListMessage(list.name, token)} onClose={() => setIsSharing(false)} />
      )}
    </WatchModal>
  );
}
