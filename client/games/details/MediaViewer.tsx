/*
 * Shows one media item in a modal layer and leaves the position to its parent. The arrow buttons
 * and arrow keys compute a wrapped index and pass it to `onPosition`, which the thumbnail strip
 * also receives, so the picture changes when the parent hands back a new `position`. Trailers go
 * to the player, other items to `Screenshot`. Both are keyed by their URL, so state from one item
 * never carries over to the next.
 */
import { ArrowLeft, ChevronLeft, ChevronRight } from 'lucide-react';
import { useRef, useState } from 'react';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { GlassButton } from '#ui/glass/Glass.tsx';
import { Overlay } from '#ui/layers/Overlay.tsx';
import { useLayer } from '#ui/layers/useLayer.ts';
import { MediaStrip } from './MediaStrip.tsx';
import { getLargeScreenshot, type MediaItem } from './mediaItems.ts';
import { TrailerPlayer } from './TrailerPlayer.tsx';
import styles from './viewer.module.css';

type MediaViewerProps = {
  name: string;
  items: readonly MediaItem[];
  position: number;
  onPosition(position: number): void;
  onYouTube(): void;
  onClose(): void;
};

/** Shows a game's trailers and screenshots one at a time, across the whole window. */
export function MediaViewer({ name, items, position, onPosition, onYouTube, onClose }: MediaViewerProps) {
  const viewer = useRef<HTMLDivElement>(null);
  const item = items[position];
  // The length is added because `%` keeps a negative sign in JavaScript. With 5 items, going back
  // from 0 gives (0 - 1 + 5) % 5 = 4, and going on from 4 gives (4 + 1 + 5) % 5 = 0.
  const go = (step: number) => onPosition((position + step + items.length) % items.length);
  useLayer(viewer, {
    onClose,
    focusFirst: 'button',
    onKey(event) {
      // Keys for the viewer must not reach anything behind it.
      event.stopPropagation();
      const step = { ArrowRight: 1, ArrowLeft: -1 }[event.key];
      // Other keys find no entry and stop here, so the browser still handles them as usual.
      if (!step) return;
      event.preventDefault();
      go(step);
    },
  });
  // A position outside the list, or an empty list, shows nothing. This has to come after
  // `useLayer`, because React needs the same hooks in each render.
  if (!item) return null;
  return (
    <Overlay>
      <div
        ref={viewer}
        className={`stage ${styles.viewer}`}
        role="dialog"
        aria-modal="true"
        aria-label={`${name} trailers and screenshots`}
      >
        <div className={styles.backdrop} onClick={onClose} aria-hidden="true" />
        <header>
          <GlassButton onClick={onClose}>
            <ArrowLeft className="icon-small" />
            <span className="truncate">Back to {name}</span>
          </GlassButton>
          <output>
            {item.kind === 'trailer' && 'Trailer · '}
            {position + 1} / {items.length}
          </output>
        </header>
        <figure>
          {item.kind === 'trailer' ? (
            <TrailerPlayer key={item.hls} src={item.hls} poster={item.thumb} onYouTube={onYouTube} />
          ) : (
            <Screenshot key={item.url} url={item.url} number={item.number} />
          )}
          {items.length > 1 && (
            <>
              <IconButton label="Previous" className={styles.back} onClick={() => go(-1)}>
                <ChevronLeft className="icon-large" />
              </IconButton>
              <IconButton label="Next" className={styles.on} onClick={() => go(1)}>
                <ChevronRight className="icon-large" />
              </IconButton>
            </>
          )}
        </figure>
        <MediaStrip items={items} current={position} onOpen={onPosition} />
      </div>
    </Overlay>
  );
}

/** Shows the large version, or the small one if the large one can't be loaded. */
function Screenshot({ url, number }: { url: string; number: number }) {
  // Set once the large version fails. If the small one fails too, setting it to true again changes
  // nothing, so there is no loop.
  const [isLargeMissing, setLargeMissing] = useState(false);
  return (
    <img
      src={isLargeMissing ? url : getLargeScreenshot(url)}
      alt={`Screenshot ${number}`}
      onError={() => setLargeMissing(true)}
    />
  );
}
