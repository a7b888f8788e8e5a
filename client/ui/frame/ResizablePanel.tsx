import { type KeyboardEvent, type PointerEvent, type ReactNode, useState } from 'react';
import { classes } from '../classes.ts';
import { type PanelWidth, widthAfterDrag, widthForKey } from './panelWidth.ts';
import './resizable.css';

type ResizablePanelProps = PanelWidth & {
  /** As in "Resize members panel". */
  name: string;
  /** Called once a new width is settled, not on the way to it. */
  onWidth(width: number): void;
  className?: string;
  children: ReactNode;
};

/** A column whose inner edge can be drawn by mouse, finger and keyboard. On phones it is as wide as its place. */
export function ResizablePanel({ name, onWidth, className, children, ...panel }: ResizablePanelProps) {
  const { side, min, max, usual } = panel;
  const [drag, setDrag] = useState<{ startX: number; width: number }>();
  const width = drag?.width ?? panel.width;

  const onPointerDown = ({ button, currentTarget, pointerId, clientX }: PointerEvent) => {
    if (button !== 0) return;
    currentTarget.setPointerCapture(pointerId);
    setDrag({ startX: clientX, width: panel.width });
  };
  const onPointerMove = ({ clientX }: PointerEvent) => {
    if (drag) setDrag({ ...drag, width: widthAfterDrag(panel, clientX - drag.startX) });
  };
  const onPointerUp = () => {
    setDrag(undefined);
    if (drag && drag.width !== panel.width) onWidth(drag.width);
  };
  const onKeyDown = (event: KeyboardEvent) => {
    const next = widthForKey(panel, event);
    if (next === undefined) return;
    event.preventDefault();
    onWidth(next);
  };
  return (
    <div className={classes('resizable', side, className)} style={{ '--w': `${width}px` }}>
      {children}
      {/* biome-ignore lint/a11y/useSemanticElements: a rule cannot be moved */}
      <div
        className={classes('drag-handle', drag && 'drawn')}
        role="separator"
        tabIndex={0}
        aria-orientation="vertical"
        aria-label={`Resize ${name} panel`}
        aria-valuenow={width}
        aria-valuemin={min}
        aria-valuemax={max}
        data-tip="Drag to resize, use arrow keys, or double-click to reset"
        onPointerDown={onPointerDown}
        onPointerMove={onPointerMove}
        onPointerUp={onPointerUp}
        // Taken away in the middle, the panel goes back to what it was.
        onLostPointerCapture={() => setDrag(undefined)}
        onDoubleClick={() => onWidth(usual)}
        onKeyDown={onKeyDown}
      />
    </div>
  );
}
