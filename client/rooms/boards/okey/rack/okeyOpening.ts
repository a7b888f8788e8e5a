import type { Okey101Move, PlayerIndex } from '#contract/places/tableGames.ts';
import type { Okey101State } from '#rules/tablegames/okey/okey101Rules.ts';
import { isOkeyPair, meldOf } from '#rules/tablegames/okey/okeyMelds.ts';
import { getTileValue, type TileValue } from '#rules/tablegames/okey/okeyTiles.ts';
import { okeyMoveError } from '../okeyMoves.ts';

type Tiles = readonly number[];

/** Returns the tiles in the order in which they form a pair, group or run. Null if they form none. */
export function orderStagedMeld(tiles: Tiles, okey: TileValue): Tiles | null {
  if (tiles.length === 2) return isOkeyPair(tiles, okey) ? tiles : null;
  if (meldOf(tiles, okey)?.kind === 'group') return tiles;
  const wilds = tiles.filter(tile => getTileValue(tile, okey) === null);
  const others = tiles
    .flatMap(tile => {
      const number = getTileValue(tile, okey)?.number;
      return number === undefined ? [] : [{ tile, number }];
    })
    .sort((a, b) => a.number - b.number);

  const run: number[] = [];
  let last: number | null = null;
  for (const { tile, number } of others) {
    const gap: number = last === null ? 0 : number - last - 1;
    if (gap < 0 || gap > wilds.length) return null;
    run.push(...wilds.splice(0, gap), tile);
    last = number;
  }
  for (let before = 0; before <= wilds.length; before++) {
    const whole = [...wilds.slice(0, before), ...run, ...wilds.slice(before)];
    if (meldOf(whole, okey)) return whole;
  }
  return null;
}

type Opening = {
  /** The tiles of each group in playing order; null for a group that isn't a meld. */
  readonly ordered: readonly (Tiles | null)[];
  readonly points: number;
  readonly pairs: number;
  /** The move that plays the melds. Null if the rules don't allow it. */
  readonly move: Okey101Move | null;
  readonly reason: string | null;
};

/** Counts the points of the melds that a player has prepared, and checks whether they can be played. */
export function checkOkeyOpening(
  state: Okey101State,
  seat: PlayerIndex | null,
  staged: readonly Tiles[],
): Opening {
  const ordered = staged.filter(group => group.length > 0).map(group => orderStagedMeld(group, state.joker));
  const melds = ordered.filter(group => group !== null);
  const pairs = melds.filter(({ length }) => length === 2).length;
  const points = melds.reduce((sum, meld) => sum + (meldOf(meld, state.joker)?.points ?? 0), 0);
  const isOneKind = pairs === 0 || pairs === melds.length;
  const isComplete = melds.length === ordered.length;
  const isValid = ordered.length > 0 && isComplete && isOneKind;
  const move: Okey101Move = { type: 'openMelds', melds };
  const refusal = isValid ? okeyMoveError({ game: 'okey101', state }, seat, move) : null;

  function reason(): string | null {
    if (ordered.length === 0) return 'Stage some tiles';
    if (!isComplete) return 'A staged meld is not valid';
    return isOneKind ? refusal : 'Lay either melds or pairs, not both';
  }
  return { ordered, points, pairs, move: isValid && refusal === null ? move : null, reason: reason() };
}
