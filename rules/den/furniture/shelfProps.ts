/*
 * Lists the small things that can fill a piece's slots, with their default looks, and the contents
 * that slots start with. Slots have no names: a thing belongs to a slot by its position in a
 * `SlotContents` list. `itemSlots` pairs an owner's list with a piece's defaults by index, so the
 * length of the defaults also decides how many slots the piece has.
 */
import type { ItemSlot, ShelfPropId } from '#contract/places/denLayout.ts';

type ShelfProp = { readonly label: string; readonly icon: string; readonly color: string };

/** Small things for shelves and tables. */
export const SHELF_PROPS: Readonly<Record<ShelfPropId, ShelfProp>> = {
  book: { label: 'Book', icon: '📕', color: '#8c3b2f' },
  bookStack: { label: 'Book stack', icon: '📚', color: '#2f5a4a' },
  gameCase: { label: 'Game case', icon: '🎮', color: '#2e6fd8' },
  disc: { label: 'Disc', icon: '💿', color: '#c9d3e6' },
  controller: { label: 'Controller', icon: '🕹️', color: '#3a3f4a' },
  trophy: { label: 'Cup trophy', icon: '🏆', color: '#d4af37' },
  starTrophy: { label: 'Star trophy', icon: '⭐', color: '#d4af37' },
  medal: { label: 'Medal', icon: '🏅', color: '#d4af37' },
  plaque: { label: 'Plaque', icon: '🛡️', color: '#d4af37' },
  card: { label: 'Card (your picture)', icon: '🎴', color: '#c8102e' },
  figurine: { label: 'Figurine', icon: '🗿', color: '#c46a5a' },
  plant: { label: 'Plant', icon: '🪴', color: '#4f7d4a' },
  candle: { label: 'Candle', icon: '🕯️', color: '#f6e3c0' },
  cards: { label: 'Cards', icon: '🃏', color: '#b23a48' },
  crystal: { label: 'Crystal', icon: '💎', color: '#9b7fd6' },
  vinyl: { label: 'Vinyl', icon: '💽', color: '#e0a15c' },
  mug: { label: 'Mug', icon: '☕', color: '#efe1c6' },
};

/** Small things that come in gold, silver and bronze. */
export const trophyProps: readonly ShelfPropId[] = ['trophy', 'starTrophy', 'medal', 'plaque'];
/**
 * Gold repeats the colour that `SHELF_PROPS` gives each of the four trophy props, so the two need
 * to change together.
 */
export const trophyFinishes = { Gold: '#d4af37', Silver: '#c4c7cc', Bronze: '#b0723f' } as const;

/** The contents of a piece's slots. Null is an empty slot. */
export type SlotContents = readonly (ItemSlot | null)[];

export const TROPHY_CASE_DEFAULTS: SlotContents = [
  { prop: 'gameCase' },
  { prop: 'controller' },
  { prop: 'disc' },
  { prop: 'trophy', color: trophyFinishes.Silver },
  { prop: 'trophy', color: trophyFinishes.Gold },
  { prop: 'trophy', color: trophyFinishes.Bronze },
  { prop: 'medal' },
  { prop: 'starTrophy' },
  { prop: 'plaque' },
];

/** Slots on a table: the height of its top, and their positions along its width. */
export type Tabletop = {
  readonly height: number;
  readonly x: readonly number[];
  /**
   * Needs one entry for each position in `x`, in the same order; the type doesn't compare the
   * lengths. An empty slot has to be null: in `coffeeTable`, the null holds the place at 0, so
   * that the mug lands at 0.36.
   */
  readonly defaults: SlotContents;
};

/**
 * `satisfies` checks each table without widening the type, so a misspelt table name is still a
 * type error.
 */
export const TABLETOP_SLOTS = {
  coffeeTable: {
    height: 0.455,
    x: [-0.36, 0, 0.36],
    defaults: [{ prop: 'bookStack', color: '#2f5a52' }, null, { prop: 'mug' }],
  },
  sideTable: { height: 0.575, x: [0], defaults: [null] },
  diningTable: { height: 0.785, x: [-0.5, 0, 0.5], defaults: [null, null, null] },
  tvStand: { height: 0.53, x: [-0.62, 0.62], defaults: [null, null] },
} as const satisfies Record<string, Tabletop>;
