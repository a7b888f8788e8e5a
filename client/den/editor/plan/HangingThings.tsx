/*
 * Draws the TV and the lamp as draggable marks on the plan. Their positions are derived from the
 * den on each render, and `getDragProps` connects each mark to the shared drag through `onHold`
 * and to the editor through `onSelect`. Nothing is stored here, so a mark moves only when the den
 * changes.
 */
import type { DenLayout } from '#contract/places/denLayout.ts';
import { turnedFootprint } from '#rules/den/placement/quarterTurns.ts';
import { denPendant } from '#rules/den/room/pendant.ts';
import { denHalfSize } from '#rules/den/room/size.ts';
import { DEFAULT_TV_COLOR, denTv, TV_FOOTPRINT } from '#rules/den/room/tv.ts';
import { joinClasses } from '#ui/joinClasses.ts';
import type { Selection } from '../editing/edit.ts';
import { useDenEditor } from '../editing/editorContext.ts';
import { getDragProps, type OnHold } from './dragProps.ts';
import styles from './plan.module.css';
import { planScale, toPlan } from './planPoint.ts';

type HangingThingsProps = {
  readonly den: DenLayout;
  /**
   * The kind is enough to tell what is selected, as there is one TV and one lamp. Any other kind
   * highlights neither.
   */
  readonly selected: Selection['kind'] | undefined;
  readonly onHold: OnHold;
};

/** The TV and the hanging lamp. Drawn last, so that they can be dragged even when there is furniture below them. */
export function HangingThings({ den, selected, onHold }: HangingThingsProps) {
  const { select: onSelect } = useDenEditor();
  // Needed by `toPlan`, as positions in the den are measured from the middle of the room and those
  // in the drawing from its corner.
  const half = denHalfSize(den);
  const tv = denTv(den);
  // A hidden lamp is left out completely, so it cannot be selected or dragged on the plan.
  const lamp = denPendant(den);
  // Keeps the real width of the TV but draws it 0.3 metres deep. The footprint follows the
  // rotation, so on a side wall the long side runs along z. The position is the centre of the TV,
  // which is why half of each size is subtracted for the corner of the rectangle.
  const [width, height] = turnedFootprint({ w: TV_FOOTPRINT.w, d: 0.3 }, tv.rot);
  return (
    <g className={styles.hanging}>
      <g
        {...getDragProps({
          what: { kind: 'tv' },
          label: 'TV',
          isSelected: selected === 'tv',
          onHold,
          onSelect,
        })}
        className={joinClasses(selected === 'tv' && styles.selected)}
        data-tip="TV: drag to another wall"
      >
        <rect
          x={toPlan(half, tv.x - width / 2)}
          y={toPlan(half, tv.z - height / 2)}
          width={width * planScale}
          height={height * planScale}
          rx={2}
          style={{ fill: den.tvColor ?? DEFAULT_TV_COLOR }}
        />
        <text x={toPlan(half, tv.x)} y={toPlan(half, tv.z)}>
          📺
        </text>
      </g>
      {!lamp.hidden && (
        <g
          {...getDragProps({
            what: { kind: 'pendant' },
            label: 'Hanging lamp',
            isSelected: selected === 'pendant',
            onHold,
            onSelect,
          })}
          className={joinClasses(styles.lamp, selected === 'pendant' && styles.selected)}
          data-tip="Hanging lamp: drag to move"
        >
          <circle cx={toPlan(half, lamp.x)} cy={toPlan(half, lamp.z)} r={0.28 * planScale} />
          <text x={toPlan(half, lamp.x)} y={toPlan(half, lamp.z)}>
            💡
          </text>
        </g>
      )}
    </g>
  );
}
