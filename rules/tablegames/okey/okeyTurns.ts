import type { GameResult, OkeyDiscard, OkeyDraw, PlayerIndex } from '#contract/places/tableGames.ts';
import { illegalMove } from '../illegalMove.ts';
import { dealOkeyTiles, HIDDEN_TILE, type OkeyDeal, okeyOf, type TileValue } from './okeyTiles.ts';

/** The state that both Okey games share. Four players take turns: each draws a tile, plays, and discards one. */

export type OkeyTable = OkeyDeal & {
  /** One pile for each player, with its top tile last. */
  readonly discards: readonly (readonly number[])[];
  /** The okey: the value whose two tiles are wild. */
  readonly joker: TileValue;
  readonly turn: PlayerIndex;
  readonly phase: 'draw' | 'discard' | 'play';
  readonly result: GameResult | null;
};

const PLAYERS = 4;

/** Returns the table at the start. The first player has one extra tile, and so starts without drawing. */
export function dealTable(seed: number, handSizes: readonly number[]): Omit<OkeyTable, 'phase'> {
  const deal = dealOkeyTiles(seed, handSizes);
  return {
    ...deal,
    discards: deal.hands.map(() => []),
    joker: okeyOf(deal.indicator),
    turn: 0,
    result: null,
  };
}

export function handOnTurn(table: OkeyTable): readonly number[] {
  return table.hands[table.turn] ?? [];
}

/** Draws from the pile, or from the discards of the previous player. */
export function drawTile<Table extends OkeyTable>(table: Table, from: unknown): Table {
  const { hands, pile, discards, turn } = table;
  if (from === 'pile') {
    const [drawn, ...rest] = pile;
    if (drawn === undefined) throw illegalMove('pile empty');
    return { ...table, hands: hands.with(turn, [...handOnTurn(table), drawn]), pile: rest };
  }
  if (from === 'discard') {
    const previous = previousPlayer(turn);
    const heap = discards[previous] ?? [];
    const drawn = heap.at(-1);
    if (drawn === undefined) throw illegalMove('no discard to take');
    return {
      ...table,
      hands: hands.with(turn, [...handOnTurn(table), drawn]),
      discards: discards.with(previous, heap.slice(0, -1)),
    };
  }
  throw illegalMove('bad source');
}

/** Puts a tile on the player's own discards, which ends the turn. */
export function discardTile<Table extends OkeyTable>(table: Table, asked: unknown): Table {
  const { hands, discards, turn } = table;
  const { tile, rest } = takeTile(handOnTurn(table), asked);
  return {
    ...table,
    hands: hands.with(turn, rest),
    discards: discards.with(turn, [...(discards[turn] ?? []), tile]),
    turn: (turn + 1) % PLAYERS,
    phase: 'draw',
  };
}

/** Takes a tile out of a hand. Throws if the tile isn't in it. */
export function takeTile(hand: readonly number[], asked: unknown): { tile: number; rest: readonly number[] } {
  const place = getTileIndex(asked, hand);
  const tile = hand[place];
  if (tile === undefined) {
    throw illegalMove(`tile ${typeof asked === 'number' ? asked : typeof asked} not in hand`);
  }
  return { tile, rest: hand.toSpliced(place, 1) };
}

export function getTileIndex(asked: unknown, tiles: readonly unknown[]): number {
  return tiles.indexOf(asked);
}

export function legalDraws({ discards, turn }: OkeyTable): readonly OkeyDraw[] {
  const fromPile: OkeyDraw = { type: 'draw', from: 'pile' };
  return discards[previousPlayer(turn)]?.length ? [fromPile, { type: 'draw', from: 'discard' }] : [fromPile];
}

export function legalDiscards(table: OkeyTable): readonly OkeyDiscard[] {
  return handOnTurn(table).map(tile => ({ type: 'discard', tile }));
}

/** Returns the move for someone whose time has run out: they draw from the pile, then discard their last tile. */
export function okeyTimeoutMove(table: OkeyTable): OkeyDraw | OkeyDiscard | null {
  if (table.phase === 'draw') return { type: 'draw', from: 'pile' };
  return legalDiscards(table).at(-1) ?? null;
}

/** Returns the table as one player sees it, with the pile and the other hands face down. */
export function getOkeyView<Table extends OkeyTable>(table: Table, seat: PlayerIndex | null): Table {
  const faceDown = (tiles: readonly number[]) => tiles.map(() => HIDDEN_TILE);
  return {
    ...table,
    hands: table.hands.map((hand, player) => (player === seat ? hand : faceDown(hand))),
    pile: faceDown(table.pile),
  };
}

function previousPlayer(turn: PlayerIndex): PlayerIndex {
  return (turn + PLAYERS - 1) % PLAYERS;
}
