import { GripVertical } from 'lucide-react';
import {
  type KeyboardEvent,
  type PointerEvent,
  type ReactNode,
  useEffectEvent,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import { IconButton } from '../../controls/IconButton.tsx';
import { getReachedSlot, getRowDistance, getRowShift, type Slot } from './reorder.ts';
import './reorderList.css';

type ReorderListProps<Item> = {
  /** Accessible name of the list, such as "Channels". */
  label: string;
  items: readonly Item[];
  getId(item: Item): string;
  /** Returns the name that screen readers read out when the item moves. */
  getName(item: Item): string;
  /** Called once, when an item is dropped at a new position. Show the new order immediately: `moveItem` returns it. */
  onMove(from: number, to: number): void;
  /** Replaces the dots of the handle, such as with the item's picture. */
  grip?(item: Item): ReactNode;
  /** Renders a row with the handle that moves it. */
  children(item: Item, handle: ReactNode): ReactNode;
};

type Lifted = {
  id: string;
  from: number;
  to: number;
  slots: readonly Slot[];
  /**
   * Distance from the top of the list to the pointer when the row was picked up. Missing if the row is moved by keyboard.
   */
  heldAt?: number;
};

/** The list starts to scroll when the pointer is this close to its edge. */
const EDGE_PX = 44;

/**
 * A list that the user can reorder. Rows are dragged by their handle with mouse or finger, or picked up and dropped
 * with Space and moved with the arrow keys. The order of the elements doesn't change until the row is dropped, so
 * the handle keeps the focus.
 */
export function ReorderList<Item>(props: ReorderListProps<Item>) {
  const { label, items, getId, getName, onMove, grip, children } = props;
  const list = useRef<HTMLUListElement>(null);
  const pointerY = useRef(0);
  const [lifted, setLifted] = useState<Lifted>();
  const [announcement, setAnnouncement] = useState('');
  const dropped = useRef<{ row: Element; top: number }>(undefined);

  // If someone else has changed the list since the row was picked up, the measured positions are outdated.
  const liftedItem = lifted && items[lifted.from];
  const isCurrent =
    liftedItem !== undefined && getId(liftedItem) === lifted?.id && items.length === lifted.slots.length;
  if (lifted && !isCurrent) setLifted(undefined);

  const getPositionText = (to: number) => `Position ${to + 1} of ${items.length}.`;

  const lift = (from: number, pointer?: number) => {
    const rows = [...(list.current?.children ?? [])].filter(row => row instanceof HTMLElement);
    const slots = rows.map(row => ({ top: row.offsetTop, bottom: row.offsetTop + row.offsetHeight }));
    const item = items[from];
    if (!item || !list.current) return;
    const heldAt = pointer === undefined ? undefined : pointer - list.current.getBoundingClientRect().top;
    setLifted({ id: getId(item), from, to: from, slots, heldAt });
    if (pointer === undefined)
      setAnnouncement(
        `Picked up ${getName(item)}. ${getPositionText(from)} Use the arrow keys to move it, Space to drop it, Escape to cancel.`,
      );
  };
  const drop = () => {
    if (!lifted) return;
    const { from, to } = lifted;
    const row = list.current?.children[from];
    if (row) dropped.current = { row, top: row.getBoundingClientRect().top };
    setLifted(undefined);
    setAnnouncement(`Dropped. ${getPositionText(to)}`);
    if (to !== from) onMove(from, to);
  };
  const cancelMove = () => {
    setLifted(undefined);
    setAnnouncement('Move cancelled.');
  };

  // Animates the row from where it was dropped to its new position.
  useLayoutEffect(() => {
    const { row, top } = dropped.current ?? {};
    dropped.current = undefined;
    if (!row || top === undefined || document.documentElement.dataset.motion === 'reduce') return;
    const glide = [{ transform: `translateY(${top - row.getBoundingClientRect().top}px)` }, {}];
    row.animate(glide, { duration: 190, easing: 'cubic-bezier(0.2, 0.8, 0.2, 1)' });
  });

  const followPointer = useEffectEvent((row: HTMLElement, scroller: Element | undefined) => {
    if (lifted?.heldAt === undefined || !list.current) return;
    if (scroller) scroller.scrollTop += getScrollSpeed(pointerY.current, scroller.getBoundingClientRect());
    const dragged = pointerY.current - list.current.getBoundingClientRect().top - lifted.heldAt;
    row.style.transform = `translateY(${dragged}px)`;
    const to = getReachedSlot(lifted.slots, lifted.from, dragged);
    if (to !== lifted.to) setLifted({ ...lifted, to });
  });
  const isDragged = lifted?.heldAt !== undefined;
  const draggedFrom = isDragged ? lifted?.from : undefined;
  useLayoutEffect(() => {
    const row = list.current?.children[draggedFrom ?? -1];
    if (!(row instanceof HTMLElement)) return;
    const scroller = findScroller(row);
    // Runs every frame, because the list can scroll under a resting pointer.
    let frame = requestAnimationFrame(function follow() {
      followPointer(row, scroller);
      frame = requestAnimationFrame(follow);
    });
    return () => {
      cancelAnimationFrame(frame);
      row.style.transform = '';
    };
  }, [draggedFrom]);

  const handleKey = (event: KeyboardEvent) => {
    if (!lifted) return;
    const last = items.length - 1;
    const steps: Partial<Record<string, number>> = {
      ArrowUp: Math.max(0, lifted.to - 1),
      ArrowDown: Math.min(last, lifted.to + 1),
      Home: 0,
      End: last,
    };
    const to = steps[event.key];
    if (to === undefined && event.key !== 'Escape') return;
    event.preventDefault();
    if (to === undefined) return cancelMove();
    setLifted({ ...lifted, to });
    setAnnouncement(getPositionText(to));
  };
  const renderHandle = (item: Item, index: number) => (
    <IconButton
      label={`Move ${getName(item)}`}
      className="handle"
      aria-pressed={lifted?.id === getId(item)}
      disabled={items.length < 2}
      onPointerDown={(event: PointerEvent<HTMLButtonElement>) => {
        if (event.button !== 0) return;
        event.currentTarget.setPointerCapture(event.pointerId);
        pointerY.current = event.clientY;
        lift(index, event.clientY);
      }}
      onPointerMove={event => {
        pointerY.current = event.clientY;
      }}
      onPointerUp={() => isDragged && drop()}
      onPointerCancel={cancelMove}
      // Clicks without a pointer come from the keyboard or a screen reader.
      onClick={({ detail }) => {
        if (detail === 0) lifted ? drop() : lift(index);
      }}
      onKeyDown={handleKey}
      onBlur={() => lifted && !isDragged && cancelMove()}
    >
      {grip?.(item) ?? <GripVertical />}
    </IconButton>
  );
  const getTransform = (index: number) => {
    if (!lifted) return undefined;
    const { slots, from, to } = lifted;
    if (index !== from) return `translateY(${getRowShift(slots, from, to, index)}px)`;
    // The dragged row is moved every frame, without React.
    return isDragged ? undefined : `translateY(${getRowDistance(slots, from, to)}px)`;
  };
  return (
    <>
      <ul ref={list} className="reorder" aria-label={label} data-moving={lifted ? true : undefined}>
        {items.map((item, index) => (
          <li
            key={getId(item)}
            className={lifted?.from === index ? 'lifted' : undefined}
            style={{ transform: getTransform(index) }}
          >
            {children(item, renderHandle(item, index))}
          </li>
        ))}
      </ul>
      <span className="visually-hidden" role="status">
        {announcement}
      </span>
    </>
  );
}

function findScroller(element: Element): Element | undefined {
  for (let parent = element.parentElement; parent; parent = parent.parentElement) {
    if (parent.scrollHeight > parent.clientHeight && /auto|scroll/.test(getComputedStyle(parent).overflowY))
      return parent;
  }
  return undefined;
}

/** Returns how many pixels to scroll in this frame. The closer the pointer is to the edge, the faster. */
function getScrollSpeed(y: number, { top, bottom }: DOMRect): number {
  const above = Math.max(0, top + EDGE_PX - y);
  const below = Math.max(0, y - (bottom - EDGE_PX));
  return (Math.min(below, EDGE_PX) - Math.min(above, EDGE_PX)) / 4;
}
