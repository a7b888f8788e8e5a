/*
 * Shows one collection with its filters, cards, progress tracker and dialogs, all fed from the
 * same loaded collection. Changes come back into it in two ways: calls that answer with the
 * changed collection put it in place through replace, while adding or removing a title calls
 * reload. Two pieces of state decide what lies on top: the id of the tracked title and the dialog
 * that is open. Filters, navigation and what follows a deletion belong to the parent.
 */
import { ArrowLeft, Plus } from 'lucide-react';
import { useState } from 'react';
import type { WatchCollection, WatchEntry } from '#contract/library/watch.ts';
import type { Opaque } from '#contract/opaque.ts';
import { useAction } from '#core/actions/useAction.ts';
import { useLoaded } from '#core/loading/useLoaded.ts';
import { Button } from '#ui/controls/Button.tsx';
import { EmptyHint } from '#ui/notices/EmptyHint.tsx';
import { Failure } from '#ui/notices/Failure.tsx';
import { NoTitles } from '../kit/NoTitles.tsx';
import { WatchShareDialog } from '../kit/WatchShareDialog.tsx';
import { filterWatchLibrary } from '../library/filterWatchLibrary.ts';
import { getLibraryOptions, reuseTitles } from '../library/useWatchLibrary.ts';
import { WatchLibraryFilters } from '../library/WatchLibraryFilters.tsx';
import { WatchLibraryGrid } from '../library/WatchLibraryGrid.tsx';
import { WatchProgressTracker } from '../tracker/WatchProgressTracker.tsx';
import { useStableCallback } from '../useStableCallback.ts';
import { WATCH_FAILED, watchApi } from '../watchApi.ts';
import type { WatchFilters } from '../watchOptions.ts';
import { getListMessage } from '../watchTexts.ts';
import { CollectionForm } from './CollectionForm.tsx';
import { CollectionHead } from './CollectionHead.tsx';
import styles from './collection.module.css';
import { ManualTitleForm } from './ManualTitleForm.tsx';
import { SavedTitleCard } from './SavedTitleCard.tsx';
import { deleteCollection, enableLink, removeTitle, WatchConfirm } from './WatchConfirm.tsx';

type CollectionViewProps = {
  id: Opaque;
  /** An earlier version, shown until the latest one has loaded. */
  known: WatchCollection | undefined;
  /** The title whose progress tracker opens together with the collection. */
  trackedId?: Opaque;
  filters: WatchFilters;
  onFilter(filters: WatchFilters): void;
  onCreate(): void;
  onLeave(): void;
  /**
   * Runs as part of the confirmed deletion, whose dialog stays busy until this promise settles.
   */
  onDeleted(): Promise<void>;
  onDiscover(): void;
};

/**
 * One value for all dialogs, so two of them can't be open together. The confirm variant carries
 * its own texts and action, the others are only a name and take their data from the collection.
 */
type Opened = { readonly dialog: 'edit' | 'add' | 'share' } | { readonly confirm: WatchConfirm };

export function CollectionView(props: CollectionViewProps) {
  const { id, known, filters, onFilter, onCreate, onLeave, onDiscover } = props;
  const source = getLibraryOptions({ load: () => watchApi.list(id), merge: reuseTitles, cached: known });
  const { data: collection, error, reload, replace } = useLoaded(`${id}`, source);
  // The prop is only the starting value. After that the cards, the head and the tracker's onClose
  // set the id here, and a later change of the prop has no effect.
  const [trackedId, setTrackedId] = useState(props.trackedId);
  const [opened, setOpened] = useState<Opened>();
  const { isBusyWith, outcome, setOutcome, run } = useAction();

  // Runs a request and puts the collection it answers with in place of the loaded one. The request
  // comes as a function so that it starts inside run, which is given the text for a failure. The
  // second argument tells which title is affected: markWatched passes the entry's id, while
  // revoking the link and loading genres pass nothing.
  const change = (action: () => Promise<WatchCollection>, changed?: string) =>
    run({ errorText: WATCH_FAILED, changed }, async () => replace(await action()));
  // The spread comes first so that finished replaces the entry's old status. A watching entry is
  // sent with its other fields as they are.
  const markWatched = (entry: WatchEntry) =>
    change(() => watchApi.progress(id, { ...entry, status: 'finished' }), `${entry.id}`);
  // Cards aren't rendered again when the collection is renamed, so this reads the name on click.
  const askToRemove = useStableCallback((entry: WatchEntry) => {
    // The request to remove a title hands back no collection, so reload is what brings the shorter
    // list.
    if (collection) setOpened({ confirm: removeTitle(collection, entry, reload) });
  });
  const render = useStableCallback((entry: WatchEntry) => (
    <SavedTitleCard
      entry={entry}
      onTrack={() => setTrackedId(entry.id)}
      onWatched={() => markWatched(entry)}
      onRemove={() => askToRemove(entry)}
    />
  ));

  // A loading error wins over the text of the last action, and an empty error falls through to
  // that text.
  const failure = error || outcome?.text;
  // Clears the action's text before loading again. Without this, the failure box would stay after
  // a successful reload, because failure also reads outcome.
  const retry = () => {
    setOutcome(null);
    return reload();
  };
  // Looked up again on each render, so the tracker gets the replaced entry after a save and
  // disappears once the title is gone. An id given before the collection has loaded matches
  // nothing yet, and the tracker opens when the entries arrive.
  const tracked = collection?.entries.find(entry => entry.id === trackedId);
  return (
    <>
      <div className={styles.tools}>
        <Button data-back kind="quiet" size="small" onClick={onLeave}>
          <ArrowLeft className="icon-small" />
          All my collections
        </Button>
        <Button kind="quiet" size="small" onClick={onCreate}>
          <Plus className="icon-small" />
          New collection
        </Button>
      </div>
      {failure && (
        <div className={styles.failure}>
          <Failure text={failure} action="Retry" onRetry={retry} />
        </div>
      )}
      {!collection && !failure && <p role="status">Loading collection...</p>}
      {collection && (
        <>
          <CollectionHead
            collection={collection}
            busy={isBusyWith('')}
            onAdd={() => setOpened({ dialog: 'add' })}
            onDiscover={onDiscover}
            onTrack={entry => setTrackedId(entry.id)}
            onEdit={() => setOpened({ dialog: 'edit' })}
            onShare={() => setOpened({ dialog: 'share' })}
            onEnable={() => setOpened({ confirm: enableLink(collection, replace) })}
            onRevoke={() => change(() => watchApi.update(collection, { shared: false }))}
            onDelete={() => setOpened({ confirm: deleteCollection(collection, props.onDeleted) })}
            onLoadGenres={() => change(() => watchApi.refreshGenres(id))}
          />
          <WatchLibraryFilters
            entries={collection.entries}
            value={filters}
            onChange={onFilter}
            label="Collection"
            status
          />
          <WatchLibraryGrid entries={collection.entries} filters={filters} render={render} />
          {collection.entries.length === 0 ? (
            <EmptyHint
              emoji="🍿"
              text="No titles yet. Use Add title for a manual entry, or Browse Discover for catalog titles."
            />
          ) : (
            filterWatchLibrary(collection.entries, filters).length === 0 && (
              <NoTitles
                emoji="🔎"
                title="No matching titles"
                text="Change or reset your filters to see more of your collection."
              />
            )
          )}
        </>
      )}
      {collection && tracked && (
        <WatchProgressTracker
          key={tracked.id}
          collectionId={id}
          entry={tracked}
          onSaved={replace}
          onClose={() => setTrackedId(undefined)}
        />
      )}
      {collection && opened && (
        <OpenedDialog
          opened={opened}
          collection={collection}
          onAdded={reload}
          onEdited={replace}
          onClose={() => setOpened(undefined)}
        />
      )}
    </>
  );
}

type OpenedDialogProps = {
  opened: Opened;
  collection: WatchCollection;
  onAdded(): Promise<void>;
  onEdited(changed: WatchCollection): void;
  onClose(): void;
};

/**
 * Picks the dialog for the opened value. The confirm case returns first, which leaves only the
 * named dialogs for the switch.
 */
function OpenedDialog({ opened, collection, onAdded, onEdited, onClose }: OpenedDialogProps) {
  if ('confirm' in opened) return <WatchConfirm confirm={opened.confirm} onClose={onClose} />;
  const { id, name, shareToken } = collection;
  switch (opened.dialog) {
    case 'add':
      return <ManualTitleForm collectionId={id} onAdded={onAdded} onClose={onClose} />;
    case 'edit':
      return (
        <CollectionForm
          title="Edit collection"
          existing={collection}
          onSave={texts => watchApi.update(collection, texts)}
          onSaved={changed => {
            onEdited(changed);
            onClose();
          }}
          onClose={onClose}
        />
      );
    case 'share':
      // Without a token there is no link to share, so the falsy value is returned and nothing is
      // rendered.
      return shareToken && <WatchShareDialog content={getListMessage(name, shareToken)} onClose={onClose} />;
  }
}
