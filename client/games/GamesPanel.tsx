/*
 * Lets the user search and filter Steam games, and shows the home lists as long as there is
 * nothing to search for. The panel holds the whole search in one state object, which `planSearch`
 * turns into a plan on each render. The search bar has no state of its own: it reports changed
 * fields, which are merged into that object. The plan then decides between the results and the
 * home lists, and the results use it to choose which API call to make.
 */
import { Gamepad2 } from 'lucide-react';
import { useState } from 'react';
import { gameApi } from '#core/games/gameApi.ts';
import { setSteamRegion, steamRegion } from '#core/games/steamStore.ts';
import { useLoaded } from '#core/loading/useLoaded.ts';
import { SectionPage } from '#parts/SectionPage.tsx';
import { Button } from '#ui/controls/Button.tsx';
import { Select } from '#ui/controls/lists/Select.tsx';
import { SearchField } from '#ui/controls/SearchField.tsx';
import { Loaded } from '#ui/notices/Loaded.tsx';
import { GameTiles } from './GameTile.tsx';
import {
  type GameSearch,
  GENRES,
  NO_FILTERS,
  PRICES,
  planSearch,
  REGIONS,
  type SearchPlan,
  SORTS,
} from './gameSearch.ts';
import styles from './games.module.css';
import { HomeLists } from './HomeLists.tsx';

export default function GamesPanel() {
  // The initial state is built in a function so that the saved region is read once, when the panel
  // opens, and not on every render.
  const [search, setSearch] = useState<GameSearch>(() => ({
    words: '',
    region: steamRegion(),
    ...NO_FILTERS,
  }));
  // Derived from the search instead of being kept in state, so the two can't get out of step.
  // Without a plan the home lists appear, and they still follow the chosen region.
  const plan = planSearch(search);
  return (
    <SectionPage
      icon={<Gamepad2 className="icon-large" />}
      title="Games"
      hint="Find something to play together"
    >
      <SearchBar
        search={search}
        isFiltered={plan?.kind === 'browse'}
        onChange={part => setSearch({ ...search, ...part })}
      />
      {plan ? <SearchResults search={search} plan={plan} /> : <HomeLists region={search.region} />}
    </SectionPage>
  );
}

type SearchBarProps = {
  search: GameSearch;
  /**
   * Shows the reset button. It is set for a browse plan, so a plain word search or an empty one
   * has no button.
   */
  isFiltered: boolean;
  /**
   * Takes just the fields that changed. The panel keeps the others, so resetting the filters
   * leaves the words and the region as they are.
   */
  onChange(part: Partial<GameSearch>): void;
};

function SearchBar({ search, isFiltered, onChange }: SearchBarProps) {
  const { words, region, genre, price, sort } = search;
  return (
    <div className={styles.bar}>
      <div className={styles.find}>
        <SearchField
          label="Search Steam games"
          placeholder="Search Steam games…"
          maxLength={60}
          value={words}
          onChange={text => onChange({ words: text })}
        />
        <fieldset className={styles.filters} aria-label="Steam filters">
          <Select
            size="small"
            lead="Genre or tag"
            aria-label="Genre or tag"
            value={genre}
            choices={GENRES}
            onChange={value => onChange({ genre: value })}
          />
          <Select
            size="small"
            lead="Price"
            aria-label="Price"
            value={price}
            choices={PRICES}
            onChange={value => onChange({ price: value })}
          />
          <Select
            size="small"
            lead="Sort by"
            aria-label="Sort by"
            value={sort}
            choices={SORTS}
            onChange={value => onChange({ sort: value })}
          />
          <Select
            size="small"
            lead="Store currency"
            aria-label="Store currency"
            value={region}
            choices={REGIONS}
            onChange={value => {
              // The region goes to two places: the Steam store module, from which the panel reads
              // it when it opens again, and the search state, which makes the lists on screen load
              // for the new region.
              setSteamRegion(value);
              onChange({ region: value });
            }}
          />
        </fieldset>
        <div className={styles.below}>
          <p className="hint">
            Prices come from the selected Steam store region, not currency conversion. Actual prices and
            availability may vary.
          </p>
          {isFiltered && (
            <Button kind="warm" size="small" onClick={() => onChange(NO_FILTERS)}>
              Reset filters
            </Button>
          )}
        </div>
      </div>
    </div>
  );
}

function SearchResults({ search, plan }: { search: GameSearch; plan: SearchPlan }) {
  const { region, genre, price, sort } = search;
  // The key holds everything the request depends on, as text, because `planSearch` may return a
  // new object on each render. Any new input to `load` must be added here too, or a change to it
  // would not lead to a new key.
  const games = useLoaded(JSON.stringify([plan, region, genre, price, sort]), {
    // Genre, price and sort order are sent when browsing. A word search sends just the query and
    // the region.
    load: () =>
      plan.kind === 'browse'
        ? gameApi.gameBrowse(plan.query, region, genre, price, sort)
        : gameApi.gameSearch(plan.query, region),
    getErrorText: () => 'Steam search is unavailable right now. Please try again.',
    pauseMs: plan.waitMs,
  });
  // A browse plan can have an empty query, when filters are set without words. The heading then
  // names no search.
  const found = plan.query ? `Results for “${plan.query}”` : 'Explore Steam';
  return (
    <section className={styles.results} aria-label="Search results">
      <h2 className="heading truncate" role="status">
        {!games.data && !games.error ? 'Searching Steam…' : found}
      </h2>
      <Loaded from={games} loading={null} empty={<p>No games found. Try another search or filter.</p>}>
        {cards => (
          <>
            <GameTiles cards={cards} />
            {plan.kind === 'browse' && <p className="hint">Showing up to 30 matching Steam games.</p>}
          </>
        )}
      </Loaded>
    </section>
  );
}
