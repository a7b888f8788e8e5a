import { type KeyboardEvent, type PointerEvent, type ReactNode, useState } from 'react';
import { joinClasses } from '../joinClasses.ts';
import { getWidthAfterDrag, getWidthForKey, type PanelWidth } from './panelWidth.ts';
import './resizable.css';

type ResizablePanelProps = PanelWidth & {
  /** Used in texts such as "Resize members panel". */
  name: string;
  /** Called once after resizing, not while dragging. */
  onWidth(width: number): void;
  className?: string;
  children: ReactNode;
};

/** A column that can be resized at its inner edge by mouse, touch and keyboard. On phones, it fills the available width. */
export function ResizablePanel({ name, onWidth, className, children, ...panel }: ResizablePanelProps) {
  const { side, min, max, defaultWidth } = panel;
  const [drag, setDrag] = useState<{ startX: number; width: number }>();
  const width = drag?.width ?? panel.width;

  const onPointerDown = ({ button, currentTarget, pointerId, clientX }: PointerEvent) => {
    if (button !== 0) return;
    currentTarget.setPointerCapture(pointerId);
    setDrag({ startX: clientX, width: panel.width });
  };
  const onPointerMove = ({ clientX }: PointerEvent) => {
    if (drag) setDrag({ ...drag, width: getWidthAfterDrag(panel, clientX - drag.startX) });
  };
  const onPointerUp = () => {
    setDrag(undefined);
    if (drag && drag.width !== panel.width) onWidth(drag.width);
  };
  const onKeyDown = (event: KeyboardEvent) => {
    const next = getWidthForKey(panel, event);
    if (next === undefined) return;
    event.preventDefault();
    onWidth(next);
  };
  return (
    <div className={joinClasses('resizable', side, className)} style={{ '--w': `${width}px` }}>
      {children}
      {/* biome-ignore lint/a11y/useSemanticElements: an <hr> can't be dragged */}
      <div
        className={joinClasses('drag-handle', drag && 'drawn')}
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
        // If the drag is interrupted, the panel returns to its previous width.
        onLostPointerCapture={() => setDrag(undefined)}
        onDoubleClick={() => onWidth(defaultWidth)}
        onKeyDown={onKeyDown}
      />
    </div>
  );
}
