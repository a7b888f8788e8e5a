/*
 * Switches between the overview of all collections and the view of a single one, with openId as
 * the switch. It also holds what is shared between the two screens or outlasts them: the filters,
 * the title to track, a collection that was just created and whether the creation form is open.
 * The lists are loaded here, while the library with the titles comes from the parent.
 */
import { useState } from 'react';
import type { WatchCollection } from '#contract/library/watch.ts';
import type { Opaque } from '#contract/opaque.ts';
import { ScrollToTop } from '#parts/SectionPage.tsx';
import { Failures } from '#ui/notices/Failures.tsx';
import { useWatchLists, type WatchLibrary } from '../library/useWatchLibrary.ts';
import { watchApi } from '../watchApi.ts';
import { defaultWatchFilter } from '../watchOptions.ts';
import { CollectionForm } from './CollectionForm.tsx';
import { CollectionsOverview } from './CollectionsOverview.tsx';
import { CollectionView } from './CollectionView.tsx';

/** A collection to open, and a title in it to track. */
export type CollectionOpening = { readonly id: Opaque; readonly entryId?: Opaque };

type MyCollectionsTabProps = {
  library: WatchLibrary;
  /**
   * Used only for the first render, so a later value doesn't move a tab that is already mounted.
   */
  opening?: CollectionOpening;
  onDiscover(): void;
};

export function MyCollectionsTab({ library, opening, onDiscover }: MyCollectionsTabProps) {
  const lists = useWatchLists();
  const [openId, setOpenId] = useState(opening?.id);
  // Opens the progress tracker only once, not whenever the user returns to the collection.
  const [trackedId, setTrackedId] = useState(opening?.entryId);
  // The collection that was just created, because it isn't in any loaded list yet.
  const [created, setCreated] = useState<WatchCollection>();
  const [isCreating, setIsCreating] = useState(false);
  const [filters, setFilters] = useState(defaultWatchFilter);

  // Goes to a collection, or with undefined back to the overview. Tracking and filters start
  // afresh, so that neither carries over to the next collection.
  const open = (id: Opaque | undefined) => {
    setOpenId(id);
    setTrackedId(undefined);
    setFilters(defaultWatchFilter());
  };
  // The key on the view mounts a fresh one for each collection, so no open dialog or tracker leaks
  // into the next. If loading the lists fails but some are there, the overview is still shown
  // below the error.
  return (
    <>
      <ScrollToTop key={`top of ${openId}`} />
      {openId === undefined && <Failures of={[lists, library]} />}
      {lists.loading && <p role="status">Loading collections...</p>}
      {openId !== undefined ? (
        <CollectionView
          key={openId}
          id={openId}
          known={[...library.collections, created].find(one => one?.id === openId)}
          trackedId={trackedId}
          filters={filters}
          onFilter={setFilters}
          onCreate={() => setIsCreating(true)}
          onLeave={() => open(undefined)}
          onDeleted={async () => {
            // Reloads first, so the overview doesn't show the deleted collection when it appears.
            await lists.reload();
            open(undefined);
          }}
          onDiscover={onDiscover}
        />
      ) : (
        !lists.loading &&
        !(lists.error && lists.data.length === 0) && (
          <CollectionsOverview
            lists={lists.data}
            collections={library.collections}
            loading={library.loading}
            unavailable={library.error !== ''}
            onChoose={open}
            onCreate={() => setIsCreating(true)}
            onDiscover={onDiscover}
          />
        )
      )}
      {isCreating && (
        <CollectionForm
          title="New collection"
          onSave={({ name, description }) => watchApi.create(name, description)}
          onSaved={collection => {
            // Stored so that the lookup for known finds it and the view has something to show at
            // once.
            setCreated(collection);
            setOpenId(collection.id);
            setIsCreating(false);
          }}
          onClose={() => setIsCreating(false)}
        />
      )}
    </>
  );
}
