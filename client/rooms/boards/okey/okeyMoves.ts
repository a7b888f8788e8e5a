import type { GameMove, Okey101Move, OkeyMove, PlayerIndex } from '#contract/places/tableGames.ts';
import { failureText } from '#core/requests/failure.ts';
import { type GameInPlay, playMove } from '#rules/tablegames/gameInPlay.ts';
import type { Okey101State } from '#rules/tablegames/okey/okey101Rules.ts';
import type { OkeyState } from '#rules/tablegames/okey/okeyRules.ts';
import { decodeOkeyTile, isWildTile } from '#rules/tablegames/okey/okeyTiles.ts';

/** One of the two games that are played with tiles, as its player may see it. */
export type OkeyInPlay = GameInPlay<'okey' | 'okey101'>;

/** A refusal in the rules' words, without their beginning. */
const refusalText = (failure: unknown): string => failureText(failure).replace(/^Illegal move: /, '');

/** Why a move can't be made; null when it can. */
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

/** The tiles that end the game of Okey when they are laid down now. */
export function finishingTiles(state: OkeyState, seat: PlayerIndex | null): readonly number[] {
  if (seat === null || state.turn !== seat || state.phase !== 'discard') return [];
  const finish = (tile: number): OkeyMove => ({ type: 'finish', tile });
  return (state.hands[seat] ?? []).filter(
    tile => okeyMoveError({ game: 'okey', state }, seat, finish(tile)) === null,
  );
}

/** A tile of the user's own, and the meld on the table where it is to go. */
type Laying = { readonly seat: PlayerIndex; readonly meld: number; readonly tile: number };
type End = 'start' | 'end';

/** Adds a tile to a meld at the end one would like, else at the other. */
function addToMeldMove(state: Okey101State, { seat, meld, tile }: Laying, preferred: End) {
  const add = (position: End): Okey101Move => ({ type: 'addToMeld', meld, tile, position });
  return firstLegal(state, seat, [add(preferred), add(preferred === 'start' ? 'end' : 'start')]);
}

const isJoker = (tile: number, { joker }: Okey101State) =>
  isWildTile(tile, joker) || decodeOkeyTile(tile).fakeJoker;

/** Takes back a joker of a meld for the tile that it stands for. */
function swapJokerMove(state: Okey101State, { seat, meld, tile }: Laying) {
  const jokers = (state.table[meld] ?? []).filter(one => isJoker(one, state));
  return firstLegal(
    state,
    seat,
    jokers.map(jokerTile => ({ type: 'swapJoker', meld, jokerTile, withTile: tile })),
  );
}

/** Lays a tile on a meld, or on one of its tiles: what was meant first, then whatever else fits. */
export function layOnMeldMove(state: Okey101State, laying: Laying, target?: number): Okey101Move | null {
  const tiles = state.table[laying.meld] ?? [];
  const swap = () => swapJokerMove(state, laying);
  const isForJoker = target !== undefined && isJoker(target, state);
  const side = target !== undefined && target === tiles[0] ? 'start' : 'end';
  return (isForJoker ? swap() : null) ?? addToMeldMove(state, laying, side) ?? swap();
}
