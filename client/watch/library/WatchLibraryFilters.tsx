/*
 * Renders the controls for a filter value that the parent owns. Search field, selects and actions
 * are built once as elements and then placed in one of two layouts, folded for phones or open.
 * Changes leave through onChange as a complete value. The entries serve to count the matches and
 * to list the available genres; the filtered list itself is rendered elsewhere.
 */
import { ChevronRight, Layers } from 'lucide-react';
import { useMemo } from 'react';
import type { WatchEntry } from '#contract/library/watch.ts';
import { useMediaQuery } from '#core/page/widths.ts';
import { formatCount } from '#core/text/format.ts';
import { Button } from '#ui/controls/Button.tsx';
import { Chip } from '#ui/controls/Chip.tsx';
import { Select } from '#ui/controls/lists/Select.tsx';
import { SearchField } from '#ui/controls/SearchField.tsx';
import { defaultWatchFilter, WATCH_STATUSES, type WatchFilters } from '../watchOptions.ts';
import { FilterLine } from './FilterLine.tsx';
import { filterWatchLibrary, getGenres, NO_GENRE, UNCATEGORIZED } from './filterWatchLibrary.ts';
import styles from './library.module.css';

type WatchLibraryFiltersProps = {
  /** All titles, including those that the filters hide. */
  entries: readonly WatchEntry[];
  value: WatchFilters;
  /**
   * Receives the whole filter value, not just the part that changed.
   */
  onChange(filters: WatchFilters): void;
  /** Name of the list, such as "Collection". */
  label: string;
  /** Adds a filter for the status. */
  status?: boolean;
  /** On phones, collapses everything except the search. */
  collapseOnPhone?: boolean;
};

const KINDS = [
  { value: 'all', text: 'Movies & TV' },
  { value: 'movie', text: 'Movies' },
  { value: 'tv', text: 'TV shows' },
] as const;

const SORTS = [
  { value: 'recent', text: 'Recently updated' },
  { value: 'title', text: 'Title A–Z' },
  { value: 'rating', text: 'My highest rated' },
  { value: 'year', text: 'Newest release year' },
] as const;

/**
 * Without `as const`, 'all' would widen to string and no longer fit the type of the status filter.
 */
const STATUSES = [{ value: 'all' as const, text: 'All statuses' }, ...WATCH_STATUSES];

/**
 * Lets the folded section say "Active", since its controls are out of sight. The query isn't
 * considered because the search field stays visible. The values compared here have to match those
 * of defaultWatchFilter, or the mark would remain after a reset.
 */
const isActive = ({ kind, genre, status, sort, group }: WatchFilters) =>
  kind !== 'all' || genre !== '' || status !== 'all' || sort !== 'recent' || group;

/** Controls for searching, filtering and sorting a list of titles. */
export function WatchLibraryFilters(props: WatchLibraryFiltersProps) {
  const { entries, value, onChange, label, status = false, collapseOnPhone = false } = props;
  const isPhone = useMediaQuery();
  // Counts titles, not cards: when grouped, a title with two genres can appear twice in the list
  // but counts once here.
  const shown = useMemo(() => filterWatchLibrary(entries, value).length, [entries, value]);
  // Uses all entries instead of the filtered ones, so choosing a genre doesn't remove the others
  // from the select. The entry for titles without genres is offered even if there are none.
  const genres = useMemo(
    () => [
      { value: '', text: 'All genres' },
      ...getGenres(entries).map(genre => ({ value: genre, text: genre })),
      { value: NO_GENRE, text: UNCATEGORIZED },
    ],
    [entries],
  );
  // Merges into the current value, so using one control leaves the others as they are.
  const change = (changed: Partial<WatchFilters>) => onChange({ ...value, ...changed });
  // An empty list gets no count, because the list itself shows that it is empty or loading.
  const count = entries.length > 0 && `${shown} of ${formatCount(entries.length, 'title')}`;

  const search = (
    <SearchField
      label={`Search ${label.toLowerCase()}`}
      placeholder="Find a movie or show..."
      value={value.query}
      onChange={query => change({ query })}
    />
  );
  const choices = (
    <>
      <Select
        size="small"
        lead="Type"
        aria-label={`${label} type`}
        value={value.kind}
        choices={KINDS}
        onChange={kind => change({ kind })}
      />
      <Select
        size="small"
        lead="Genre"
        aria-label={`${label} genre`}
        value={value.genre}
        choices={genres}
        onChange={genre => change({ genre })}
      />
      {status && (
        <Select
          size="small"
          lead="Status"
          aria-label="Collection status filter"
          value={value.status}
          choices={STATUSES}
          onChange={chosen => change({ status: chosen })}
        />
      )}
      <Select
        size="small"
        lead="Sort"
        aria-label={`${label} sort`}
        value={value.sort}
        choices={SORTS}
        onChange={sort => change({ sort })}
      />
    </>
  );
  // Grouping is part of the filter value, so it is toggled like any other filter. Reset replaces
  // the whole value, including the search text.
  const actions = (
    <>
      <Chip aria-pressed={value.group} onClick={() => change({ group: !value.group })}>
        <Layers className="icon-tiny" />
        Group by genre
      </Chip>
      <Button kind="quiet" size="small" onClick={() => onChange(defaultWatchFilter())}>
        Reset filters
      </Button>
    </>
  );

  // Callers that don't ask for collapsing get the open layout on phones too. In the summary, parts
  // that are false drop out: with default filters and an empty list, it reads just "Filters &
  // sort".
  if (collapseOnPhone && isPhone) {
    return (
      <>
        {search}
        <details className={styles.folded}>
          <summary>
            <ChevronRight className="icon-small" />
            {['Filters & sort', isActive(value) && 'Active', count].filter(Boolean).join(' · ')}
          </summary>
          <div className={styles.choices}>{choices}</div>
          <div className={styles.below}>{actions}</div>
        </details>
      </>
    );
  }
  // The status element stays on the page even without a count, because screen readers announce
  // changes inside a live region that already exists.
  return (
    <>
      <FilterLine search={search}>{choices}</FilterLine>
      <div className={styles.below}>
        {actions}
        <span className={styles.count} role="status">
          {count}
        </span>
      </div>
    </>
  );
}
