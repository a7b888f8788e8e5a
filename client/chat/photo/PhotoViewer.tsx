/*
 * Shows one photo over the page, where it can be zoomed, moved, copied, downloaded or opened. Zoom
 * and offset live together in the `view` state: keys, wheel, double click, buttons and the
 * handlers of `useGrip` change it, and the image's transform draws it. Keys arrive through
 * `useLayer`, wheel events through a listener that an effect attaches. If the image fails to load,
 * a message with a retry button takes its place.
 */
import { Copy, Download, ExternalLink, Minus, Plus, X } from 'lucide-react';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import type { ScreenProps } from '#core/navigation/screens.ts';
import { copyImageToClipboard } from '#parts/pictures/copyImage.ts';
import { Button } from '#ui/controls/Button.tsx';
import { IconButton, IconLink } from '#ui/controls/IconButton.tsx';
import { GlassBar } from '#ui/glass/Glass.tsx';
import { Overlay } from '#ui/layers/Overlay.tsx';
import { useLayer } from '#ui/layers/useLayer.ts';
import { downloadMedia } from './downloadMedia.ts';
import styles from './photo.module.css';
import { getOffsetFromMiddle, useGrip } from './useGrip.ts';
import {
  getZoomAfterWheel,
  type PhotoView,
  WHOLE,
  ZOOM_MAX,
  ZOOM_MIN,
  ZOOM_STEP,
  zoomAt,
  zoomTo,
} from './zoom.ts';

/** Zoom after a double click. */
const CLOSE_UP = 2.5;

type PhotoViewerProps = ScreenProps['photoViewer'];

export default function PhotoViewer({ url, name, onClose }: PhotoViewerProps) {
  // This is the whole dialog, which receives keys and wheel events. `stage` is the area around the
  // photo, from whose middle the pointer's position is measured.
  const viewer = useRef<HTMLDivElement>(null);
  const stage = useRef<HTMLDivElement>(null);
  const [view, setView] = useState<PhotoView>(WHOLE);
  const [isMissing, setMissing] = useState(false);
  const { isHeld, handlers } = useGrip({ stage, view, onView: setView });

  // Starts from the latest state, not the rendered one, so that quick steps add up.
  const zoomBy = (step: number) => setView(now => zoomTo(now, now.zoom + step));
  const reset = () => setView(WHOLE);
  // On many keyboards `=` and `_` share keys with `+` and `-`, so zooming works with or without
  // Shift.
  const keys: Partial<Record<string, () => void>> = {
    '+': () => zoomBy(ZOOM_STEP),
    '=': () => zoomBy(ZOOM_STEP),
    '-': () => zoomBy(-ZOOM_STEP),
    _: () => zoomBy(-ZOOM_STEP),
    '0': reset,
  };
  useLayer(viewer, {
    onClose,
    focusFirst: 'button',
    onKey(event) {
      // Keys meant for the photo must not reach anything behind it.
      event.stopPropagation();
      // Combinations with Ctrl or Command keep their meaning in the browser, such as zooming the
      // page.
      const act = event.ctrlKey || event.metaKey ? undefined : keys[event.key];
      if (!act) return;
      event.preventDefault();
      act();
    },
  });

  const zoomByWheel = useEffectEvent((event: WheelEvent) => {
    event.preventDefault();
    if (!stage.current) return;
    // Measured before the state update, because React may run the updater later.
    const point = getOffsetFromMiddle(stage.current, event);
    setView(now => zoomAt(now, getZoomAfterWheel(now.zoom, event), point));
  });
  // The empty list attaches the listener once. `zoomByWheel` is an effect event, so it needn't be
  // a dependency.
  useEffect(() => {
    const element = viewer.current;
    // React's own listener is passive, so it can't stop the browser from zooming the whole page.
    element?.addEventListener('wheel', zoomByWheel, { passive: false });
    return () => element?.removeEventListener('wheel', zoomByWheel);
  }, []);

  // `Retry` only clears `isMissing`: this mounts a new `img`, which requests the photo again. A
  // double click returns from any enlarged view to the whole photo, and otherwise zooms to 2.5.
  // `data-held` and `data-zoomed` fall back to `undefined`, because React would write `false` into
  // the page as text and a selector for the attribute would still match.
  return (
    <Overlay>
      <div
        ref={viewer}
        className={styles.viewer}
        role="dialog"
        aria-modal="true"
        aria-label={name || 'Photo viewer'}
      >
        <div className={styles.backdrop} onClick={onClose} aria-hidden="true" />
        <IconButton
          label="Close photo"
          data-tip="Close (Esc)"
          className={`glass ${styles.close}`}
          onClick={onClose}
        >
          <X />
        </IconButton>
        <div ref={stage} className={styles.stage}>
          {isMissing ? (
            <p className={styles.missing} role="alert">
              Could not load this photo. <Button onClick={() => setMissing(false)}>Retry</Button>
            </p>
          ) : (
            <img
              src={url}
              alt={name}
              draggable={false}
              data-held={isHeld || undefined}
              data-zoomed={view.zoom > ZOOM_MIN || undefined}
              style={{ transform: `translate(${view.x}px, ${view.y}px) scale(${view.zoom})` }}
              {...handlers}
              onDoubleClick={() => setView(view.zoom > ZOOM_MIN ? WHOLE : zoomTo(view, CLOSE_UP))}
              onError={() => setMissing(true)}
            />
          )}
        </div>
        <GlassBar label="Photo" className={styles.tools}>
          <IconButton
            label="Zoom out (−)"
            disabled={view.zoom <= ZOOM_MIN}
            onClick={() => zoomBy(-ZOOM_STEP)}
          >
            <Minus />
          </IconButton>
          <IconButton label="Reset zoom (0)" className={styles.percent} onClick={reset}>
            {Math.round(view.zoom * 100)}%
          </IconButton>
          <IconButton label="Zoom in (+)" disabled={view.zoom >= ZOOM_MAX} onClick={() => zoomBy(ZOOM_STEP)}>
            <Plus />
          </IconButton>
          <hr />
          <IconButton label="Copy image" onClick={() => void copyImageToClipboard(url)}>
            <Copy />
          </IconButton>
          <IconButton label="Download image" onClick={() => void downloadMedia(url, name)}>
            <Download />
          </IconButton>
          <IconLink label="Open original" href={url}>
            <ExternalLink />
          </IconLink>
        </GlassBar>
      </div>
    </Overlay>
  );
}
