import type { PlayerIndex } from '#contract/places/tableGames.ts';
import { classes } from '#ui/classes.ts';
import styles from './man.module.css';

/** A man or king in draughts, or a checker in backgammon, on a flat board. */
export const Man = ({ player, isKing }: { player: PlayerIndex; isKing?: boolean }) => (
  <i className={classes(styles.man, isKing && styles.king)} data-player={player} />
);
