import { type PointerEvent, type ReactNode, useEffect, useRef, useState } from 'react';
import { GlassButton } from '#ui/glass/Glass.tsx';
import type { Point } from '#ui/layers/placement.ts';
import { OthersToggle } from '../stage/OthersToggle.tsx';
import styles from './callScreen.module.css';
import { nearestCorner } from './floatingPlaces.ts';

type OtherTilesProps = {
  count: number;
  isPhone: boolean;
  onShowAll(): void;
  children: ReactNode;
};

const DRAG_AFTER_PX = 6;

/** How far the bars reach into the stage, with the phone's own edges. */
function barsOf(stage: Element) {
  const { top, bottom } = stage.getBoundingClientRect();
  const header = stage.querySelector(`.${styles.top}`)?.getBoundingClientRect();
  const footer = stage.querySelector(`.${styles.foot}`)?.getBoundingClientRect();
  return { top: header ? header.bottom - top : 0, bottom: footer ? bottom - footer.top : 0 };
}

/** Moves the tiles with the pointer until it lets go. There they stay, or go to the next corner if they `snap`. */
function dragTiles(press: PointerEvent<HTMLDivElement>, snap: boolean, drag: AbortController): void {
  const { button, target, currentTarget: tiles, clientX: fromX, clientY: fromY } = press;
  const area = tiles.offsetParent;
  if (button !== 0 || !area || (target instanceof Element && target.closest(`.${styles.toggles}`))) return;
  const box = tiles.getBoundingClientRect();
  const origin = area.getBoundingClientRect();
  const grip = { x: fromX - box.left + origin.left, y: fromY - box.top + origin.top };
  let hasMoved = false;

  /** Written to the element, so that nothing renders on the way. */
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
      // From now on letting go presses no tile.
      tiles.setPointerCapture(pointerId);
    }
    put({ x: clientX - grip.x, y: clientY - grip.y });
  };
  const letGo = () => {
    drag.abort();
    if (!hasMoved || !snap) return;
    const { offsetLeft: x, offsetTop: y, offsetWidth: width, offsetHeight: height } = tiles;
    const size = { width: area.clientWidth, height: area.clientHeight };
    const corner = nearestCorner({ x, y, width, height }, size, barsOf(area));
    tiles.dataset.snapping = '';
    tiles.style.justifyItems = corner.x + width / 2 < size.width / 2 ? 'start' : 'end';
    put(corner);
  };
  // On the window, since a quick hand is out of the tiles with its first move.
  const { signal } = drag;
  window.addEventListener('pointermove', move, { signal });
  window.addEventListener('pointerup', letGo, { signal });
  window.addEventListener('pointercancel', letGo, { signal });
}

/** The small tiles over the one in focus. They can be put wherever they hide nothing. */
export function OtherTiles({ count, isPhone, onShowAll, children }: OtherTilesProps) {
  const [isHidden, setIsHidden] = useState(false);
  const row = useRef<HTMLDivElement>(null);
  const dragging = useRef<AbortController>(undefined);

  useEffect(() => {
    // Where it was may be outside now.
    const forget = () => row.current?.removeAttribute('style');
    window.addEventListener('resize', forget);
    return () => {
      window.removeEventListener('resize', forget);
      dragging.current?.abort();
    };
  }, []);

  const beginDrag = (press: PointerEvent<HTMLDivElement>) => {
    dragging.current?.abort();
    dragging.current = new AbortController();
    dragTiles(press, isPhone, dragging.current);
  };
  return (
    <div ref={row} className={styles.others} onPointerDown={beginDrag}>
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
