import { memo, type ReactNode, useDeferredValue, useMemo } from 'react';
import type { WatchEntry } from '#contract/library/watch.ts';
import { Count } from '#ui/marks/Count.tsx';
import { LongList } from '#ui/rows/LongList.tsx';
import type { WatchFilters } from '../watchOptions.ts';
import { filterWatchLibrary, groupByGenre } from './filterWatchLibrary.ts';
import styles from './library.module.css';

type WatchLibraryGridProps = {
  entries: readonly WatchEntry[];
  filters: WatchFilters;
  /** Renders a card. Pass the same function each time, so that unchanged cards aren't rendered again. */
  render(entry: WatchEntry): ReactNode;
};

/**
 * Shows the titles that match the filters, grouped by genre if the user wants that. Typing in the search field
 * never waits for this list.
 */
export const WatchLibraryGrid = memo(({ entries, filters, render }: WatchLibraryGridProps) => {
  const settled = useDeferredValue(filters);
  const shown = useMemo(() => filterWatchLibrary(entries, settled), [entries, settled]);
  if (!settled.group) return <Cards entries={shown} render={render} />;
  return groupByGenre(shown, settled).map(([genre, titles]) => (
    <section key={genre} className={styles.group} aria-label={`${genre} titles`}>
      <h3 className="heading">
        {genre}
        <Count n={titles.length} calm />
      </h3>
      <Cards entries={titles} render={render} />
    </section>
  ));
});

const Cards = ({ entries, render }: Omit<WatchLibraryGridProps, 'filters'>) => (
  <LongList
    className={styles.entries}
    items={entries}
    getText={({ title }) => title}
    row={entry => (
      <li key={entry.id}>
        <Card entry={entry} render={render} />
      </li>
    )}
  />
);

const Card = memo(({ entry, render }: { entry: WatchEntry; render: WatchLibraryGridProps['render'] }) =>
  render(entry),
);
