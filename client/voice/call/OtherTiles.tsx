import { type PointerEvent, type ReactNode, useEffect, useRef, useState } from 'react';
import { GlassButton } from '#ui/glass/Glass.tsx';
import type { Point } from '#ui/layers/placement.ts';
import styles from './callScreen.module.css';
import { nearestCorner } from './floatingPlaces.ts';

interface OtherTilesProps {
  count: number;
  isPhone: boolean;
  onShowAll(): void;
  children: ReactNode;
}

const DRAG_AFTER_PX = 6;

type Drag = { readonly start: Point; readonly grip: Point; hasMoved: boolean };

const heightOf = (stage: Element, selector: string) => stage.querySelector(selector)?.clientHeight ?? 0;

/** The small tiles over the one in focus. They can be put wherever they hide nothing. */
export function OtherTiles({ count, isPhone, onShowAll, children }: OtherTilesProps) {
  const [isHidden, setIsHidden] = useState(false);
  const row = useRef<HTMLDivElement>(null);
  const drag = useRef<Drag>(undefined);

  // Where it was may be outside now.
  useEffect(() => {
    const forget = () => row.current?.removeAttribute('style');
    window.addEventListener('resize', forget);
    return () => window.removeEventListener('resize', forget);
  }, []);

  /** Written to the element, so that nothing renders on the way. */
  const put = (element: HTMLElement, area: Element, { x, y }: Point) => {
    const left = Math.max(0, Math.min(x, area.clientWidth - element.offsetWidth));
    const top = Math.max(0, Math.min(y, area.clientHeight - element.offsetHeight));
    Object.assign(element.style, { left: `${left}px`, top: `${top}px`, right: 'auto', bottom: 'auto' });
  };
  const onPointerDown = (event: PointerEvent<HTMLDivElement>) => {
    const { button, target, currentTarget, clientX: x, clientY: y } = event;
    if (button !== 0 || (target instanceof Element && target.closest(`.${styles.toggles}`))) return;
    const box = currentTarget.getBoundingClientRect();
    drag.current = { start: { x, y }, grip: { x: x - box.left, y: y - box.top }, hasMoved: false };
  };
  const onPointerMove = ({ currentTarget, pointerId, clientX, clientY }: PointerEvent<HTMLDivElement>) => {
    const held = drag.current;
    const area = currentTarget.offsetParent;
    if (!held || !area) return;
    if (!held.hasMoved) {
      const distance = Math.abs(clientX - held.start.x) + Math.abs(clientY - held.start.y);
      if (distance < DRAG_AFTER_PX) return;
      held.hasMoved = true;
      delete currentTarget.dataset.snapping;
      currentTarget.setPointerCapture(pointerId);
    }
    const origin = area.getBoundingClientRect();
    put(currentTarget, area, {
      x: clientX - held.grip.x - origin.left,
      y: clientY - held.grip.y - origin.top,
    });
  };
  const letGo = ({ currentTarget }: PointerEvent<HTMLDivElement>) => {
    const held = drag.current;
    const area = currentTarget.offsetParent;
    drag.current = undefined;
    if (!held?.hasMoved || !area || !isPhone) return;
    const { offsetLeft: x, offsetTop: y, offsetWidth: width, offsetHeight: height } = currentTarget;
    const bars = {
      top: heightOf(area, `.${styles.top}`),
      bottom: heightOf(area, `.${styles.foot}`),
    };
    currentTarget.dataset.snapping = '';
    put(
      currentTarget,
      area,
      nearestCorner({ x, y, width, height }, { width: area.clientWidth, height: area.clientHeight }, bars),
    );
  };
  return (
    <div
      ref={row}
      className={styles.others}
      onPointerDown={onPointerDown}
      onPointerMove={onPointerMove}
      onPointerUp={letGo}
      onPointerCancel={letGo}
    >
      <div className={styles.toggles} data-chrome>
        {isPhone && (
          <GlassButton data-tip="Show everyone side by side" onClick={onShowAll}>
            Show all
          </GlassButton>
        )}
        <GlassButton
          data-tip={isHidden ? 'Show other participants' : 'Hide other participants'}
          aria-expanded={!isHidden}
          onClick={() => setIsHidden(!isHidden)}
        >
          {isHidden ? `Show ${count} ${count === 1 ? 'other' : 'others'}` : 'Hide'}
        </GlassButton>
      </div>
      {!isHidden && <div className={styles.row}>{children}</div>}
    </div>
  );
}
