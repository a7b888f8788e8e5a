import type { DenItem, DenItemType } from '#contract/places/denLayout.ts';
import { isKeyOf } from '../../keys.ts';
import { TV_FOOTPRINT } from '../room/tv.ts';
import { DEN_CATALOG } from './catalog.ts';
import type { TintField } from './catalogEntry.ts';
import { rugAccentColor } from './rugAccentColor.ts';
import type { SlotContents } from './shelfProps.ts';
import { RUG_PATTERNS } from './variants.ts';

export const DEFAULT_LABEL_TEXT = 'My label';
export const DEFAULT_LABEL_COLOR = '#2a2018';
export const MAX_LABEL_LENGTH = 40;

/** Whether this version knows a piece: a newer one may have put others into a den, which keep their places among its items. */
export const isKnownItem = ({ type }: DenItem): boolean => isKeyOf(DEN_CATALOG, type);

/** How much floor a piece, or the TV, takes while it faces south. */
export const itemFootprint = (
  type: DenItemType | 'tv',
): { readonly w: number; readonly d: number; readonly wall?: true } =>
  type === 'tv' ? TV_FOOTPRINT : DEN_CATALOG[type];

export const itemColor = (item: DenItem): string => item.color ?? DEN_CATALOG[item.type].color;

/**
 * What the field for one of a piece's second colours shows; undefined for a piece without it. A rug's pattern goes with
 * its colour.
 */
export function itemTint(item: DenItem, field: TintField): string | undefined {
  const { tints, variants } = DEN_CATALOG[item.type];
  if (item[field] || !tints?.[field]) return item[field] ?? undefined;
  return variants === RUG_PATTERNS ? rugAccentColor(itemColor(item)) : tints[field];
}

/** How many small things a piece has places for. */
export const slotCount = (type: DenItemType): number => DEN_CATALOG[type].slots?.length ?? 0;

/** What stands in each place of a piece. An owner's own list replaces the usual contents whole. */
export function itemSlots(item: DenItem): SlotContents {
  const usual = DEN_CATALOG[item.type].slots ?? [];
  const own = item.slots;
  return own ? usual.map((_, index) => own[index] ?? null) : usual;
}
