import { GripVertical } from 'lucide-react';
import { type ComponentProps, type KeyboardEvent, type PointerEvent, type RefObject, useRef } from 'react';
import { IconButton } from '../controls/IconButton.tsx';
import { joinClasses } from '../joinClasses.ts';
import { AT_POINT, keepInView, type Point } from './placement.ts';
import { usePlacement } from './usePlacement.ts';
import './movable.css';

type MovableBarProps = Omit<ComponentProps<'section'>, 'ref' | 'onPointerDown'> & {
  ref: RefObject<HTMLElement | null>;
  label: string;
  /** Top left corner. Until it is set, CSS positions the bar, by default in the lower right corner of the window. */
  at?: Point;
  onMove(at: Point): void;
  /** Called with the pressed element, unless the bar was dragged. The buttons in it handle their own presses. */
  onPress?(pressed: Element): void;
};

/** Smaller movements count as a press, because fingers aren't perfectly still. */
const DRIFT_PX = 5;
const STEP = 10;
const LARGE_STEP = 40;
const ARROWS: Partial<Record<string, Point>> = {
  ArrowLeft: { x: -1, y: 0 },
  ArrowRight: { x: 1, y: 0 },
  ArrowUp: { x: 0, y: -1 },
  ArrowDown: { x: 0, y: 1 },
};

/** A floating bar or small window that can be dragged, but not out of the window. */
export function MovableBar(props: MovableBarProps) {
  const { ref: bar, label, at = null, onMove, onPress, className, children, ...rest } = props;
  usePlacement(bar, at, AT_POINT);
  const drag = useRef<{
    pressed: Element;
    fromX: number;
    fromY: number;
    corner: Point;
    hasMoved: boolean;
  }>(undefined);

  const getCorner = (): Point => {
    const box = bar.current?.getBoundingClientRect();
    return { x: box?.left ?? 0, y: box?.top ?? 0 };
  };
  const moveIntoView = (corner: Point): Point => {
    const { offsetWidth = 0, offsetHeight = 0 } = bar.current ?? {};
    const view = { width: window.innerWidth, height: window.innerHeight };
    return keepInView(corner, { width: offsetWidth, height: offsetHeight }, view);
  };

  const onPointerDown = ({ button, target, currentTarget, pointerId, clientX, clientY }: PointerEvent) => {
    if (button !== 0 || !(target instanceof Element)) return;
    const control = target.closest('button, a, input, select, textarea');
    if (control && !control.matches('.movegrip')) return;
    currentTarget.setPointerCapture(pointerId);
    drag.current = {
      pressed: target,
      fromX: clientX,
      fromY: clientY,
      corner: getCorner(),
      hasMoved: false,
    };
  };
  const onPointerMove = ({ clientX, clientY }: PointerEvent) => {
    const activeDrag = drag.current;
    if (!activeDrag || !bar.current) return;
    const dx = clientX - activeDrag.fromX;
    const dy = clientY - activeDrag.fromY;
    activeDrag.hasMoved ||= Math.hypot(dx, dy) >= DRIFT_PX;
    if (!activeDrag.hasMoved) return;
    // Sets the style directly, so that dragging doesn't render the content again.
    const { x, y } = moveIntoView({ x: activeDrag.corner.x + dx, y: activeDrag.corner.y + dy });
    bar.current.style.setProperty('--x', `${x}px`);
    bar.current.style.setProperty('--y', `${y}px`);
  };
  const release = () => {
    const activeDrag = drag.current;
    drag.current = undefined;
    if (activeDrag?.hasMoved) onMove(getCorner());
    else if (activeDrag) onPress?.(activeDrag.pressed);
  };
  const onKeyDown = (event: KeyboardEvent) => {
    const arrow = ARROWS[event.key];
    if (!arrow) return;
    event.preventDefault();
    const step = event.shiftKey ? LARGE_STEP : STEP;
    const { x, y } = getCorner();
    onMove(moveIntoView({ x: x + arrow.x * step, y: y + arrow.y * step }));
  };
  return (
    <section
      {...rest}
      ref={bar}
      className={joinClasses('movable', className)}
      aria-label={label}
      onPointerDown={onPointerDown}
      onPointerMove={onPointerMove}
      onPointerUp={release}
      onPointerCancel={release}
    >
      <IconButton label={`Move ${label}`} data-tip={undefined} className="movegrip" onKeyDown={onKeyDown}>
        <GripVertical />
      </IconButton>
      {children}
    </section>
  );
}
