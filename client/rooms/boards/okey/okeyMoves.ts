import type { GameMove, Okey101Move, OkeyMove, PlayerIndex } from '#contract/places/tableGames.ts';
import { getFailureText } from '#core/requests/failure.ts';
import { type GameInPlay, playMove } from '#rules/tablegames/gameInPlay.ts';
import type { Okey101State } from '#rules/tablegames/okey/okey101Rules.ts';
import type { OkeyState } from '#rules/tablegames/okey/okeyRules.ts';
import { decodeOkeyTile, isWildTile } from '#rules/tablegames/okey/okeyTiles.ts';

export type OkeyInPlay = GameInPlay<'okey' | 'okey101'>;

const refusalText = (failure: unknown): string => getFailureText(failure).replace(/^Illegal move: /, '');

/** Returns why a move isn't allowed, or null if it is. */
export function okeyMoveError(view: GameInPlay, seat: PlayerIndex | null, move: GameMove): string | null {
  if (seat === null) return 'Spectating';
  try {
    playMove(view, seat, move);
    return null;
  } catch (failure) {
    return refusalText(failure);
  }
}

const firstLegal = (state: Okey101State, seat: PlayerIndex, moves: readonly Okey101Move[]) =>
  moves.find(move => okeyMoveError({ game: 'okey101', state }, seat, move) === null) ?? null;

/** Returns the tiles with which the player can end a game of Okey now. */
export function finishingTiles(state: OkeyState, seat: PlayerIndex | null): readonly number[] {
  if (seat === null || state.turn !== seat || state.phase !== 'discard') return [];
  const finish = (tile: number): OkeyMove => ({ type: 'finish', tile });
  return (state.hands[seat] ?? []).filter(
    tile => okeyMoveError({ game: 'okey', state }, seat, finish(tile)) === null,
  );
}

/** One of the user's tiles, and the meld on the table that it should be added to. */
type Laying = { readonly seat: PlayerIndex; readonly meld: number; readonly tile: number };
type End = 'start' | 'end';

/**
 * Returns the move that adds a tile to the preferred end of a meld, or to the other end if it doesn't fit there.
 * Null if neither is allowed.
 */
function addToMeldMove(state: Okey101State, { seat, meld, tile }: Laying, preferred: End) {
  const add = (position: End): Okey101Move => ({ type: 'addToMeld', meld, tile, position });
  return firstLegal(state, seat, [add(preferred), add(preferred === 'start' ? 'end' : 'start')]);
}

const isJoker = (tile: number, { joker }: Okey101State) =>
  isWildTile(tile, joker) || decodeOkeyTile(tile).fakeJoker;

/** Returns the move that swaps a tile for the joker that replaces it in a meld. Null if that isn't allowed. */
function swapJokerMove(state: Okey101State, { seat, meld, tile }: Laying) {
  const jokers = (state.table[meld] ?? []).filter(one => isJoker(one, state));
  return firstLegal(
    state,
    seat,
    jokers.map(jokerTile => ({ type: 'swapJoker', meld, jokerTile, withTile: tile })),
  );
}

/**
 * Returns the move that adds a tile to a meld, or null if that isn't allowed. `target` is the tile in the meld on which it
 * was dropped. Tries what the player most likely meant first, then anything else that fits.
 */
export function layOnMeldMove(state: Okey101State, laying: Laying, target?: number): Okey101Move | null {
  const tiles = state.table[laying.meld] ?? [];
  const swap = () => swapJokerMove(state, laying);
  const isForJoker = target !== undefined && isJoker(target, state);
  const side = target !== undefined && target === tiles[0] ? 'start' : 'end';
  return (isForJoker ? swap() : null) ?? addToMeldMove(state, laying, side) ?? swap();
}
