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
  /** Draws one card. The same function must draw the same card. */
  render(entry: WatchEntry): ReactNode;
};

/** The titles that pass the filters, by genre if wished. Typing into the search never waits for it. */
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
    textOf={({ title }) => title}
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
