/*
 * Adds the actions of a saved title to its card: tracking, marking as watched, details and
 * removal. Clicks are handed to the parent, except for the details, which open through the shared
 * watch target.
 */
import { Check, Share2, Trash2 } from 'lucide-react';
import type { WatchEntry } from '#contract/library/watch.ts';
import { useWatchTarget } from '#core/navigation/watchTarget.ts';
import { Button } from '#ui/controls/Button.tsx';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { EntryCard } from '../library/EntryCard.tsx';
import styles from './collection.module.css';

type SavedTitleCardProps = {
  entry: WatchEntry;
  onTrack(): void;
  onWatched(): void;
  onRemove(): void;
};

export function SavedTitleCard({ entry, onTrack, onWatched, onRemove }: SavedTitleCardProps) {
  const { kind, tmdbId, status } = entry;
  // Finished titles have no Mark watched button, and titles whose tmdbId is null have no details
  // to open. The target store is read at the click, so the card doesn't subscribe to it.
  return (
    <EntryCard entry={entry}>
      <Button size="small" kind={status === 'watching' ? 'warm' : undefined} onClick={onTrack}>
        Track progress
      </Button>
      {status !== 'finished' && (
        <IconButton label="Mark watched" onClick={onWatched}>
          <Check />
        </IconButton>
      )}
      {tmdbId !== null && (
        <IconButton
          label="Details / share title"
          onClick={() => useWatchTarget.getState().open({ type: 'title', kind, id: tmdbId })}
        >
          <Share2 />
        </IconButton>
      )}
      <IconButton label="Remove" className={styles.remove} onClick={onRemove}>
        <Trash2 />
      </IconButton>
    </EntryCard>
  );
}
