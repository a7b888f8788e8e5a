/*
 * Renders a search field and four selects that edit one set of browse choices owned by the parent.
 * No state is kept here: a control builds a complete new value and hands it to onChange. Category
 * and type go through chooseCategory and chooseKind, because changing either can make other
 * choices invalid, while text, genre and sort are merged in directly.
 */
import type { WatchGenre } from '#contract/library/watch.ts';
import { Select } from '#ui/controls/lists/Select.tsx';
import { SearchField } from '#ui/controls/SearchField.tsx';
import { FilterLine } from '../library/FilterLine.tsx';
import { WATCH_CATEGORIES } from '../watchOptions.ts';
import { type BrowseChoices, chooseCategory, chooseKind, getSorts } from './browseChoices.ts';

const CATEGORIES = WATCH_CATEGORIES.map(({ id, label }) => ({ value: id, text: label }));
const KINDS = [
  { value: 'movie', text: 'Movies' },
  { value: 'tv', text: 'TV shows' },
] as const;

type DiscoverFiltersProps = {
  choices: BrowseChoices;
  genres: readonly WatchGenre[];
  onChange(choices: BrowseChoices): void;
};

export function DiscoverFilters({ choices, genres, onChange }: DiscoverFiltersProps) {
  const { kind, category, text, genre, sort } = choices;
  // Spaces alone don't count as a search. Type stays enabled during a search because it still
  // applies to the results, unlike the three selects that are disabled.
  const isSearching = text.trim() !== '';
  // Goes back to the first page, since a page number means nothing for a different result list. On
  // page 4, picking genre '18' gives page 1 with genre '18'.
  const change = (changed: Partial<BrowseChoices>) => onChange({ ...choices, page: 1, ...changed });
  return (
    <FilterLine
      search={
        <SearchField
          label="Search movies and TV"
          placeholder="Find your next obsession..."
          maxLength={100}
          value={text}
          onChange={typed => change({ text: typed })}
        />
      }
    >
      <Select
        size="small"
        lead="Category"
        aria-label="Watch category"
        disabled={isSearching}
        value={category}
        choices={CATEGORIES}
        onChange={chosen => onChange(chooseCategory(choices, chosen))}
      />
      <Select
        size="small"
        lead="Type"
        aria-label="Watch type"
        value={kind}
        choices={KINDS}
        onChange={chosen => onChange(chooseKind(choices, chosen))}
      />
      <Select
        size="small"
        lead="Genre"
        aria-label="Watch genre"
        disabled={isSearching}
        value={genre}
        choices={[
          { value: '', text: category === 'all' ? 'All genres' : 'All within category' },
          ...genres.map(({ id, name }) => ({ value: `${id}`, text: name })),
        ]}
        onChange={chosen => change({ genre: chosen })}
      />
      <Select
        size="small"
        lead="Sort"
        aria-label="Watch sort"
        disabled={isSearching}
        value={sort}
        choices={getSorts(kind)}
        onChange={chosen => change({ sort: chosen })}
      />
    </FilterLine>
  );
}
