import type { PlayerIndex } from '#contract/places/tableGames.ts';
import { joinClasses } from '#ui/joinClasses.ts';
import styles from './flatPiece.module.css';

/** A man or king in draughts, or a checker in backgammon. */
export const FlatPiece = ({ player, isKing }: { player: PlayerIndex; isKing?: boolean }) => (
  <i className={joinClasses(styles.man, isKing && styles.king)} data-player={player} />
);
