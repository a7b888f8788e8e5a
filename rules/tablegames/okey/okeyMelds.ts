import { getTileValue, getValueIndex, HIGHEST_NUMBER, OKEY_COLORS, type TileValue } from './okeyTiles.ts';

type OkeyMeld = { readonly kind: 'run' | 'group'; readonly points: number };

/**
 * Returns the meld that the tiles form in this order, or null if they form none. A run has one colour and rises by one,
 * never from 13 to 1. A group has one number in up to four colours. Wild tiles take the value that their place requires.
 */
export function meldOf(tiles: readonly number[], okey: TileValue): OkeyMeld | null {
  const length = tiles.length;
  if (length < 3 || new Set(tiles).size < length) return null;
  const values = tiles.map(tile => getTileValue(tile, okey));
  const shown = values.filter(value => value !== null);
  const first = shown[0];
  if (!first) return null;

  const lowest = first.number - values.indexOf(first);
  const highest = lowest + length - 1;
  const rises = values.every(
    (value, at) => !value || (value.color === first.color && value.number === lowest + at),
  );
  if (rises && lowest >= 1 && highest <= HIGHEST_NUMBER) {
    return { kind: 'run', points: ((lowest + highest) * length) / 2 };
  }

  const oneNumber = shown.every(value => value.number === first.number);
  const colors = new Set(shown.map(value => value.color));
  if (oneNumber && colors.size === shown.length && length <= OKEY_COLORS.length) {
    return { kind: 'group', points: first.number * length };
  }
  return null;
}

/** True if two tiles are a pair: they have the same value, or at least one of them is wild. */
export function isOkeyPair(tiles: readonly number[], okey: TileValue): boolean {
  const [one, other] = tiles;
  if (tiles.length !== 2 || one === undefined || other === undefined || one === other) return false;
  const value = getTileValue(one, okey);
  const otherValue = getTileValue(other, okey);
  return !value || !otherValue || getValueIndex(value) === getValueIndex(otherValue);
}

/** Some tiles of a hand as a bit mask, with one bit for each index. No hand has more than 22 tiles. */
type TileSet = number;

/** The tiles of a meld in their order, each as a set of one. */
type Meld = readonly TileSet[];

/** The tiles of a hand, by the index of their value. Wild tiles come after all values. */
type SortedHand = readonly TileSet[];

const WILD = OKEY_COLORS.length * HIGHEST_NUMBER;

const getNumber = (value: number): number => (value % HIGHEST_NUMBER) + 1;

/**
 * Splits a hand into melds with no tile left over, or returns null if that isn't possible. If there are several ways, it
 * always finds the same one: it goes through the hand colour by colour from the lowest number, and takes the first meld
 * after which the remaining tiles can still be split.
 */
export function partitionMelds(
  tiles: readonly number[],
  okey: TileValue,
): readonly (readonly number[])[] | null {
  const hand = sortHand(tiles, okey);
  const byColor = [...hand.keys()].filter(value => value !== WILD && hand[value] !== 0);
  // The order doesn't affect whether tiles can be split, but the search is much faster when it goes by number.
  const byNumber = byColor.toSorted((a, b) => getNumber(a) - getNumber(b));
  const known = new Map<TileSet, boolean>([[0, true]]);

  function canSplit(left: TileSet): boolean {
    let answer = known.get(left);
    if (answer === undefined) {
      answer = firstMeld(left, byNumber) !== null;
      known.set(left, answer);
    }
    return answer;
  }

  /**
   * Takes the next tile in this order. Returns its first meld after which the remaining tiles can be split,
   * or null if there is none.
   */
  function firstMeld(left: TileSet, order: readonly number[]): Meld | null {
    for (const value of order) {
      if (lastTile(hand, value, left) === 0) continue;
      return meldsFrom(hand, value, left).find(meld => canSplit(without(left, meld))) ?? null;
    }
    return null;
  }

  const melds: Meld[] = [];
  let left = 2 ** tiles.length - 1;
  while (left !== 0) {
    const meld = firstMeld(left, byColor);
    if (!meld) return null;
    melds.push(meld);
    left = without(left, meld);
  }
  return melds.map(meld => meld.flatMap(tile => tiles[lastPlace(tile)] ?? []));
}

function sortHand(tiles: readonly number[], okey: TileValue): SortedHand {
  const hand = new Array<TileSet>(WILD + 1).fill(0);
  for (const [place, tile] of tiles.entries()) {
    const value = getTileValue(tile, okey);
    const index = value ? getValueIndex(value) : WILD;
    hand[index] = (hand[index] ?? 0) | (1 << place);
  }
  return hand;
}

/** Returns all melds of the remaining tiles whose first normal tile has this value. Runs come first, then groups. */
function meldsFrom(hand: SortedHand, value: number, left: TileSet): readonly Meld[] {
  const melds: Meld[] = [];
  const tile = lastTile(hand, value, left);
  const wilds = wildChoices(hand, left);
  for (const before of wilds) {
    const run = [...before, tile];
    if (before.length < getNumber(value)) addRuns(melds, hand, run, value, without(left, run));
  }
  for (const group of groupsWith(hand, value, left)) {
    for (const after of wilds) {
      const size = group.length + after.length;
      if (size === 3 || size === 4) melds.push([...group, ...after]);
    }
  }
  return melds;
}

/** Adds the run if it is long enough, then every run that continues it: first with a normal tile, then with a wild one. */
function addRuns(melds: Meld[], hand: SortedHand, run: Meld, top: number, left: TileSet): void {
  if (run.length >= 3) melds.push(run);
  if (getNumber(top) === HIGHEST_NUMBER) return;
  for (const next of [lastTile(hand, top + 1, left), lastTile(hand, WILD, left)]) {
    if (next !== 0) addRuns(melds, hand, [...run, next], top + 1, left - next);
  }
}

/** Returns a tile of this value alone, then with every combination of the other colours of its number. */
function groupsWith(hand: SortedHand, value: number, left: TileSet): readonly Meld[] {
  let groups: Meld[] = [[lastTile(hand, value, left)]];
  for (let other = getNumber(value) - 1; other < WILD; other += HIGHEST_NUMBER) {
    const tile = other === value ? 0 : lastTile(hand, other, left);
    if (tile !== 0) groups = [...groups, ...groups.map(group => [...group, tile])];
  }
  return groups;
}

/** Returns the ways to add wild tiles: none, the last one left, or the last two. */
function wildChoices(hand: SortedHand, left: TileSet): readonly Meld[] {
  const wild = lastTile(hand, WILD, left);
  return wild === 0 ? [[]] : [[], ...wildChoices(hand, left - wild).map(others => [...others, wild])];
}

/** If several tiles are equal, the last one in the hand is used first. */
function lastTile(hand: SortedHand, value: number, left: TileSet): TileSet {
  const tiles = (hand[value] ?? 0) & left;
  return tiles === 0 ? 0 : 1 << lastPlace(tiles);
}

function lastPlace(tiles: TileSet): number {
  return 31 - Math.clz32(tiles);
}

function without(left: TileSet, meld: Meld): TileSet {
  return meld.reduce((rest, tile) => rest - tile, left);
}
