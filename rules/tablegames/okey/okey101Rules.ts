import type { Okey101Move, PlayerIndex } from '#contract/places/tableGames.ts';
import type { GameEngine } from '../gameEngine.ts';
import { illegalMove, moveFields } from '../illegalMove.ts';
import { isOkeyPair, meldOf } from './okeyMelds.ts';
import { decodeOkeyTile, getTileValue, HIDDEN_TILE, isWildTile, type TileValue } from './okeyTiles.ts';
import {
  dealTable,
  discardTile,
  drawTile,
  getOkeyView,
  getTileIndex,
  handOnTurn,
  legalDiscards,
  legalDraws,
  type OkeyTable,
  okeyTimeoutMove,
  takeTile,
} from './okeyTurns.ts';

/**
 * 101 Okey. Players open with melds worth 101 points or with five pairs, then lay down and add what they can. Discarding
 * the last tile ends the game. The tiles that the others still hold count against them.
 */

export type Okey101State = OkeyTable & {
  readonly phase: 'draw' | 'play';
  /** The melds and pairs on the table, each with its tiles in order. */
  readonly table: readonly (readonly number[])[];
  readonly opened: readonly boolean[];
  /** Penalty points of each player once the game is over. */
  readonly penalties: readonly number[] | null;
};

/** A player's first melds must reach this many points, or contain this many pairs. */
export const OKEY_TARGETS = { points: 101, pairs: 5 } as const;

const WILD_PENALTY = 30;
const UNOPENED_PENALTY = 101;

export const okey101Engine: GameEngine<Okey101State> = {
  id: 'okey101',
  title: '101 Okey',
  playerCounts: [4],
  init: ({ seed }) => ({
    ...dealTable(seed, [22, 21, 21, 21]),
    phase: 'play',
    table: [],
    opened: [false, false, false, false],
    penalties: null,
  }),
  turn: state => (state.result ? null : state.turn),
  legalMoves,
  apply: applyOkey101Move,
  result: state => state.result,
  view: getOkeyView,
  timeoutMove: okeyTimeoutMove,
};

/** Returns draws and discards only, because there are too many ways to lay melds. */
function legalMoves(state: Okey101State): readonly Okey101Move[] {
  if (state.result) return [];
  return state.phase === 'draw' ? legalDraws(state) : legalDiscards(state);
}

function applyOkey101Move(state: Okey101State, seat: PlayerIndex, move: unknown): Okey101State {
  if (state.result) throw illegalMove('game over');
  if (seat !== state.turn) throw illegalMove('not your turn');
  const fields = moveFields(move);

  if (fields.type === 'draw') {
    if (state.phase !== 'draw') throw illegalMove('already drew');
    return { ...drawTile(state, fields.from), phase: 'play' };
  }
  if (state.phase !== 'play') throw illegalMove('must draw first');
  switch (fields.type) {
    case 'discard':
      return discard(state, fields.tile);
    case 'openMelds':
      return openMelds(state, fields.melds);
    case 'addToMeld':
      return addToMeld(state, fields);
    case 'swapJoker':
      return swapJoker(state, fields);
    default:
      throw illegalMove('unknown move');
  }
}

function discard(state: Okey101State, tile: unknown): Okey101State {
  const next = discardTile(state, tile);
  if (next.hands[state.turn]?.length === 0) return endOkey101Game(next, state.turn);
  return next.pile.length === 0 ? endOkey101Game(next, null) : next;
}

function openMelds(state: Okey101State, asked: unknown): Okey101State {
  if (!Array.isArray(asked) || asked.length === 0) throw illegalMove('no melds');
  const { melds, rest } = takeMelds(handOnTurn(state), asked);
  const opened = state.opened[state.turn] === true;
  if (melds.every(meld => meld.length === 2)) {
    if (!melds.every(pair => isOkeyPair(pair, state.joker))) throw illegalMove('invalid pair');
    if (!opened && melds.length < OKEY_TARGETS.pairs) {
      throw illegalMove(`need ${OKEY_TARGETS.pairs} pairs to open`);
    }
  } else {
    const points = melds.reduce((sum, meld) => sum + meldPoints(meld, state.joker), 0);
    if (!opened && points < OKEY_TARGETS.points) {
      throw illegalMove(`opening needs ${OKEY_TARGETS.points} points, got ${points}`);
    }
  }
  return {
    ...withHand(state, rest),
    opened: state.opened.with(state.turn, true),
    table: [...state.table, ...melds],
  };
}

function takeMelds(
  hand: readonly number[],
  asked: readonly unknown[],
): { melds: readonly (readonly number[])[]; rest: readonly number[] } {
  const melds: number[][] = [];
  let left = hand;
  for (const tiles of asked) {
    if (!Array.isArray(tiles) || tiles.length === 0) throw illegalMove('invalid meld');
    const meld: number[] = [];
    for (const askedTile of tiles) {
      const { tile, rest } = takeTile(left, askedTile);
      meld.push(tile);
      left = rest;
    }
    melds.push(meld);
  }
  return { melds, rest: left };
}

function meldPoints(tiles: readonly number[], okey: TileValue): number {
  const meld = meldOf(tiles, okey);
  if (!meld) throw illegalMove('invalid meld');
  return meld.points;
}

function addToMeld(state: Okey101State, move: Readonly<Record<string, unknown>>): Okey101State {
  const { meld, place } = meldOnTable(state, move.meld);
  const { tile, rest } = takeTile(handOnTurn(state), move.tile);
  const longer = move.position === 'start' ? [tile, ...meld] : [...meld, tile];
  if (!meldOf(longer, state.joker)) throw illegalMove('tile does not fit');
  return { ...withHand(state, rest), table: state.table.with(place, longer) };
}

/** Replaces a joker with the tile that it stands for, and adds the joker to the player's hand. */
function swapJoker(state: Okey101State, move: Readonly<Record<string, unknown>>): Okey101State {
  const { meld, place } = meldOnTable(state, move.meld);
  const jokerPlace = getTileIndex(move.jokerTile, meld);
  const joker = meld[jokerPlace];
  if (joker === undefined || !isJoker(joker, state.joker)) throw illegalMove('not a joker in that meld');
  const { tile, rest } = takeTile(handOnTurn(state), move.withTile);

  const swapped = meld.with(jokerPlace, tile);
  const before = meldOf(meld, state.joker);
  const after = meldOf(swapped, state.joker);
  if (after?.kind !== before?.kind || after?.points !== before?.points) {
    throw illegalMove('tile is not what the joker represents');
  }
  return { ...withHand(state, [...rest, joker]), table: state.table.with(place, swapped) };
}

function isJoker(tile: number, okey: TileValue): boolean {
  return decodeOkeyTile(tile).fakeJoker || isWildTile(tile, okey);
}

/** Returns a meld on the table that the current player can change. Pairs can't be changed. */
function meldOnTable(state: Okey101State, index: unknown): { meld: readonly number[]; place: number } {
  if (!state.opened[state.turn]) throw illegalMove('open first');
  const place = typeof index === 'number' ? index : -1;
  const meld = state.table[place];
  if (!meld || meld.length < 3) throw illegalMove('no such meld');
  return { meld, place };
}

/** Returns the table with the current player's new hand. They must keep one tile, because a discard ends the turn. */
function withHand(state: Okey101State, hand: readonly number[]): Okey101State {
  if (hand.length === 0) throw illegalMove('must keep a tile to discard');
  return { ...state, hands: state.hands.with(state.turn, hand) };
}

/**
 * Ranks the players by their penalty points. If someone finished, they come first. Clients also try moves on the player's
 * own view, which doesn't show the other hands. Hidden tiles count as 0 there.
 */
function endOkey101Game(state: Okey101State, finisher: PlayerIndex | null): Okey101State {
  const penalties = state.hands.map((hand, player) => {
    if (player === finisher) return 0;
    const held = hand.reduce((sum, tile) => sum + tilePenalty(tile, state.joker), 0);
    return state.opened[player] ? held : held + UNOPENED_PENALTY;
  });
  const rank = (player: PlayerIndex) => (player === finisher ? -1 : (penalties[player] ?? 0));
  return {
    ...state,
    penalties,
    result: {
      kind: 'ranking',
      order: [...penalties.keys()].sort((a, b) => rank(a) - rank(b)),
      reason: finisher === null ? 'draw pile exhausted' : 'finished',
    },
  };
}

function tilePenalty(tile: number, okey: TileValue): number {
  if (tile === HIDDEN_TILE) return 0;
  return getTileValue(tile, okey)?.number ?? WILD_PENALTY;
}
