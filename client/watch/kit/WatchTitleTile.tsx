/*
 * Draws a catalogue title as a button with a poster, an optional badge and a line of facts. A
 * click passes the kind and ID to the useWatchTarget store. Both flags come from the parent, so
 * the tile doesn't look into the library.
 */
import { Check, Plus } from 'lucide-react';
import { memo } from 'react';
import type { WatchCatalogItem } from '#contract/library/watch.ts';
import { useWatchTarget } from '#core/navigation/watchTarget.ts';
import { formatScore, getKindText } from '../watchTexts.ts';
import styles from './tile.module.css';
import { WatchPoster } from './WatchPoster.tsx';

type WatchTitleTileProps = {
  title: WatchCatalogItem;
  /** True if the title is in the user's watch history. */
  watched: boolean;
  /** True if the title is in one of the user's collections. */
  saved: boolean;
};

/** A title in the catalogue. Opens its details. */
export const WatchTitleTile = memo(({ title: item, watched, saved }: WatchTitleTileProps) => {
  // Because of memo, the tile isn't rendered again while the item object and both flags stay the
  // same.
  const { kind, id, title, year, poster, score } = item;
  // Watched takes precedence over saved, so a title that is both gets one badge. A score of 0 is
  // left out instead of being shown as a rating. The store is read at the click, so the tile
  // doesn't subscribe to it.
  return (
    <button
      type="button"
      className={styles.tile}
      onClick={() => useWatchTarget.getState().open({ type: 'title', kind, id })}
    >
      <span className={styles.picture}>
        <WatchPoster poster={poster} title={title} />
        {(watched || saved) && (
          <span
            className={watched ? styles.watched : styles.saved}
            role="img"
            aria-label={watched ? 'Already watched' : 'In your collection'}
          >
            {watched ? <Check /> : <Plus />}
            {watched ? 'Watched' : 'Saved'}
          </span>
        )}
      </span>
      <b className="truncate" title={title}>
        {title}
      </b>
      <small>
        {[year || 'Date TBA', getKindText(kind), score > 0 && `${formatScore(score)}/10`]
          .filter(Boolean)
          .join(' · ')}
      </small>
    </button>
  );
});
