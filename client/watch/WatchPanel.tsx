/*
 * Lays out the Watch page as four sections, of which one is mounted at a time. The library is
 * loaded here and handed to the sections that need it, so they share one copy and one reload. The
 * first section depends on the catalogue status: without a configured catalogue it shows the
 * failures and a placeholder instead. A jump from the continue card into a collection travels
 * through the opening state, which has to be set together with the section.
 */
import { Clapperboard } from 'lucide-react';
import { useMemo, useState } from 'react';
import { ScrollToTop, SectionPage } from '#parts/SectionPage.tsx';
import { Button } from '#ui/controls/Button.tsx';
import { Segmented } from '#ui/controls/Segmented.tsx';
import { Failures } from '#ui/notices/Failures.tsx';
import { ContinueCard } from './ContinueCard.tsx';
import { type CollectionOpening, MyCollectionsTab } from './collections/MyCollectionsTab.tsx';
import { getLatestTitles } from './continueWatching.ts';
import { DiscoverTab } from './discover/DiscoverTab.tsx';
import { useCatalogStatus } from './discover/useCatalog.ts';
import { NoTitles } from './kit/NoTitles.tsx';
import { WatchCatalogCredits } from './kit/WatchCatalogCredits.tsx';
import { useWatchLibrary } from './library/useWatchLibrary.ts';
import { SavedFromOthers } from './seen/SavedFromOthers.tsx';
import { WatchedTab } from './seen/WatchedTab.tsx';
import styles from './watchPanel.module.css';

type WatchPanelSection = 'discover' | 'collections' | 'saved' | 'watched';

/**
 * The order here is the order of the choices. The satisfies check rejects an unknown section, but
 * it does not notice one that was left out.
 */
const SECTIONS = [
  ['discover', 'Discover'],
  ['collections', 'My collections'],
  ['saved', 'Saved'],
  ['watched', 'Watched'],
] as const satisfies readonly (readonly [WatchPanelSection, string])[];

/** The Watch page: the catalogue, and the user's own collections and history. */
export default function WatchPanel() {
  const library = useWatchLibrary();
  const [section, setSection] = useState<WatchPanelSection>('discover');
  // The collection and entry that the collections section should open with. Undefined means that
  // it starts without a preselected one.
  const [opening, setOpening] = useState<CollectionOpening>();
  const catalog = useCatalogStatus();
  // Has three states: true, false if the server answered that it has no catalogue, and undefined
  // while there is no answer. The placeholder tells the last two apart, so don't reduce this to a
  // boolean.
  const hasCatalog = catalog.data?.configured;
  // Takes the first title in progress, in the order that getLatestTitles returns. There may be
  // none, and then no continue card is shown.
  const pick = useMemo(
    () => getLatestTitles(library.collections).find(({ entry }) => entry.status === 'watching'),
    [library.collections],
  );
  const choose = (next: WatchPanelSection) => {
    setSection(next);
    // Choosing the section by hand drops an earlier jump. Otherwise the section would open at that
    // old entry again.
    if (next === 'collections') setOpening(undefined);
  };
  return (
    <SectionPage
      icon={<Clapperboard />}
      title="Watch"
      hint="Discover, track progress and share collections"
      end={
        <Segmented
          label="Watch sections"
          className={styles.sections}
          value={section}
          choices={SECTIONS}
          onChange={choose}
        />
      }
    >
      <ScrollToTop key={section} />
      {section === 'discover' && pick && (
        <ContinueCard
          key={`${pick.collection.id} ${pick.entry.id}`}
          pick={pick}
          onWatched={library.reload}
          onTrack={() => {
            // Sets the section directly instead of calling choose, which would clear the opening
            // again. Both updates belong to one click, so the collections section mounts with the
            // opening in place. Its key contains both ids, so a different opening mounts it anew.
            setOpening({ id: pick.collection.id, entryId: pick.entry.id });
            setSection('collections');
          }}
        />
      )}
      {section === 'discover' &&
        (hasCatalog ? (
          <DiscoverTab library={library} />
        ) : (
          <>
            <Failures of={[{ ...catalog, action: 'Retry catalog setup' }, library]} />
            <NoCatalog
              title={
                catalog.error
                  ? 'Catalog unavailable'
                  : hasCatalog === false
                    ? 'Set up discovery'
                    : 'Loading catalog...'
              }
              onStart={hasCatalog === false ? () => choose('collections') : undefined}
            />
          </>
        ))}
      {section === 'collections' && (
        <MyCollectionsTab
          key={opening ? `${opening.id} ${opening.entryId}` : ''}
          library={library}
          opening={opening}
          onDiscover={() => setSection('discover')}
        />
      )}
      {section === 'saved' && <SavedFromOthers />}
      {section === 'watched' && <WatchedTab library={library} />}
      <WatchCatalogCredits />
    </SectionPage>
  );
}

type NoCatalogProps = {
  title: string;
  /** Only set if the server has no catalogue, not while loading or after an error. */
  onStart: (() => void) | undefined;
};

/**
 * The presence of onStart decides about the explanation as well as the button, so neither appears
 * while the status is loading or has failed.
 */
const NoCatalog = ({ title, onStart }: NoCatalogProps) => (
  <NoTitles
    emoji="🎬"
    title={title}
    text={
      onStart &&
      'Movie and TV discovery needs a TMDB API token configured by your server owner. You can already keep collections and add titles manually.'
    }
  >
    {onStart && (
      <Button kind="primary" onClick={onStart}>
        Start my collection
      </Button>
    )}
  </NoTitles>
);
