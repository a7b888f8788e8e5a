/*
 * Lays out the four seats around the centre, turned so that the user's seat comes first, and gives
 * each seat its player, tile count and top discard. The role of a discard well depends on its
 * corner: the previous player's is a button to draw from, and the user's own accepts dropped
 * tiles. Drawing, discarding and melding are passed up as callbacks, with no check of the rules
 * here. A result replaces the pile and the melds in the centre.
 */
import type { GameResult, PlayerIndex } from '#contract/places/tableGames.ts';
import { joinClasses } from '#ui/joinClasses.ts';
import { PlayerChip } from '../../panel/PlayerChip.tsx';
import type { PlayerInfo } from '../../table/players.ts';
import type { OkeyInPlay } from '../okeyMoves.ts';
import { OkeyTile, okeyTileName } from '../tiles/OkeyTile.tsx';
import tiles from '../tiles/tile.module.css';
import { getTileDropProps } from '../tiles/tileDrag.ts';
import styles from './felt.module.css';
import { OkeyCentre } from './OkeyCentre.tsx';
import { OkeyMelds } from './OkeyMelds.tsx';
import { OkeyResult } from './OkeyResult.tsx';

/** Where the players are on the felt, in the order of turns, starting with the user. The next player sits to the right. */
const CORNERS = ['user', 'next', 'across', 'previous'] as const;

type OkeyFeltProps = {
  readonly view: OkeyInPlay;
  readonly player: PlayerIndex | null;
  readonly players: readonly PlayerInfo[];
  readonly result: GameResult | null;
  readonly mustDraw: boolean;
  readonly canPlay: boolean;
  /**
   * The only selected tile. It is passed through to the melds, where a press can add it.
   */
  readonly single: number | undefined;
  onDraw(from: 'pile' | 'discard'): void;
  onDiscard(tile: number): void;
  /**
   * The target is the tile in the meld that was pressed or dropped on, if there was one.
   */
  onMeld(meld: number, tile: number, target?: number): void;
};

/** Shows everything on the table that all players can see: the players, the discarded tiles and the centre. */
export function OkeyFelt(props: OkeyFeltProps) {
  const { view, player, players, result, mustDraw, canPlay, single, onDraw, onDiscard, onMeld } = props;
  const { state } = view;
  const { joker } = state;
  // The index is the seat in the game's state, and the corner is its place on the screen. Only a
  // seated user gets the button in the previous corner, and it is highlighted when a draw is due
  // and a tile lies there.
  const renderDiscards = (index: PlayerIndex, corner: (typeof CORNERS)[number]) => {
    // The last discard lies on top. It is undefined if the seat has discarded nothing.
    const top = state.discards[index]?.at(-1);
    const tile = top === undefined ? null : <OkeyTile tile={top} okey={joker} />;
    if (player !== null && corner === 'previous') {
      return (
        <button
          type="button"
          className={joinClasses(styles.well, mustDraw && top !== undefined && tiles.offered)}
          aria-label={top === undefined ? undefined : `take ${okeyTileName(top)} from discard`}
          disabled={!mustDraw}
          onClick={() => onDraw('discard')}
        >
          {tile ?? 'empty'}
        </button>
      );
    }
    // False in all corners for a spectator, whose player is null, and once there is a result, so
    // no tile can be dropped then.
    const isOwn = index === player && !result;
    // Controls the highlight and the hint, not whether a drop is accepted.
    const isOpen = isOwn && canPlay;
    return (
      // Tiles can be dropped here even if the user can't discard yet. An error then explains why.
      <div
        className={joinClasses(styles.well, isOpen && styles.drop)}
        {...(isOwn && getTileDropProps(onDiscard))}
      >
        {tile ?? (!isOpen && 'empty')}
        {isOpen && <span>drop to discard</span>}
      </div>
    );
  };
  return (
    <div className={styles.felt}>
      {CORNERS.map((corner, at) => {
        // For player 2 the corners show seats 2, 3, 0 and 1. A spectator sees the table from seat
        // 0.
        const index = ((player ?? 0) + at) % CORNERS.length;
        // A seat without player data still gets a name, counted from 1: index 2 becomes "Seat 3".
        const shown = players[index] ?? { name: `Seat ${index + 1}`, color: null, isUser: false };
        // Stays false in plain okey, which adds no text to the tile count.
        const hasOpened = view.game === 'okey101' && view.state.opened[index];
        const isOnTurn = !result && state.turn === index;
        return (
          <section
            key={corner}
            className={joinClasses(styles.corner, isOnTurn && styles.turn)}
            data-at={corner}
          >
            <div className={styles.player} aria-current={isOnTurn || undefined}>
              <PlayerChip player={shown} size={32} />
              <span>
                <b className="truncate">{shown.isUser ? `${shown.name} (you)` : shown.name}</b>
                <small>
                  {state.hands[index]?.length ?? 0} tiles{hasOpened && ' - opened'}
                </small>
              </span>
            </div>
            {renderDiscards(index, corner)}
          </section>
        );
      })}
      {result ? (
        <OkeyResult view={view} players={players} result={result} />
      ) : (
        <OkeyCentre view={view} mustDraw={mustDraw} onDraw={() => onDraw('pile')}>
          {view.game === 'okey101' && (
            <OkeyMelds state={view.state} canPlay={canPlay} single={single} onMeld={onMeld} />
          )}
        </OkeyCentre>
      )}
    </div>
  );
}
