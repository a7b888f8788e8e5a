import { HIGHEST_NUMBER, OKEY_COLORS, type TileValue, tileValue } from '../okeyTiles.ts';

/** A set of tiles, one bit for each place in the hand; a hand never holds more than 22. */
type TileSet = number;

/** The tiles of a meld in their order, each as a set of one. */
type Meld = readonly TileSet[];

/**
 * The tiles of every value: a row for each colour, in which the places before 1 and after 13 stay empty, and after
 * the rows the wild tiles.
 */
type Hand = readonly TileSet[];

const ROW = HIGHEST_NUMBER + 2;
const WILD = OKEY_COLORS.length * ROW;

/** No run has to be longer: six tiles are two runs of three. */
const LONGEST_RUN_NEEDED = 5;

/**
 * Splits a hand into melds with no tile left over, or says that it can't be done. Of several ways it always finds
 * the same one: it clears the hand colour by colour from the lowest number, each time with the first meld that
 * leaves a hand which still splits.
 */
export function partitionMelds(
  tiles: readonly number[],
  okey: TileValue,
): readonly (readonly number[])[] | null {
  const hand = sortHand(tiles, okey);
  const byColor = [...hand.keys()].filter(value => value !== WILD && hand[value] !== 0);
  // Whether a hand splits does not depend on the order, and going by numbers meets a tile that fits nowhere far
  // sooner than going by colours.
  const byNumber = byColor.toSorted((a, b) => numberOf(a) - numberOf(b));
  const known = new Map<TileSet, boolean>([[0, true]]);

  function splits(left: TileSet): boolean {
    const answer = known.get(left) ?? (enoughWilds(hand, byColor, left) && nextMeld(byNumber, left) !== null);
    known.set(left, answer);
    return answer;
  }

  function nextMeld(order: readonly number[], left: TileSet): Meld | null {
    const value = order.find(value => holds(hand, value, left));
    if (value === undefined) return null;
    return meldsWith(hand, value, left).find(meld => splits(without(left, meld))) ?? null;
  }

  const melds: Meld[] = [];
  let left = 2 ** tiles.length - 1;
  while (left !== 0) {
    const meld = splits(left) ? nextMeld(byColor, left) : null;
    if (!meld) return null;
    melds.push(meld);
    left = without(left, meld);
  }
  return melds.map(meld => meld.flatMap(tile => tiles[lastPlace(tile)] ?? []));
}

function sortHand(tiles: readonly number[], okey: TileValue): Hand {
  const hand = new Array<TileSet>(WILD + 1).fill(0);
  tiles.forEach((tile, place) => {
    const value = tileValue(tile, okey);
    const index = value ? value.color * ROW + value.number : WILD;
    hand[index] = (hand[index] ?? 0) | (1 << place);
  });
  return hand;
}

/**
 * Every meld of the tiles left whose first tile, wild ones aside, has the given value. Their order decides which
 * way of splitting a hand is found: runs before groups, and few wild tiles at the start before many.
 */
function meldsWith(hand: Hand, value: number, left: TileSet): readonly Meld[] {
  const melds: Meld[] = [];
  const tile = lastTile(hand, value, left);
  const wilds = wildsLeft(hand, left);
  for (let before = 0; before <= wilds.length && before < numberOf(value); before++) {
    const run = [...wilds.slice(wilds.length - before), tile];
    addRuns(melds, hand, run, value, without(left, run));
  }
  for (const group of groupsWith(hand, value, left)) {
    for (let after = 0; after <= wilds.length; after++) {
      const size = group.length + after;
      if (size === 3 || size === 4) melds.push([...group, ...wilds.slice(wilds.length - after)]);
    }
  }
  return melds;
}

/** Adds the run when it is long enough, then every run that continues it: with a tile first, then a wild one. */
function addRuns(melds: Meld[], hand: Hand, run: Meld, top: number, left: TileSet): void {
  if (run.length >= 3) melds.push(run);
  if (run.length === LONGEST_RUN_NEEDED || numberOf(top) === HIGHEST_NUMBER) return;
  for (const next of [lastTile(hand, top + 1, left), lastTile(hand, WILD, left)]) {
    if (next !== 0) addRuns(melds, hand, [...run, next], top + 1, left - next);
  }
}

/** The tile alone, then with every choice of the other colours of its number. */
function groupsWith(hand: Hand, value: number, left: TileSet): readonly Meld[] {
  let groups: Meld[] = [[lastTile(hand, value, left)]];
  for (let other = numberOf(value); other < WILD; other += ROW) {
    const tile = other === value ? 0 : lastTile(hand, other, left);
    if (tile !== 0) groups = [...groups, ...groups.map(group => [...group, tile])];
  }
  return groups;
}

/**
 * Whether the wild tiles left could be enough, which gives up early on most hands that don't split: a tile that
 * makes no meld without a wild one needs one in its meld, and few such tiles can share a meld.
 */
function enoughWilds(hand: Hand, values: readonly number[], left: TileSet): boolean {
  const apart: number[] = [];
  for (const value of values) {
    if (!holds(hand, value, left) || meldsWithoutWild(hand, value, left)) continue;
    if (!apart.some(other => couldShareMeld(other, value))) apart.push(value);
  }
  return apart.length <= wildsLeft(hand, left).length;
}

function couldShareMeld(one: number, other: number): boolean {
  return numberOf(one) === numberOf(other) || Math.abs(one - other) < LONGEST_RUN_NEEDED;
}

function meldsWithoutWild(hand: Hand, value: number, left: TileSet): boolean {
  const below = holds(hand, value - 1, left);
  const above = holds(hand, value + 1, left);
  if (below && (above || holds(hand, value - 2, left))) return true;
  if (above && holds(hand, value + 2, left)) return true;
  let colors = 0;
  for (let other = numberOf(value); other < WILD; other += ROW) {
    if (holds(hand, other, left)) colors++;
  }
  return colors >= 3;
}

function holds(hand: Hand, value: number, left: TileSet): boolean {
  return ((hand[value] ?? 0) & left) !== 0;
}

/** The last tile of a value, as it lies in the hand, or none. */
function lastTile(hand: Hand, value: number, left: TileSet): TileSet {
  const tiles = (hand[value] ?? 0) & left;
  return tiles === 0 ? 0 : 1 << lastPlace(tiles);
}

function wildsLeft(hand: Hand, left: TileSet): readonly TileSet[] {
  const tile = lastTile(hand, WILD, left);
  return tile === 0 ? [] : [...wildsLeft(hand, left - tile), tile];
}

function lastPlace(tiles: TileSet): number {
  return 31 - Math.clz32(tiles);
}

function without(left: TileSet, meld: Meld): TileSet {
  return meld.reduce((rest, tile) => rest - tile, left);
}

function numberOf(value: number): number {
  return value % ROW;
}
