/*
 * Draws the melds being prepared and keeps no state of its own. On each render, checkOkeyOpening
 * orders the groups, counts them and tests the move against the rules; that one answer drives the
 * invalid marking, the score line and the main button. Clicks go back through the callbacks:
 * pressing a tile unstages it, and the main button passes on the move that was checked.
 */
import type { Okey101Move, PlayerIndex } from '#contract/places/tableGames.ts';
import { OKEY_TARGETS, type Okey101State } from '#rules/tablegames/okey/okey101Rules.ts';
import { Button } from '#ui/controls/Button.tsx';
import { joinClasses } from '#ui/joinClasses.ts';
import styles from '../felt/melds.module.css';
import { OkeyTileButton } from '../tiles/OkeyTile.tsx';
import { getTileDragProps } from '../tiles/tileDrag.ts';
import { checkOkeyOpening } from './okeyOpening.ts';

type OkeyStagingProps = {
  readonly state: Okey101State;
  readonly player: PlayerIndex;
  /**
   * No group may be empty: checkOkeyOpening skips empty groups, which would shift the indexes of
   * `ordered`, and the first tile of a group is its key.
   */
  readonly staged: readonly (readonly number[])[];
  /**
   * Necessary but not sufficient: the main button also needs a move that the rules accept.
   */
  readonly canPlay: boolean;
  readonly canStage: boolean;
  onStage(): void;
  onUnstage(tile: number): void;
  onOpen(move: Okey101Move): void;
};

/** Shows the melds that the user prepares in 101 Okey, and their points. */
export function OkeyStaging(props: OkeyStagingProps) {
  const { state, player, staged, canPlay, canStage, onStage, onUnstage, onOpen } = props;
  // Exactly one of `move` and `reason` is null, so a disabled button without a reason means that
  // `canPlay` is false.
  const { ordered, points, pairs, move, reason } = checkOkeyOpening(state, player, staged);
  const { joker, opened } = state;
  return (
    <div className={styles.staging}>
      {staged.length > 0 && (
        <div className={styles.staged} style={{ '--melds': staged.length, '--tiles': staged.flat().length }}>
          {staged.map((group, at) => {
            // Null if the tiles form no meld; they then keep the order in which they were staged.
            const inOrder = ordered[at];
            return (
              <span key={group[0]} className={joinClasses(styles.meld, !inOrder && styles.invalid)}>
                {(inOrder ?? group).map(tile => (
                  <OkeyTileButton
                    key={tile}
                    {...getTileDragProps(tile)}
                    tile={tile}
                    okey={joker}
                    onClick={() => onUnstage(tile)}
                  />
                ))}
              </span>
            );
          })}
        </div>
      )}
      <Button disabled={!canStage} onClick={onStage}>
        Stage selected
      </Button>
      <div className={styles.worth}>
        <p>
          {points} / {OKEY_TARGETS.points} pts or {pairs} / {OKEY_TARGETS.pairs} pairs
          {staged.length > 0 && reason && <small> - {reason}</small>}
        </p>
        <Button
          kind={canPlay && move ? 'primary' : undefined}
          disabled={!canPlay || !move}
          onClick={() => move && onOpen(move)}
        >
          {opened[player] ? 'Lay melds' : 'Open'}
        </Button>
      </div>
    </div>
  );
}
