/*
 * Shows the catalogue browser: filters, a heading, one page of results and buttons for other
 * pages. The choices held here drive the request, the controls and the heading together, while the
 * genre list depends on the kind alone. The library comes from the parent and serves to mark or
 * hide titles, so hiding works on the page that is already loaded and doesn't change the request.
 */
import { EyeOff } from 'lucide-react';
import { useMemo, useRef, useState } from 'react';
import type { WatchCatalogPage } from '#contract/library/watch.ts';
import { Button } from '#ui/controls/Button.tsx';
import { Chip } from '#ui/controls/Chip.tsx';
import { Failures } from '#ui/notices/Failures.tsx';
import { WatchTitleTile } from '../kit/WatchTitleTile.tsx';
import type { WatchLibrary } from '../library/useWatchLibrary.ts';
import { WATCH_CATEGORIES, watchEntryKey } from '../watchOptions.ts';
import { DEFAULT_CHOICES, getResultTitle } from './browseChoices.ts';
import { DiscoverFilters } from './DiscoverFilters.tsx';
import styles from './discover.module.css';
import { useBrowse, useGenres } from './useCatalog.ts';

export function DiscoverTab({ library }: { readonly library: WatchLibrary }) {
  const [choices, setChoices] = useState(DEFAULT_CHOICES);
  const [hidesWatched, setHidesWatched] = useState(false);
  const found = useBrowse(choices);
  // While there is no data, the genre select gets an empty list and offers just its entry for all
  // genres.
  const genres = useGenres(choices.kind);

  const { category } = choices;
  // Trimmed the same way as in useBrowse, so the hints and the heading switch to search mode for
  // the same text as the request does.
  const query = choices.text.trim();
  const shownCategory = WATCH_CATEGORIES.find(({ id }) => id === category);

  // The buttons for other pages are at the bottom, so a new page of results has to be scrolled to its top.
  const top = useRef<HTMLDivElement>(null);
  // Changes the page alone and keeps the other choices, unlike the filter handlers, which go back
  // to page 1.
  const goToPage = (page: number) => {
    setChoices({ ...choices, page });
    // With 'nearest', nothing moves if the heading is already in view.
    top.current?.scrollIntoView({ block: 'nearest' });
    // Moves keyboard focus from the pager to the new results. The element can take focus because
    // of its tabIndex of -1, and preventScroll keeps the browser from adding its own scrolling to
    // the one above.
    top.current?.focus({ preventScroll: true });
  };

  // If reloading the library fails, the titles that loaded earlier still count.
  const isUncertain = library.loading || (library.error !== '' && library.collections.length === 0);
  // While the watch status is uncertain, the chip is disabled and nothing is hidden, but
  // hidesWatched keeps its value, so the user's choice applies again once the library is there.
  return (
    <>
      <DiscoverFilters choices={choices} genres={genres.data ?? []} onChange={setChoices} />
      {!query && category !== 'all' && shownCategory && (
        <p className="hint">
          <b>{shownCategory.label}</b>
          {` · ${shownCategory.description} Additional genres narrow this category. Results depend on TMDB's country and genre tags.`}
        </p>
      )}
      {query && (
        <p className="hint">
          Title search uses TMDB relevance across the selected type. Category, genre and sort filters are
          paused; clear search to restore them.
        </p>
      )}
      <div ref={top} className={styles.head} tabIndex={-1}>
        <h2 className="heading">{getResultTitle(choices, query, shownCategory?.label ?? '')}</h2>
        <small>
          {library.loading
            ? 'Loading your watch status...'
            : hidesWatched
              ? 'Watched titles hidden on this page. Next shows more results.'
              : 'Saved and watched titles are marked on their posters.'}
        </small>
        <Chip
          aria-pressed={hidesWatched}
          disabled={isUncertain}
          onClick={() => setHidesWatched(!hidesWatched)}
        >
          <EyeOff className="icon-tiny" />
          Hide watched
        </Chip>
      </div>
      <div className={styles.result} aria-live="polite">
        <Failures of={[found, library, { ...genres, action: 'Retry genres' }]} />
        {!found.error && !found.data && <p className={styles.note}>Finding something to watch...</p>}
        {found.data && (
          <Titles
            found={found.data}
            page={choices.page}
            onPage={goToPage}
            library={library}
            hidesWatched={hidesWatched && !isUncertain}
          />
        )}
      </div>
    </>
  );
}

type TitlesProps = {
  found: WatchCatalogPage;
  page: number;
  onPage(page: number): void;
  library: WatchLibrary;
  /**
   * Already false while the watch status is uncertain, so Titles needn't check that itself.
   */
  hidesWatched: boolean;
};

/**
 * Filters and marks one page of items by looking up their keys in two sets. The pager stays even
 * if the list is empty or fully hidden, so that one can still move on. With no results at all,
 * page 1 of 0 is shown as "Page 1 of 1" and both buttons are disabled.
 */
function Titles({ found: { items, pages }, page, onPage, library, hidesWatched }: TitlesProps) {
  const { collections } = library;
  // Collections with the history flag make up the watched set and the others the saved set. A
  // title may be in both. The sets are rebuilt when the collections change, not when the user
  // turns a page or toggles hiding.
  const { watched, saved } = useMemo(() => {
    const keys = (history: boolean) =>
      new Set(
        collections
          .filter(one => one.history === history)
          .flatMap(({ entries }) => entries.map(watchEntryKey)),
      );
    return { watched: keys(true), saved: keys(false) };
  }, [collections]);
  // Has to give the same string as watchEntryKey, because the sets are filled with that one and
  // searched with this one. A movie with ID 18 gives 'movie:18'. The kind is needed because TMDB
  // numbers movies and shows separately.
  const getKey = ({ kind, id }: (typeof items)[number]) => `${kind}:${id}`;
  const shown = hidesWatched ? items.filter(item => !watched.has(getKey(item))) : items;
  return (
    <>
      {items.length === 0 && <p className={styles.note}>No titles found. Try another search or genre.</p>}
      {items.length > 0 && shown.length === 0 && (
        <p className={styles.note}>
          You've watched everything on this page. Try Next or turn off Hide watched.
        </p>
      )}
      <ul className={styles.titles}>
        {shown.map(item => (
          <li key={getKey(item)}>
            <WatchTitleTile
              title={item}
              watched={watched.has(getKey(item))}
              saved={saved.has(getKey(item))}
            />
          </li>
        ))}
      </ul>
      <nav className={styles.pager} aria-label="Page navigation">
        <Button size="small" disabled={page === 1} onClick={() => onPage(page - 1)}>
          Previous
        </Button>
        <span>{`Page ${page} of ${Math.max(1, pages)} · Up to 60 titles per page`}</span>
        <Button size="small" disabled={page >= pages} onClick={() => onPage(page + 1)}>
          Next
        </Button>
      </nav>
    </>
  );
}
