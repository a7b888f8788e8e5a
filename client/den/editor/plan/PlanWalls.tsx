/*
 * Draws a den's windows and walls as SVG shapes, along with a preview of the wall being drawn.
 * Room positions are metres from the middle of the room, so each shape needs half the room's size
 * to convert them with `toPlan`. Walls also take input: a pointer press goes to `onHold`, while
 * Enter and Space select the wall through the editor context.
 */
import type { DenLayout, DenWall } from '#contract/places/denLayout.ts';
import { denHalfSize } from '#rules/den/room/size.ts';
import { wallLength } from '#rules/den/room/walls.ts';
import { denWindows, type WindowInWall, wallToPlan } from '#rules/den/room/windows.ts';
import type { FloorPoint } from '#rules/rooms/floor.ts';
import { joinClasses } from '#ui/joinClasses.ts';
import { useDenEditor } from '../editing/editorContext.ts';
import { constrainWallEnd, type WallTool } from '../editing/wallEdits.ts';
import { getDragProps, type OnHold } from './dragProps.ts';
import styles from './plan.module.css';
import { planScale, toPlan } from './planPoint.ts';

/**
 * In units of the plan, not metres.
 */
const WINDOW_DEPTH = 5;

/** Returns the bar that shows a window on the inside of an outer wall. */
function getWindowBar({ wall, x, w }: WindowInWall, half: number) {
  const middle = wallToPlan(wall, x, half);
  const length = w * planScale;
  // SVG rectangles start at a corner, so half the length is taken off the middle. With a half size
  // of 6, a window 2 m wide at 1 m starts at 154 - 22 = 132.
  const along = (at: number) => toPlan(half, at) - length / 2;
  // N and W lie on the plan's zero edges. The other two walls lie on the far edge, where the bar
  // must start its own depth earlier to stay inside: 264 - 5 = 259 for a half size of 6.
  const across = wall === 'N' || wall === 'W' ? 0 : toPlan(half, half) - WINDOW_DEPTH;
  return wall === 'N' || wall === 'S'
    ? { x: along(middle.x), y: across, width: length, height: WINDOW_DEPTH }
    : { x: across, y: along(middle.z), width: WINDOW_DEPTH, height: length };
}

/**
 * `selected` counts in the order that `denWindows` returns.
 */
export function PlanWindows({ den, selected }: { den: DenLayout; selected: number | null }) {
  const half = denHalfSize(den);
  return (
    <g className={styles.windows}>
      {denWindows(den).map((window, index) => (
        <rect
          key={`${window.wall}${window.x}`}
          className={index === selected ? styles.selected : undefined}
          {...getWindowBar(window, half)}
          rx={1}
        />
      ))}
    </g>
  );
}

/**
 * The room's z axis runs down the plan, so it becomes y.
 */
const getLine = ({ x1, z1, x2, z2 }: DenWall, half: number) => ({
  x1: toPlan(half, x1),
  y1: toPlan(half, z1),
  x2: toPlan(half, x2),
  y2: toPlan(half, z2),
});

type PlanWallsProps = {
  readonly den: DenLayout;
  readonly selected: number | null;
  /** True on the walls tab only. On the other tabs, the walls would be too many stops for the Tab key. */
  readonly hasKeys: boolean;
  readonly onHold: OnHold;
};

/**
 * The group sets `tabIndex` after spreading `getDragProps`, which replaces the 0 from there. In
 * the other order, the walls would be Tab stops on every tab. A selected wall passes no `--wall`
 * colour to the stylesheet.
 */
export function PlanWalls({ den, selected, hasKeys, onHold }: PlanWallsProps) {
  const { select: onSelect } = useDenEditor();
  const half = denHalfSize(den);
  return (
    <g className={styles.walls}>
      {den.walls?.map((wall, index) => {
        const line = getLine(wall, half);
        const label = `${wall.door ? 'Doorway' : 'Wall'} · ${wallLength(wall)} m`;
        const isSelected = index === selected;
        return (
          <g
            // biome-ignore lint/suspicious/noArrayIndexKey: two walls can be equal, and they have no state
            key={index}
            {...getDragProps({ what: { kind: 'wall', index }, label, isSelected, onHold, onSelect })}
            tabIndex={hasKeys ? 0 : -1}
            className={joinClasses(isSelected && styles.selected)}
            style={{ '--wall': isSelected ? undefined : wall.color }}
            data-tip={label}
          >
            <line className={styles.reach} {...line} />
            <line className={joinClasses(styles.wall, wall.door === true && styles.doorway)} {...line} />
          </g>
        );
      })}
    </g>
  );
}

type DrawnWallProps = {
  readonly den: DenLayout;
  readonly tool: WallTool;
  readonly start: FloorPoint;
  /** The grid point that the user is aiming at. Null if there is none. */
  readonly towards: FloorPoint | null;
};

/** The wall or doorway that the next press would add. */
export function DrawnWall({ den, tool, start, towards }: DrawnWallProps) {
  const half = denHalfSize(den);
  // Without a point to aim at, `end`, `wall` and `line` are all null and only the circle at the
  // start is drawn. A wall of length 0 gets no length label.
  const end = towards && constrainWallEnd(den, start, towards, tool);
  const wall = end && { x1: start.x, z1: start.z, x2: end.x, z2: end.z };
  const line = wall && getLine(wall, half);
  return (
    <g className={styles.drawn}>
      {line && <line {...line} />}
      <circle cx={toPlan(half, start.x)} cy={toPlan(half, start.z)} r={4} />
      {line && wallLength(wall) > 0 && (
        <text x={(line.x1 + line.x2) / 2} y={(line.y1 + line.y2) / 2 - 6}>
          {wallLength(wall)} m
        </text>
      )}
    </g>
  );
}
