import { ArrowLeft, ArrowRight, X } from 'lucide-react';
import { type DragEvent, useEffect, useLayoutEffect, useRef, useState } from 'react';
import type { PhotoPin } from '#contract/places/denLayout.ts';
import { useAction } from '#core/actions/useAction.ts';
import { createQueue, wait } from '#core/async.ts';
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

type Dragged = { readonly at: number; readonly pin: PhotoPin };

const REORDERING = { errorText: 'Could not reorder the photos.' };

/**
 * Returns the current position of a dragged photo, since the board may change during the drag. Below 0
 * if the photo was removed.
 */
function findCurrentIndex(pins: readonly PhotoPin[], { at, pin }: Dragged): number {
  const isSamePhoto = (other?: PhotoPin) => other?.imageUrl === pin.imageUrl && other.caption === pin.caption;
  return isSamePhoto(pins[at]) ? at : pins.findIndex(isSamePhoto);
}

export default function PhotoBoardViewer({ pins, owner, onClose, onMove }: PhotoBoardViewerProps) {
  const panel = useRef<HTMLElement>(null);
  useLayer(panel, { onClose, focusFirst: 'header button' });
  const { outcome, run } = useAction();
  const [dragged, setDragged] = useState<Dragged | null>(null);
  const draggedAt = dragged ? findCurrentIndex(pins, dragged) : -1;
  const { grid, followed } = useFollowedArrow(pins);

  const [enqueue] = useState(createQueue);
  const latestPins = useRef(pins);
  useEffect(() => {
    latestPins.current = pins;
  }, [pins]);

  /**
   * Moves a photo once all earlier moves are done. Looks up the photo's current position, which an
   * earlier move may have changed.
   */
  async function move(from: number, to: number) {
    const pin = pins[from];
    if (!onMove || !pin || to < 0 || to >= pins.length || to === from) return;
    await enqueue(async () => {
      const at = findCurrentIndex(latestPins.current, { at: from, pin });
      if (at >= 0 && at !== to) await run(REORDERING, () => onMove(at, to));
      // Lets the board update before the next move.
      await wait(0);
    });
  }
  const step = (from: number, way: Followed['way']) => () => {
    const to = way === 'later' ? from + 1 : from - 1;
    followed.current = { to, way };
    void move(from, to);
  };
  const drag = (pin: PhotoPin, at: number) => ({
    draggable: owner,
    onDragStart({ dataTransfer }: DragEvent) {
      dataTransfer.effectAllowed = 'move';
      dataTransfer.setData('text/plain', String(at));
      setDragged({ at, pin });
    },
    onDragOver(event: DragEvent) {
      if (draggedAt >= 0) event.preventDefault();
    },
    onDrop(event: DragEvent) {
      event.preventDefault();
      setDragged(null);
      if (draggedAt >= 0) void move(draggedAt, at);
    },
    onDragEnd: () => setDragged(null),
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
              {...drag(pin, index)}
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

function useFollowedArrow(pins: readonly PhotoPin[]) {
  const grid = useRef<HTMLUListElement>(null);
  const followed = useRef<Followed>(undefined);
  // biome-ignore lint/correctness/useExhaustiveDependencies: runs after each change of the order
  useLayoutEffect(() => {
    const { to = -1, way } = followed.current ?? {};
    followed.current = undefined;
    const arrows = [...(grid.current?.children[to]?.querySelectorAll('button') ?? [])].slice(1);
    // The first and the last photo have only one enabled arrow.
    const enabled = arrows.filter(({ disabled }) => !disabled);
    (enabled.find(({ dataset }) => dataset.way === way) ?? enabled[0])?.focus();
  }, [pins]);
  return { grid, followed };
}
