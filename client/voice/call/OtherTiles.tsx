import { type PointerEvent, type ReactNode, useEffect, useRef, useState } from 'react';
import { GlassButton } from '#ui/glass/Glass.tsx';
import type { Point } from '#ui/layers/placement.ts';
import { OthersToggle } from '../stage/OthersToggle.tsx';
import styles from './callScreen.module.css';
import { getNearestCorner } from './floatingRect.ts';

type OtherTilesProps = {
  count: number;
  isPhone: boolean;
  onShowAll(): void;
  children: ReactNode;
};

const DRAG_AFTER_PX = 6;

/** Returns how far the bars reach into the call, including the phone's safe areas. */
function getBarHeights(stage: Element) {
  const { top, bottom } = stage.getBoundingClientRect();
  const header = stage.querySelector(`.${styles.top}`)?.getBoundingClientRect();
  const footer = stage.querySelector(`.${styles.foot}`)?.getBoundingClientRect();
  return { top: header ? header.bottom - top : 0, bottom: footer ? bottom - footer.top : 0 };
}

/** Moves the tiles with the pointer until it is released. They stay there or, with `snap`, move to the nearest corner. */
function dragTiles(press: PointerEvent<HTMLDivElement>, snap: boolean, drag: AbortController): void {
  const { button, target, currentTarget: tiles, clientX: fromX, clientY: fromY } = press;
  const area = tiles.offsetParent;
  if (button !== 0 || !area || (target instanceof Element && target.closest(`.${styles.toggles}`))) return;
  const box = tiles.getBoundingClientRect();
  const origin = area.getBoundingClientRect();
  const grip = { x: fromX - box.left + origin.left, y: fromY - box.top + origin.top };
  let hasMoved = false;

  /** Changes the element directly, so that nothing renders while dragging. */
  const put = ({ x, y }: Point) => {
    const left = Math.max(0, Math.min(x, area.clientWidth - tiles.offsetWidth));
    const top = Math.max(0, Math.min(y, area.clientHeight - tiles.offsetHeight));
    Object.assign(tiles.style, { left: `${left}px`, top: `${top}px`, right: 'auto', bottom: 'auto' });
  };
  const move = ({ pointerId, clientX, clientY }: globalThis.PointerEvent) => {
    if (!hasMoved) {
      const distance = Math.abs(clientX - fromX) + Math.abs(clientY - fromY);
      if (distance < DRAG_AFTER_PX) return;
      hasMoved = true;
      delete tiles.dataset.snapping;
      // Capture the pointer, so that releasing it doesn't press a tile.
      tiles.setPointerCapture(pointerId);
    }
    put({ x: clientX - grip.x, y: clientY - grip.y });
  };
  const handleRelease = () => {
    drag.abort();
    if (!hasMoved || !snap) return;
    const { offsetLeft: x, offsetTop: y, offsetWidth: width, offsetHeight: height } = tiles;
    const size = { width: area.clientWidth, height: area.clientHeight };
    const corner = getNearestCorner({ x, y, width, height }, size, getBarHeights(area));
    tiles.dataset.snapping = '';
    tiles.style.justifyItems = corner.x + width / 2 < size.width / 2 ? 'start' : 'end';
    put(corner);
  };
  // Listen on the window, because a fast pointer leaves the tiles with its first move.
  const { signal } = drag;
  window.addEventListener('pointermove', move, { signal });
  window.addEventListener('pointerup', handleRelease, { signal });
  window.addEventListener('pointercancel', handleRelease, { signal });
}

/** The small tiles in front of the focused one. They can be moved to where they hide nothing. */
export function OtherTiles({ count, isPhone, onShowAll, children }: OtherTilesProps) {
  const [isHidden, setIsHidden] = useState(false);
  const row = useRef<HTMLDivElement>(null);
  const dragging = useRef<AbortController>(undefined);

  useEffect(() => {
    // Forget where the tiles were dragged to, because that may now be outside the call.
    const forget = () => row.current?.removeAttribute('style');
    window.addEventListener('resize', forget);
    return () => {
      window.removeEventListener('resize', forget);
      dragging.current?.abort();
    };
  }, []);

  const startDrag = (press: PointerEvent<HTMLDivElement>) => {
    dragging.current?.abort();
    dragging.current = new AbortController();
    dragTiles(press, isPhone, dragging.current);
  };
  return (
    <div ref={row} className={styles.others} onPointerDown={startDrag}>
      <div className={styles.toggles} data-chrome>
        {isPhone && (
          <GlassButton data-tip="Show everyone side by side" onClick={onShowAll}>
            Show all
          </GlassButton>
        )}
        <OthersToggle count={count} isHidden={isHidden} onToggle={() => setIsHidden(!isHidden)} />
      </div>
      {!isHidden && <div className={styles.row}>{children}</div>}
    </div>
  );
}
