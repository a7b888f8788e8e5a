import type { GameResult, OkeyDiscard, OkeyDraw, PlayerIndex } from '#contract/places/tableGames.ts';
import { illegalMove } from '../illegalMove.ts';
import { dealOkeyTiles, HIDDEN_TILE, type OkeyDeal, okeyOf, type TileValue } from './okeyTiles.ts';

/** What both Okey games share: four players in a ring who each draw a tile, play and discard one. */

export type OkeyTable = OkeyDeal & {
  /** One heap a player, its top tile last. */
  readonly discards: readonly (readonly number[])[];
  /** The okey: the value whose two tiles are wild. */
  readonly joker: TileValue;
  readonly turn: PlayerIndex;
  readonly phase: 'draw' | 'discard' | 'play';
  readonly result: GameResult | null;
};

const PLAYERS = 4;

/** The table as the first player finds it, who holds one tile more and so begins without drawing. */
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

/** Draws from the pile, or from the discards of the player before. */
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

/** Lays a tile on the player's own heap, which ends the turn. */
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

/** Parts a hand into the tile asked for and the rest. */
export function takeTile(hand: readonly number[], asked: unknown): { tile: number; rest: readonly number[] } {
  const place = placeOf(asked, hand);
  const tile = hand[place];
  if (tile === undefined) {
    throw illegalMove(`tile ${typeof asked === 'number' ? asked : typeof asked} not in hand`);
  }
  return { tile, rest: hand.toSpliced(place, 1) };
}

/** Where a tile lies, −1 when it is not there or is no tile at all. */
export function placeOf(asked: unknown, tiles: readonly unknown[]): number {
  return tiles.indexOf(asked);
}

/** The draws open to the player on turn. */
export function legalDraws({ discards, turn }: OkeyTable): readonly OkeyDraw[] {
  const fromPile: OkeyDraw = { type: 'draw', from: 'pile' };
  return discards[previousPlayer(turn)]?.length ? [fromPile, { type: 'draw', from: 'discard' }] : [fromPile];
}

export function legalDiscards(table: OkeyTable): readonly OkeyDiscard[] {
  return handOnTurn(table).map(tile => ({ type: 'discard', tile }));
}

/** What is played for someone whose time has run out: a draw from the pile, then a discard of the last tile. */
export function okeyTimeoutMove(table: OkeyTable): OkeyDraw | OkeyDiscard | null {
  if (table.phase === 'draw') return { type: 'draw', from: 'pile' };
  return legalDiscards(table).at(-1) ?? null;
}

/** The table as one player sees it: the pile and the other hands face down. */
export function okeyView<Table extends OkeyTable>(table: Table, seat: PlayerIndex | null): Table {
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
