/*
 * Shows the photos of a board in a dialog and lets the owner reorder them by dragging or with
 * arrow buttons. Both ways end in `move`, which hands the two positions to `onMove`. The viewer
 * keeps no order of its own: the list changes only when new `pins` arrive from the parent. An
 * arrow press also leaves a note in a ref, which a layout effect reads after that change to put
 * the focus back on the moved photo.
 */
import { ArrowLeft, ArrowRight, X } from 'lucide-react';
import { type DragEvent, useLayoutEffect, useRef, useState } from 'react';
import type { PhotoPin } from '#contract/places/denLayout.ts';
import { useAction } from '#core/actions/useAction.ts';
import { openDialog } from '#core/navigation/screens.ts';
import { getMediaUrl } from '#core/platform/origins.ts';
import { formatCount } from '#core/text/format.ts';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { useLayer } from '#ui/layers/useLayer.ts';
import { EmptyHint } from '#ui/notices/EmptyHint.tsx';
import { NoteLine } from '#ui/notices/NoteLine.tsx';
import { PinThumbnail } from '../../PinThumbnail.tsx';
import styles from './board.module.css';

type PhotoBoardViewerProps = {
  /** Photos in their order on the board. */
  readonly pins: readonly PhotoPin[];
  /** True if the user can change the order. */
  readonly owner: boolean;
  onClose(): void;
  /** Only for the owner. Resolves once the new order is saved. */
  onMove?(from: number, to: number): Promise<void>;
};

export default function PhotoBoardViewer({ pins, owner, onClose, onMove }: PhotoBoardViewerProps) {
  const panel = useRef<HTMLElement>(null);
  // The selector matches the close button, the only button in the header.
  useLayer(panel, { onClose, focusFirst: 'header button' });
  const { outcome, run } = useAction();
  const [draggedAt, setDraggedAt] = useState<number | null>(null);
  const { grid, followed } = useFollowedArrow(pins);

  // Positions are zero-based indexes in `pins`. Nothing is sent without `onMove`, or when a photo
  // is dropped on its own place.
  function move(from: number, to: number) {
    if (onMove && to !== from)
      void run({ errorText: 'Could not reorder the photos.' }, () => onMove(from, to));
  }
  // Returns a click handler. For the photo at index 2, 'later' gives 3 and 'earlier' gives 1. The
  // target stays within the list because the outward arrows of the first and last photo are
  // disabled.
  const step = (from: number, way: Followed['way']) => () => {
    const to = way === 'later' ? from + 1 : from - 1;
    // Must be noted before the move, so that it is there when the new `pins` are rendered.
    followed.current = { to, way };
    move(from, to);
  };
  // Drag handlers for the list item at index `at`, which is the source in `onDragStart` and the
  // target in `onDrop`.
  const drag = (at: number) => ({
    draggable: owner,
    onDragStart({ dataTransfer }: DragEvent) {
      dataTransfer.effectAllowed = 'move';
      // Some browsers start a drag only if it carries data. The drop doesn't read this text, but
      // takes the source from `draggedAt`.
      dataTransfer.setData('text/plain', String(at));
      setDraggedAt(at);
    },
    onDragOver(event: DragEvent) {
      // Cancelling this event is what allows a drop. Files or text dragged in from elsewhere leave
      // `draggedAt` null, so the list doesn't accept them.
      if (draggedAt !== null) event.preventDefault();
    },
    onDrop(event: DragEvent) {
      event.preventDefault();
      setDraggedAt(null);
      // Still the value from this render, although the state was just reset. Dropping photo 0 on
      // photo 2 calls `move(0, 2)`.
      if (draggedAt !== null) move(draggedAt, at);
    },
    // Also runs when the drag is cancelled or ends outside the list, where no `onDrop` would clear
    // the mark.
    onDragEnd: () => setDraggedAt(null),
  });

  return (
    <section ref={panel} className={`float ${styles.board}`} role="dialog" aria-label="Photo board">
      <header>
        <div className="grow">
          <h2 className="heading">Photo board</h2>
          <small>{formatCount(pins.length, 'pinned photo')}</small>
        </div>
        <IconButton label="Close photo board" onClick={onClose}>
          <X />
        </IconButton>
      </header>
      <div className={`scroll ${styles.cork}`}>
        {pins.length === 0 && (
          <div className={styles.empty}>
            <EmptyHint
              emoji="📌"
              text={`No photos on this board yet.${owner ? ' Open Decorate, select the board and add photos.' : ''}`}
            />
          </div>
        )}
        <ul ref={grid}>
          {pins.map((pin, index) => (
            <li
              // biome-ignore lint/suspicious/noArrayIndexKey: a board can show the same photo twice
              key={`${index} ${pin.imageUrl}`}
              data-dragged={index === draggedAt || undefined}
              {...drag(index)}
            >
              <Photo pin={pin} number={index + 1} />
              {owner && (
                <div className={styles.order}>
                  <IconButton
                    label={`Move photo ${index + 1} earlier`}
                    data-way="earlier"
                    disabled={index === 0}
                    onClick={step(index, 'earlier')}
                  >
                    <ArrowLeft className="icon-small" />
                  </IconButton>
                  <small>{index + 1}</small>
                  <IconButton
                    label={`Move photo ${index + 1} later`}
                    data-way="later"
                    disabled={index === pins.length - 1}
                    onClick={step(index, 'later')}
                  >
                    <ArrowRight className="icon-small" />
                  </IconButton>
                </div>
              )}
            </li>
          ))}
        </ul>
      </div>
      {outcome && <NoteLine {...outcome} />}
      {owner && pins.length > 1 && (
        <p className="hint">Drag photos or use the arrows to change their order on the board.</p>
      )}
    </section>
  );
}

type PhotoProps = { readonly pin: PhotoPin; readonly number: number };

function Photo({ pin, number }: PhotoProps) {
  // An empty caption also falls back to the number, so the button and the opened viewer have a
  // name. `number` counts from 1.
  const name = pin.caption || `Photo ${number}`;
  return (
    <button
      type="button"
      className={styles.photo}
      aria-label={`View photo: ${name}`}
      onClick={() => openDialog('photoViewer', { url: getMediaUrl(pin.imageUrl), name })}
    >
      <PinThumbnail pin={pin} size={228} />
      {pin.caption && <span className="truncate">{pin.caption}</span>}
    </button>
  );
}

/** The arrow button to focus after a move, so that the user can move the same photo further. */
type Followed = { readonly to: number; readonly way: 'earlier' | 'later' };

/**
 * Item keys contain the index, so a move usually recreates the moved item and the focused arrow
 * disappears with it. The caller writes `followed` before a move, and the effect uses it once the
 * list shows the new order.
 */
function useFollowedArrow(pins: readonly PhotoPin[]) {
  const grid = useRef<HTMLUListElement>(null);
  const followed = useRef<Followed>(undefined);
  // biome-ignore lint/correctness/useExhaustiveDependencies: runs after each change of the order
  useLayoutEffect(() => {
    // Without a noted move, as on first render, index -1 matches no item and the focus stays where
    // it is.
    const { to = -1, way } = followed.current ?? {};
    // Cleared at once, so that a later change of `pins` from elsewhere doesn't take the focus.
    followed.current = undefined;
    // The first button of an item opens the photo, so only the ones after it are arrows.
    const arrows = [...(grid.current?.children[to]?.querySelectorAll('button') ?? [])].slice(1);
    // The first and the last photo have only one enabled arrow.
    const enabled = arrows.filter(({ disabled }) => !disabled);
    // Prefers the same direction. A photo moved later from index 1 to 2 in a list of three is now
    // last, so its 'earlier' arrow gets the focus instead.
    (enabled.find(({ dataset }) => dataset.way === way) ?? enabled[0])?.focus();
  }, [pins]);
  return { grid, followed };
}
