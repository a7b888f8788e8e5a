import { type ReactNode, useState } from 'react';
import type { WatchEntry } from '#contract/library/watch.ts';
import type { Opaque } from '#contract/opaque.ts';
import { useAction } from '#core/actions/useAction.ts';
import type { WatchLibrary } from '../library/useWatchLibrary.ts';
import { WatchProgressTracker } from '../tracker/WatchProgressTracker.tsx';
import { WATCH_FAILED } from '../watchApi.ts';
import { type TitleToSave, useSaveTarget } from './useSaveTarget.ts';

type Tracked = { readonly collectionId: Opaque; readonly entry: WatchEntry };

const NOT_LOADED_TEXT =
  'Saved title could not be loaded for episode tracking. Reopen the title and try again.';

/**
 * For the dialogs of titles and shared collections. Saves titles, shows the outcome, and tracks the
 * progress of a saved title.
 */
export function useSaving(library: WatchLibrary) {
  const target = useSaveTarget();
  const { busy, outcome, setOutcome, run } = useAction();
  const [tracked, setTracked] = useState<Tracked>();

  /** Runs an action that returns the text to show on success. */
  const act = (action: () => Promise<string>, changed?: string) =>
    run({ errorText: WATCH_FAILED, changed }, action);
  const save = (title: TitleToSave, track = false) => {
    const store = async () => {
      const { collectionId, entry, wasSaved } = await target.save(title);
      if (track && !entry) throw new Error(NOT_LOADED_TEXT);
      if (track && entry) setTracked({ collectionId, entry });
      return wasSaved
        ? `“${title.title}” is already in this collection. Your progress is unchanged.`
        : `Saved “${title.title}” to your collection.`;
    };
    return act(store, `${title.kind} ${title.tmdbId} ${title.title}`);
  };

  let tracker: ReactNode = null;
  if (tracked) {
    const { collectionId, entry } = tracked;
    const collection = library.collections.find(({ id }) => id === collectionId);
    tracker = (
      <WatchProgressTracker
        collectionId={collectionId}
        entry={collection?.entries.find(({ id }) => id === entry.id) ?? entry}
        onSaved={() => void library.reload()}
        onClose={() => {
          setTracked(undefined);
          // Remove the last result: "Your progress is unchanged" would be wrong after the user has tracked something.
          setOutcome(null);
        }}
      />
    );
  }
  return { target, busy, outcome, act, save, tracker };
}
