/*
 * Draws a row of thumbnails that works both in the details sheet and in the full viewer. Passing
 * `current` switches it to the viewer's behaviour: that item is marked, scrolled into view, and
 * the labels name the items instead of offering to open them. A click reports the item's index,
 * and the parent decides what to show.
 */
import { Play } from 'lucide-react';
import { useEffect, useRef } from 'react';
import { Shelf } from '#ui/rows/Shelf.tsx';
import type { MediaItem } from './mediaItems.ts';
import styles from './strip.module.css';

type MediaStripProps = {
  items: readonly MediaItem[];
  /** Index of the item that the viewer shows. Undefined outside the viewer. */
  current?: number;
  onOpen(position: number): void;
};

/** Thumbnails of all trailers and screenshots. */
export function MediaStrip({ items, current, onOpen }: MediaStripProps) {
  // Attached to the current thumbnail alone, so it is null outside the viewer and the effect then
  // does nothing.
  const shown = useRef<HTMLButtonElement>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: scrolls whenever `current` changes
  useEffect(() => {
    // `nearest` scrolls no further than needed, so a thumbnail that is already in view doesn't
    // move.
    shown.current?.scrollIntoView({ block: 'nearest', inline: 'nearest' });
  }, [current]);
  // Comes after the hooks, because React needs them to run in the same order on every render.
  if (items.length === 0) return null;
  // Compared with undefined because 0 is a valid position, that of the first item.
  const isViewer = current !== undefined;
  return (
    <Shelf label="Trailers and screenshots" className={styles.strip}>
      {items.map((item, position) => (
        <button
          key={item.kind === 'trailer' ? item.hls + item.name : item.url}
          ref={position === current ? shown : undefined}
          type="button"
          aria-label={getLabel(item, isViewer)}
          title={item.kind === 'trailer' ? item.name : undefined}
          aria-current={position === current || undefined}
          onClick={() => onOpen(position)}
        >
          <img
            src={item.kind === 'trailer' ? item.thumb : item.url}
            alt=""
            loading="lazy"
            draggable={false}
          />
          {item.kind === 'trailer' && (
            <span>
              <Play className="icon-small" fill="currentColor" />
            </span>
          )}
        </button>
      ))}
    </Shelf>
  );
}

function getLabel(item: MediaItem, isViewer: boolean): string {
  if (item.kind === 'trailer') return isViewer ? `Trailer: ${item.name}` : `Play trailer: ${item.name}`;
  return isViewer ? `Screenshot ${item.number}` : `Open screenshot ${item.number}`;
}
