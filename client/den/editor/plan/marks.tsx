/*
 * Draws the marks that lie over the plan: the landing place of a new piece, the start of a new
 * wall and the name of the selected piece. The first two pass the pointer's position through the
 * placement or grid rules before drawing, so they show the adjusted position.
 */
import type { DenItemType, DenLayout } from '#contract/places/denLayout.ts';
import { DEN_CATALOG } from '#rules/den/furniture/catalog.ts';
import { placeDenItem } from '#rules/den/placement/placeDenItem.ts';
import { turnedFootprint } from '#rules/den/placement/quarterTurns.ts';
import { denHalfSize } from '#rules/den/room/size.ts';
import type { FloorPoint } from '#rules/rooms/floor.ts';
import { useEditedDen, useSelectedItem } from '../editing/editorContext.ts';
import { snapToGrid } from '../editing/wallEdits.ts';
import styles from './plan.module.css';
import { planScale, toPlan } from './planPoint.ts';

/** Shows where the piece in hand would land. */
export function Ghost({ den, type, at }: { den: DenLayout; type: DenItemType; at: FloorPoint }) {
  // Placement may change the rotation as well as the position, so the footprint below uses the
  // returned `rot`, not the 0 passed in.
  const { x, z, rot } = placeDenItem(den, { type, ...at, rot: 0 });
  const half = denHalfSize(den);
  const [width, height] = turnedFootprint(DEN_CATALOG[type], rot);
  return (
    <rect
      className={styles.ghost}
      x={toPlan(half, x - width / 2)}
      y={toPlan(half, z - height / 2)}
      width={width * planScale}
      height={height * planScale}
      rx={3}
    />
  );
}

/** Shows where a wall would start. */
export function Aim({ den, at }: { den: DenLayout; at: FloorPoint }) {
  const { x, z } = snapToGrid(den, at);
  const half = denHalfSize(den);
  return (
    <g className={styles.drawn}>
      <circle cx={toPlan(half, x)} cy={toPlan(half, z)} r={4} />
    </g>
  );
}

/** Shows the name of the selected piece above it, or below it if there is no room above. */
export function SelectedName() {
  const selected = useSelectedItem();
  const half = denHalfSize(useEditedDen());
  // Comes after both hooks, because React needs the same hooks on every render.
  if (!selected) return null;
  const { type, x, z, rot } = selected.item;
  const { label } = DEN_CATALOG[type];
  // Larger rooms have more plan units, so the label grows with them: 1 for a half size of 6, 1.5
  // for 9.
  const scale = half / 6;
  const units = 2 * half * planScale;
  const [, depth] = turnedFootprint(DEN_CATALOG[type], rot);
  // Estimates the width from the number of characters, without measuring the text. Ten characters
  // at scale 1 give 56 + 14 = 70.
  const width = (label.length * 5.6 + 14) * scale;
  // Keeps the label 2 units inside both sides. With 264 units and a width of 70, the middle stays
  // between 37 and 227.
  const middle = Math.min(units - width / 2 - 2, Math.max(width / 2 + 2, toPlan(half, x)));
  const above = toPlan(half, z - depth / 2) - 5 * scale;
  // The box starts 11 units above the baseline, so 13 leaves a small margin at the top. At scale
  // 1, a piece whose top edge is at 0 gives -5, and the name moves below it.
  const baseline = above < 13 * scale ? toPlan(half, z + depth / 2) + 16 * scale : above;
  return (
    <g className={styles.name}>
      <rect
        x={middle - width / 2}
        y={baseline - 11 * scale}
        width={width}
        height={15 * scale}
        rx={5 * scale}
      />
      <text x={middle} y={baseline}>
        {label}
      </text>
    </g>
  );
}
