/*
 * Draws the first two values of a backgammon roll as dice made of grid-placed pips, and marks the
 * played ones by style and label.
 */
import type { BackgammonState } from '#rules/tablegames/backgammon/backgammonRules.ts';
import { joinClasses } from '#ui/joinClasses.ts';
import { getUsedDice, PIPS } from '../backgammon/diceRules.ts';
import styles from './points.module.css';

/**
 * The roll counter is part of the key, so a new roll creates new elements even when its values are
 * the same.
 */
export function FlatDice({ state: { roll, dice, rolls } }: { state: BackgammonState }) {
  // Read by position: used[0] belongs to the first die shown and used[1] to the second.
  const used = getUsedDice(roll, dice);
  return (
    <div className={styles.dice}>
      {roll.slice(0, 2).map((value, at) => (
        <span
          // biome-ignore lint/suspicious/noArrayIndexKey: the dice never change places
          key={`${rolls} ${at}`}
          role="img"
          aria-label={used[at] ? `${value}, played` : `${value}`}
          className={joinClasses(styles.die, used[at] && styles.used)}
        >
          {PIPS[value]?.map(([x, y]) => (
            <i key={`${x} ${y}`} style={{ gridArea: `${2 - y} / ${2 + x}` }} />
          ))}
        </span>
      ))}
    </div>
  );
}
