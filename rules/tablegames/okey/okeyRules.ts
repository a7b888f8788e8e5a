/*
 * Runs a game of Okey as functions from one state to the next, on top of the shared table code for
 * dealing, drawing and discarding. Play alternates between two phases: a draw leads to the discard
 * phase, and a discard passes the turn and returns to the draw phase. A finish or an empty pile
 * sets `result`, after which no move is accepted. The same winning check decides which finishes
 * are offered and which are accepted, so the two agree.
 */
import type { OkeyMove, PlayerIndex } from '#contract/places/tableGames.ts';
import type { GameEngine } from '../gameEngine.ts';
import { illegalMove, moveFields } from '../illegalMove.ts';
import { partitionMelds } from './okeyMelds.ts';
import { getTileValue, getValueIndex, HIDDEN_TILE, type TileValue } from './okeyTiles.ts';
import {
  dealTable,
  discardTile,
  drawTile,
  getOkeyView,
  handOnTurn,
  legalDiscards,
  legalDraws,
  type OkeyTable,
  okeyTimeoutMove,
  takeTile,
} from './okeyTurns.ts';

/** Okey. The first player to lay down one tile and show fourteen that can be split into melds or seven pairs wins. */

export type OkeyState = OkeyTable & {
  readonly phase: 'draw' | 'discard';
  /** Always true: seven pairs also win. */
  readonly allowPairs: boolean;
};

const HAND_SIZE = 14;

export const okeyEngine: GameEngine<OkeyState> = {
  id: 'okey',
  title: 'Okey',
  playerCounts: [4],
  init: ({ seed }) => ({
    ...dealTable(seed, [HAND_SIZE + 1, HAND_SIZE, HAND_SIZE, HAND_SIZE]),
    phase: 'discard',
    allowPairs: true,
  }),
  turn: state => (state.result ? null : state.turn),
  legalMoves,
  apply: applyOkeyMove,
  result: state => state.result,
  view: getOkeyView,
  timeoutMove: okeyTimeoutMove,
};

function applyOkeyMove(state: OkeyState, seat: PlayerIndex, move: unknown): OkeyState {
  if (state.result) throw illegalMove('game over');
  if (seat !== state.turn) throw illegalMove('not your turn');
  const { type, from, tile } = moveFields(move);

  if (type === 'draw') {
    if (state.phase !== 'draw') throw illegalMove('must discard');
    return { ...drawTile(state, from), phase: 'discard' };
  }
  if (type !== 'discard' && type !== 'finish') throw illegalMove('unknown move');
  if (state.phase !== 'discard') throw illegalMove('must draw first');

  if (type === 'finish') {
    const { rest } = takeTile(handOnTurn(state), tile);
    if (!isWinningOkeyHand(rest, state.joker, state.allowPairs)) throw illegalMove('hand does not finish');
    return {
      ...state,
      hands: state.hands.with(seat, rest),
      result: { kind: 'win', winner: seat, reason: 'finished' },
    };
  }
  // The pile is checked after the discard, so whoever drew its last tile can still finish. It also
  // means that a draw phase begins with at least one tile in the pile, which `legalDraws` relies
  // on when it offers the pile unchecked.
  const next = discardTile(state, tile);
  if (next.pile.length > 0) return next;
  return { ...next, result: { kind: 'draw', reason: 'draw pile exhausted' } };
}

function legalMoves(state: OkeyState): readonly OkeyMove[] {
  if (state.result) return [];
  if (state.phase === 'draw') return legalDraws(state);
  const hand = handOnTurn(state);
  const finishing = hand.filter(tile =>
    isWinningOkeyHand(takeTile(hand, tile).rest, state.joker, state.allowPairs),
  );
  return [...legalDiscards(state), ...finishing.map(tile => ({ type: 'finish', tile }) as const)];
}

/** True if fourteen visible tiles can be split into melds, or into seven pairs if those are allowed. */
export function isWinningOkeyHand(tiles: readonly number[], okey: TileValue, allowPairs = true): boolean {
  // This has to come first: `decodeOkeyTile` throws for a hidden tile, and a player's view has
  // those in the other hands.
  if (tiles.length !== HAND_SIZE || tiles.includes(HIDDEN_TILE)) return false;
  return partitionMelds(tiles, okey) !== null || (allowPairs && isSevenPairs(tiles, okey));
}

/** True if fourteen tiles are seven pairs. Wild tiles form a pair with any tile, or with each other. */
function isSevenPairs(tiles: readonly number[], okey: TileValue): boolean {
  const held = new Map<number, number>();
  let wilds = 0;
  for (const tile of tiles) {
    const value = getTileValue(tile, okey);
    if (value) held.set(getValueIndex(value), (held.get(getValueIndex(value)) ?? 0) + 1);
    else wilds++;
  }
  const counts = [...held.values()];
  const singles = counts.filter(count => count === 1).length;
  // Each single tile needs a wild one, and the wild tiles left after that must pair up. Six pairs,
  // a single and one wild tile pass, with 1 - 1 = 0 left over. Four singles without a wild tile
  // fail.
  return counts.every(count => count <= 2) && singles <= wilds && (wilds - singles) % 2 === 0;
}
