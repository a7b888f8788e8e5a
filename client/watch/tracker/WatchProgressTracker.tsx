/*
 * Shows one library title in a modal and saves the user's edits through `watchApi`. The form holds
 * a draft on top of the newest known entry, and both ways of saving send that whole draft:
 * submitting closes the modal on success, while ticking episodes saves at once and leaves it open.
 * Each save stores the returned entry here and hands the collection to the parent. The episode
 * grid appears only for shows with a catalogue id.
 */
import { Check } from 'lucide-react';
import { useState } from 'react';
import type { WatchCollection, WatchEntry } from '#contract/library/watch.ts';
import { useAction } from '#core/actions/useAction.ts';
import { useEdit } from '#parts/forms/useEdit.ts';
import { Button } from '#ui/controls/Button.tsx';
import { WatchModal } from '../kit/WatchModal.tsx';
import { WATCH_FAILED, watchApi } from '../watchApi.ts';
import { EpisodeTracker } from './EpisodeTracker.tsx';
import { applyMarks, type EpisodeMarks, getTrackedEntry, MAX_EPISODES } from './episodes.ts';
import { ProgressFields } from './ProgressFields.tsx';
import styles from './tracker.module.css';

type WatchProgressTrackerProps = {
  collectionId: WatchCollection['id'];
  /** The latest version in the library. Another window may be changing it too. */
  entry: WatchEntry;
  onSaved(collection: WatchCollection): void;
  onClose(): void;
};

const NOT_LOADED_TEXT = 'Saved progress could not be loaded. Close and reopen the tracker to check it.';

/**
 * Edits the user's progress in a title, their rating and notes. Changed episodes are saved immediately, together with
 * everything else that the user has edited.
 */
export function WatchProgressTracker({ collectionId, entry, onSaved, onClose }: WatchProgressTrackerProps) {
  const { busy, outcome, setOutcome, run } = useAction();
  const [saved, setSaved] = useState(entry);
  // The later `updatedAt` wins, so a change from elsewhere replaces the local copy once it arrives
  // through `entry`. On a tie the copy from the last save stays.
  const newest = saved.updatedAt >= entry.updatedAt ? saved : entry;
  const form = useEdit(newest);
  const current = form.fields;
  const { kind, tmdbId, title } = current;
  // A show with a null `tmdbId` gets the compact form without the episode grid, just like a film.
  const isShow = kind === 'tv' && tmdbId !== null;

  const save = (edited: WatchEntry) =>
    run({ errorText: WATCH_FAILED }, () =>
      form.save(async () => {
        const collection = await watchApi.progress(collectionId, edited);
        const stored = collection.entries.find(({ id }) => id === entry.id);
        // Thrown before `setSaved` and `onSaved`, so neither this view nor the parent takes over a
        // collection that lacks the title.
        if (!stored) throw new Error(NOT_LOADED_TEXT);
        setSaved(stored);
        onSaved(collection);
        return 'Progress saved.';
      }),
    );
  const saveAndClose = async () => {
    // A falsy result from `save` keeps the modal open, with the user's edits still in the form.
    if (await save(current)) onClose();
  };
  const saveEpisodes = (pressed: readonly EpisodeMarks[]) => {
    // Applies the marks in order, so a later one wins for the same episode. A null list counts as
    // empty: marking episodes 1 and 2 of season 1 then gives two tracked episodes.
    const watched = pressed.reduce(applyMarks, current.watchedEpisodes ?? []);
    // Exactly `MAX_EPISODES` is still accepted. Above that nothing is sent, and the draft keeps
    // its previous episodes.
    if (watched.length <= MAX_EPISODES) void save(getTrackedEntry(current, watched));
    else setOutcome({ isError: true, text: `Track up to ${MAX_EPISODES} individual episodes per title.` });
  };
  return (
    <WatchModal
      label={`Track: ${title}`}
      overline={kind === 'tv' ? 'YOUR EPISODE JOURNEY' : 'YOUR WATCH PROGRESS'}
      hint={
        <>
          {isShow
            ? 'Tap episodes to toggle watched. Saves automatically.'
            : 'Keep your progress, rating and private notes together.'}
          {outcome?.isError && (
            <span className={styles.error} role="alert">
              {`${outcome.text} Try the action again, or reopen the tracker to check saved progress.`}
            </span>
          )}
        </>
      }
      status={
        <span className={styles.status} role="status">
          {busy && 'Saving progress...'}
          {outcome && !outcome.isError && (
            <>
              <Check className="icon-small" />
              {outcome.text}
            </>
          )}
        </span>
      }
      busy={busy}
      compact={!isShow}
      startsAtTop
      className={isShow ? styles.show : undefined}
      onClose={onClose}
      onSubmit={saveAndClose}
    >
      {isShow && (
        <div className={`scroll ${styles.left}`}>
          <EpisodeTracker tmdbId={tmdbId} entry={current} busy={busy} onChange={saveEpisodes} />
        </div>
      )}
      <div className={`scroll ${styles.form}`}>
        <ProgressFields
          entry={current}
          disabled={busy}
          onEdit={changed => {
            // Removes the last result, so that "Progress saved." doesn't stand beside edits that
            // aren't saved yet.
            setOutcome(null);
            form.edit(changed);
          }}
        />
        <Button type="submit" kind="primary" busy={busy && 'Saving...'}>
          Save progress
        </Button>
      </div>
    </WatchModal>
  );
}
