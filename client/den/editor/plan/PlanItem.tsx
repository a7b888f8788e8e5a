import { memo } from 'react';
import type { DenItem } from '#contract/places/denLayout.ts';
import { DEN_CATALOG } from '#rules/den/furniture/catalog.ts';
import { itemColor } from '#rules/den/furniture/itemFields.ts';
import { turnedFootprint } from '#rules/den/placement/quarterTurns.ts';
import { joinClasses } from '#ui/joinClasses.ts';
import type { OnHold } from './dragProps.ts';
import styles from './plan.module.css';
import { planScale, toPlan } from './planPoint.ts';

/** Pieces thinner than this, such as pictures, are drawn thicker, so that they are easy to see and drag. */
const THIN = 0.2;

type PlanItemProps = {
  readonly item: DenItem;
  readonly index: number;
  readonly half: number;
  readonly isSelected: boolean;
  readonly onHold: OnHold;
};

/** A piece from above, with a dot at its front. */
export const PlanItem = memo(function PlanItem({ item, index, half, isSelected, onHold }: PlanItemProps) {
  const { type, x, z, rot } = item;
  const entry = DEN_CATALOG[type];
  const [width, height] = turnedFootprint(entry, rot);
  const extra = Math.min(width, height) < THIN ? 0.1 : 0;
  const angle = (rot * Math.PI) / 2;
  return (
    <g
      className={joinClasses(
        styles.item,
        isSelected && styles.selected,
        entry.group === 'Rugs' && styles.flat,
      )}
      style={{ '--c': itemColor(item) }}
      // The plan already shows the name of the selected piece.
      data-tip={isSelected ? undefined : entry.label}
      onPointerDown={event => onHold({ kind: 'item', index }, event)}
    >
      {type === 'rugRound' ? (
        <circle cx={toPlan(half, x)} cy={toPlan(half, z)} r={(width / 2) * planScale} />
      ) : (
        <rect
          x={toPlan(half, x - width / 2 - extra)}
          y={toPlan(half, z - height / 2 - extra)}
          width={(width + 2 * extra) * planScale}
          height={(height + 2 * extra) * planScale}
          rx={3}
        />
      )}
      <circle
        className={styles.front}
        cx={toPlan(half, x + (Math.sin(angle) * entry.d) / 2)}
        cy={toPlan(half, z + (Math.cos(angle) * entry.d) / 2)}
        r={2.5}
      />
    </g>
  );
});
