/*
 * Draws the den as an SVG seen from above and turns pointer and key events into editor actions.
 * With a tool in hand, the mouse or the arrow keys set an aim, which is drawn as a preview, and a
 * press on the ground or Enter passes a point to `editor.pressPlan`. Pieces, walls and hanging
 * things report a press through `hold`, and the SVG then feeds `drag` and `release`, so a drag
 * goes on when the pointer leaves the piece. The den, tool and selection live in the editor; only
 * the aim is local state.
 */
import { type KeyboardEvent, type PointerEvent, useEffect, useRef, useState } from 'react';
import { isReducedMotion } from '#core/settings/motion.ts';
import { DEN_CATALOG } from '#rules/den/furniture/catalog.ts';
import { isKnownItem } from '#rules/den/furniture/itemFields.ts';
import { denHalfSize } from '#rules/den/room/size.ts';
import type { FloorPoint } from '#rules/rooms/floor.ts';
import { joinClasses } from '#ui/joinClasses.ts';
import { getPieceSymbol } from '../catalogue/pieceSymbols.tsx';
import { useDenEditor, useEditedDen } from '../editing/editorContext.ts';
import type { PlanTool } from '../editing/editorStore.ts';
import { snapToGrid } from '../editing/wallEdits.ts';
import { HangingThings } from './HangingThings.tsx';
import { Aim, Ghost, SelectedName } from './marks.tsx';
import { PlanItem } from './PlanItem.tsx';
import { DrawnWall, PlanWalls, PlanWindows } from './PlanWalls.tsx';
import styles from './plan.module.css';
import { planPoint, planScale } from './planPoint.ts';
import { ToolBanner } from './ToolBanner.tsx';
import { usePlanDrag } from './usePlanDrag.ts';

/**
 * The centre of the room is the origin, so coordinates run from minus half to plus half the room
 * size.
 */
const MIDDLE: FloorPoint = { x: 0, z: 0 };

/**
 * Steps in metres, one grid cell each. Up is negative z, as z grows downwards on the plan. Other
 * keys give undefined.
 */
const STEPS: Partial<Record<string, FloorPoint>> = {
  ArrowLeft: { x: -0.5, z: 0 },
  ArrowRight: { x: 0.5, z: 0 },
  ArrowUp: { x: 0, z: -0.5 },
  ArrowDown: { x: 0, z: 0.5 },
};

/**
 * For placing, the name is the type of the piece, so that switching from one piece to another also
 * counts as a new tool. Without a tool it is undefined.
 */
const getToolName = (tool: PlanTool | null) => (tool?.kind === 'place' ? tool.type : tool?.kind);

/** Shows the den from above. The user places and moves furniture and draws walls here. */
export function FloorPlan() {
  const editor = useDenEditor();
  const den = useEditedDen();
  const { selection, tool, tab, windowIndex } = editor.useDenEditorState();
  const plan = useRef<SVGSVGElement>(null);
  // The same `hold` is given to pieces, walls and hanging things, so they all share one drag.
  const { hold, drag, release } = usePlanDrag(plan);
  const toolName = getToolName(tool);
  const half = denHalfSize(den);

  // Where the tool would be used: under the mouse, or where the arrow keys moved it.
  const [aimed, setAimed] = useState<{ readonly at: FloorPoint; readonly toolName: string | undefined }>();
  // An aim counts only for the tool it was made with. After a switch of tool the old aim is
  // ignored at once, without an effect to clear it.
  const aim = aimed && tool && aimed.toolName === toolName ? aimed.at : null;
  const aimAt = (at: FloorPoint) => setAimed({ at, toolName });

  // Depends on the name and not on the tool object, so that a change within the same tool, such as
  // a new start point of a wall, does not scroll or move the focus again.
  useEffect(() => {
    // Read first, because the focus call below changes the active element.
    const { activeElement: opener } = document;
    if (!toolName || !plan.current) return;
    const { current: svg } = plan;
    svg.scrollIntoView({ block: 'nearest', behavior: isReducedMotion() ? 'instant' : 'smooth' });
    // If the user chose the tool by keyboard, moves the focus to the plan, and back when the tool is put away.
    if (!(opener instanceof HTMLElement && opener.matches('button:focus-visible'))) return;
    svg.focus({ preventScroll: true });
    // Runs when the tool changes or the plan is removed. It gives the focus back only if the plan
    // still has it, so that it does not pull the user away from something they have moved to
    // since.
    return () => {
      if (document.activeElement === svg) opener.focus({ preventScroll: true });
    };
  }, [toolName]);

  // Turns a pointer position into a point in the room. The box is measured on each event, as
  // scrolling and resizing move the plan on the screen.
  const pointAt = (event: PointerEvent) => {
    const box = plan.current?.getBoundingClientRect();
    return box ? planPoint(event, box, 2 * half) : MIDDLE;
  };
  const handleKey = (event: KeyboardEvent) => {
    // A key that something inside the plan has already handled must not move the tool as well.
    if (!tool || event.defaultPrevented) return;
    const step = STEPS[event.key];
    // Enter works even before the first arrow key, and then uses the middle of the room.
    if (event.key === 'Enter') editor.pressPlan(aim ?? MIDDLE);
    // A piece is selected once it is placed. From then on, the arrow keys move the piece instead of the tool.
    else if (step && !selection) {
      // Snaps before the step as well as after it, because an aim set by the mouse can lie between
      // grid points. The step then starts from a grid point.
      const { x, z } = snapToGrid(den, aim ?? MIDDLE);
      aimAt(snapToGrid(den, { x: x + step.x, z: z + step.z }));
    } else return;
    // Reached only for keys that were used here. Others return above and keep their normal effect,
    // so Tab still leaves the plan.
    event.preventDefault();
  };

  // Side of the square drawing in SVG units: the full room size in metres times the units per
  // metre.
  const units = 2 * half * planScale;
  return (
    <>
      {tool?.kind === 'place' && (
        <ToolBanner emoji={getPieceSymbol(tool.type)}>
          <b>Tap the plan</b> to place {DEN_CATALOG[tool.type].label.toLowerCase()}
        </ToolBanner>
      )}
      <svg
        ref={plan}
        className={joinClasses(
          styles.plan,
          tool !== null && styles.aiming,
          tool !== null && tool.kind !== 'place' && styles.drawing,
        )}
        viewBox={`0 0 ${units} ${units}`}
        // Keeps texts at the same size on screen in a large room.
        style={{ '--floor': den.floor, '--far': half / 6 }}
        role="application"
        aria-label="Den floor plan"
        // biome-ignore lint/a11y/noNoninteractiveTabindex: the arrow keys place and move furniture
        tabIndex={0}
        onPointerMove={event => {
          // Only a mouse can hover, so touch and pen set no aim here. Dragging is for every kind
          // of pointer.
          if (tool && event.pointerType === 'mouse') aimAt(pointAt(event));
          drag(event);
        }}
        onPointerUp={release}
        onPointerCancel={release}
        onPointerLeave={() => setAimed(undefined)}
        onKeyDown={handleKey}
      >
        <Ground units={units} onPress={event => editor.pressPlan(pointAt(event))} />
        <PlanWindows den={den} selected={tab === 'walls' ? windowIndex : null} />
        <PlanWalls
          den={den}
          selected={selection?.kind === 'wall' ? selection.index : null}
          hasKeys={tab === 'walls' && !tool}
          onHold={hold}
        />
        <g className={styles.items}>
          {den.items.map(
            (item, index) =>
              isKnownItem(item) && (
                <PlanItem
                  // biome-ignore lint/suspicious/noArrayIndexKey: pieces are identified by their position
                  key={index}
                  item={item}
                  index={index}
                  half={half}
                  isSelected={selection?.kind === 'item' && selection.index === index}
                  onHold={hold}
                />
              ),
          )}
        </g>
        <HangingThings den={den} selected={selection?.kind} onHold={hold} />
        <SelectedName />
        {aim && tool?.kind === 'place' && <Ghost den={den} type={tool.type} at={aim} />}
        {tool && tool.kind !== 'place' && tool.start && (
          <DrawnWall den={den} tool={tool.kind} start={tool.start} towards={aim && snapToGrid(den, aim)} />
        )}
        {tool && tool.kind !== 'place' && !tool.start && aim && <Aim den={den} at={aim} />}
      </svg>
      <Legend />
    </>
  );
}

/** The floor, with a grid line every half metre. */
function Ground({ units, onPress }: { units: number; onPress: (event: PointerEvent) => void }) {
  // Half a metre in SVG units, the same distance as one arrow key step.
  const cell = planScale / 2;
  // Leaves out the lines on the two outer edges. With `half` at 3 the room is 6 metres wide, which
  // makes 12 cells and 11 lines between them. Each distance is used for both a vertical and a
  // horizontal line, as the plan is square.
  const lines = Array.from({ length: units / cell - 1 }, (_, index) => (index + 1) * cell);
  return (
    <>
      <rect
        className={styles.ground}
        width={units}
        height={units}
        onPointerDown={event => event.button === 0 && onPress(event)}
      />
      <path className={styles.grid} d={lines.map(at => `M${at} 0V${units}M0 ${at}H${units}`).join('')} />
    </>
  );
}

/**
 * Explains the marks on the plan. `data-sign` tells the kinds of entry apart for styling.
 */
const Legend = () => (
  <p className={styles.legend}>
    <span data-sign="front">Dot = front</span>
    <span data-sign="window">Windows</span>
    <span data-sign="wall">Walls</span>
    <span data-sign="grid">0.5 m grid</span>
    <span>📺 Drag the TV to move it</span>
  </p>
);
