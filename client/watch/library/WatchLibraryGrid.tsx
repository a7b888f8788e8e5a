import { memo, type ReactNode, useDeferredValue, useMemo } from 'react';
import type { WatchEntry } from '#contract/library/watch.ts';
import { Count } from '#ui/marks/Count.tsx';
import { LazyItem } from '#ui/rows/LazyItem.tsx';
import type { WatchFilters } from '../watchOptions.ts';
import { filterWatchLibrary, groupByGenre } from './filterWatchLibrary.ts';
import styles from './library.module.css';

type WatchLibraryGridProps = {
  entries: readonly WatchEntry[];
  filters: WatchFilters;
  /** Draws one card. The same function must draw the same card. */
  render(entry: WatchEntry): ReactNode;
};

/** More than any screen holds. */
const SHOWN_AT_ONCE = 24;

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
  <ul className={styles.entries}>
    {entries.map((entry, index) => (
      <LazyItem key={entry.id} startsShown={index < SHOWN_AT_ONCE}>
        <Card entry={entry} render={render} />
      </LazyItem>
    ))}
  </ul>
);

const Card = memo(({ entry, render }: { entry: WatchEntry; render: WatchLibraryGridProps['render'] }) =>
  render(entry),
);
