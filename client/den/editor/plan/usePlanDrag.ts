import { type PointerEvent, type RefObject, useCallback, useLayoutEffect, useRef } from 'react';
import type { DenLayout } from '#contract/places/denLayout.ts';
import { DEN_CATALOG } from '#rules/den/furniture/catalog.ts';
import { denPendant } from '#rules/den/room/pendant.ts';
import { denHalfSize } from '#rules/den/room/size.ts';
import type { FloorPoint } from '#rules/rooms/floor.ts';
import type { EditResult, Selection } from '../editing/edit.ts';
import { useDenEditor } from '../editing/editorContext.ts';
import { moveItem } from '../editing/itemEdits.ts';
import { movePendant, moveTv } from '../editing/roomEdits.ts';
import { planPoint } from './planPoint.ts';

/** Minimum distance in pixels before a press becomes a drag. */
const DRAG_PX = 4;

/**
 * Returns the middle of a free-standing piece or the lamp, which stay at the same distance from the pointer during a drag.
 * Null for things on a wall, which follow the pointer to the nearest wall.
 */
function getMiddle(den: DenLayout, what: Selection): FloorPoint | null {
  if (what.kind === 'pendant') return denPendant(den);
  const item = what.kind === 'item' ? den.items[what.index] : undefined;
  return item && !DEN_CATALOG[item.type].wall ? item : null;
}

function moveSelection(den: DenLayout, what: Selection, point: FloorPoint): EditResult {
  switch (what.kind) {
    case 'item':
      return moveItem(den, what.index, point);
    case 'tv':
      return moveTv(den, point);
    case 'pendant':
      return movePendant(den, point);
    case 'wall':
      return null;
  }
}

type Held = {
  readonly what: Selection;
  readonly pointerId: number;
  readonly clientX: number;
  readonly clientY: number;
  /** Offset from the pointer to the middle of the held piece. */
  readonly offset: FloorPoint;
  /** Where the top of the plan was on the screen when the press started. */
  readonly top: number;
  isMoving: boolean;
};

/** Selects what the user presses on the plan, and moves it with the pointer. */
export function usePlanDrag(plan: RefObject<SVGSVGElement | null>) {
  const editor = useDenEditor();
  const held = useRef<Held | null>(null);

  const hold = useCallback(
    (what: Selection, event: PointerEvent) => {
      if (event.button !== 0 || !plan.current) return;
      const { pointerId, clientX, clientY } = event;
      const { den } = editor.useDenEditorState.getState().history;
      const box = plan.current.getBoundingClientRect();
      const pressed = planPoint(event, box, 2 * denHalfSize(den));
      const middle = getMiddle(den, what) ?? pressed;
      const offset = { x: middle.x - pressed.x, z: middle.z - pressed.z };
      editor.select(what);
      held.current = { what, pointerId, clientX, clientY, offset, top: box.top, isMoving: false };
      // Keeps following the pointer outside the plan, until release.
      plan.current.setPointerCapture(pointerId);
    },
    [editor, plan],
  );

  // The press may close something above the plan. Keeps the plan from moving up under the pointer until release.
  useLayoutEffect(() => {
    if (!held.current || !plan.current) return;
    const shift = held.current.top - plan.current.getBoundingClientRect().top;
    if (shift > 1 && !held.current.isMoving) plan.current.style.marginTop = `${shift}px`;
  });

  const drag = (event: PointerEvent) => {
    const now = held.current;
    const box = plan.current?.getBoundingClientRect();
    if (!box || now?.pointerId !== event.pointerId) return;
    // A key may have deleted the piece or undone a change in the meantime. Its index then belongs to another piece.
    if (editor.useDenEditorState.getState().selection !== now.what) return release();
    now.isMoving ||= Math.hypot(event.clientX - now.clientX, event.clientY - now.clientY) >= DRAG_PX;
    if (!now.isMoving) return;
    editor.apply(
      den => {
        const { x, z } = planPoint(event, box, 2 * denHalfSize(den));
        return moveSelection(den, now.what, { x: x + now.offset.x, z: z + now.offset.z });
      },
      { drag: now },
    );
  };

  const release = () => {
    held.current = null;
    plan.current?.style.removeProperty('margin-top');
  };
  return { hold, drag, release };
}
